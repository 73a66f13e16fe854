/* A tiny engine with the real one's declarations, for tests. `kelvra_last_error` gives every call so far. */
#include <stdarg.h>
#include <stdint.h>
#include <stdio.h>
#include <string.h>

static char calls[16384];

static int note(const char *format, ...) {
  size_t length = strlen(calls);
  va_list values;
  va_start(values, format);
  vsnprintf(calls + length, sizeof calls - length, format, values);
  va_end(values);
  return 1;
}

static int width, height, models, refused;

const char *kelvra_last_error(void) { return calls; }
const char *kelvra_gl_renderer(void) { return "Tiny \xc3\xa9ngine"; }
void kelvra_set_canvas(const char *selector) { note("canvas %s;", selector); }
int kelvra_init(void) { return note("init;"); }
int kelvra_load_package(uint8_t *data, int length) {
  calls[0] = 0;
  refused = length == 0;
  return refused ? (note("empty"), 0) : note("package %d..%d;", data[0], data[length - 1]);
}
int kelvra_build_chain(int w, int h) {
  width = w;
  height = h;
  return w > 0 && note("chain %dx%d;", w, h);
}
int kelvra_inference_load_model(int model, uint8_t *data, int length, int threads) {
  models++;
  return note("model %d %d/%d on %d;", model, data[0], length, threads);
}
int kelvra_inference_ready(void) { return models == 2; }
int kelvra_needs_matte(void) { return 1; }
int kelvra_needs_hair(void) { return 0; }
int kelvra_face_process_pixels(uint8_t *rgba, int w, int h, double time) {
  return note("face %d %dx%d at %.6f;", rgba[0], w, h, time);
}
static uint8_t kept;
int kelvra_render_frame(uint8_t *rgba, int w, int h) {
  kept = rgba[w * h * 4 - 1];
  return 1;
}
int kelvra_read_output(uint8_t *out, int w, int h) {
  memset(out, kept, (size_t)w * h * 4);
  return 1;
}
int kelvra_output_size(void) { return width << 16 | height; }
void kelvra_shutdown(void) { note("shutdown;"); }
#ifndef WITHOUT_GAME_READY
int kelvra_game_ready(void) { return 2; }
#endif
int kelvra_game_tap(float x, float y) { return x >= 0 && note("tap %g %g;", x, y); }
int kelvra_game_input(const char *name, float x, float y, float value) {
  return note("input %s %g %g %g;", name, x, y, value);
}
static const char *events = "[{\"event\":\"score\",\"data\":{\"points\":3},\"sequence\":1}]";
const char *kelvra_game_drain_events(void) {
  const char *drained = events;
  events = NULL;
  return drained;
}
void kelvra_game_pause(void) { note("pause;"); }
void kelvra_game_resume(void) { note("resume;"); }
void kelvra_game_restart(void) { events = "not json"; }
void kelvra_beauty_set_reshape(int type, float value) { note("reshape %d %g;", type, value); }
void kelvra_beauty_set_skin_smoothing(float level) { note("smoothing %g;", level); }
void kelvra_beauty_set_skin_whitening(float level) { note("whitening %g;", level); }
void kelvra_beauty_set_teeth_whitening(float level) { note("teeth %g;", level); }
void kelvra_beauty_set_eye_color(float r, float g, float b, float i) { note("eye %g %g %g %g;", r, g, b, i); }
void kelvra_makeup_apply(int layer, int style, float r, float g, float b, float i) {
  note("makeup %d %d %g %g %g %g;", layer, style, r, g, b, i);
}
void kelvra_makeup_clear(void) {}
void kelvra_beauty_clear(void) { note("clear;"); }

#ifndef ONLY_CORE
int kelvra_audio_ready(void) { return 1; }
void kelvra_beauty_set_reshape_2d_asset(const char *json) { note("asset '%s';", json); }
void kelvra_beauty_set_reshape_engine(int engine) { note("warp %d;", engine); }
void kelvra_beauty_set_reshape_debug(int mode) { note("debug %d;", mode); }
int kelvra_read_landmarks_2d(float *out, int max) {
  for (int i = 0; i < max; i++) out[i] = i / 4.0f;
  return models ? max : 0;
}
void kelvra_beauty_set_contour_highlighter(float level) { note("contour %g;", level); }
void kelvra_beauty_set_contour_highlighter2(float contour, float highlight) { note("contour %g %g;", contour, highlight); }
void kelvra_beauty_set_dark_circle_corrector(float level) { note("circles %g;", level); }
void kelvra_beauty_set_foundation(float c, float r, float g, float b) { note("foundation %g %g %g %g;", c, r, g, b); }
void kelvra_beauty_set_freckles(float intensity) { note("freckles %g;", intensity); }
void kelvra_beauty_set_sharpening(float level) { note("sharpening %g;", level); }
void kelvra_reflection_set_env(const char *name) { note("env %s;", name); }
void kelvra_reflection_set_layer(int layer, int state) { note("layer %d %d;", layer, state); }
void kelvra_reflection_set_strength(float intensity) { note("strength %g;", intensity); }
static int baked;
int kelvra_reflection_import_hdr(const char *path, const char *name) {
  baked = strcmp(name, "half") == 0 ? 1 : 2;
  return strcmp(path, "/missing") != 0;
}
int kelvra_reflection_baked_env_size(int kind) { return kind < baked ? 3 + kind : 0; }
int kelvra_reflection_read_baked_env(int kind, uint8_t *out, int capacity) {
  memset(out, 7 + kind, capacity);
  return capacity;
}

int kelvra_upload_frame(uint8_t *rgba, int w, int h) { return 1; }
int kelvra_render_texture_frame(int w, int h, double time) { return 1; }
int kelvra_face_process(int w, int h, double time) { return 1; }
int kelvra_read_output_begin(void) { return 0; }
int kelvra_read_output_end(uint8_t *out, int w, int h) { return 0; }
void kelvra_set_mirror(int mirrored) { note("mirror %d;", mirrored); }
void kelvra_set_render_scale(float scale) { note("scale %g;", scale); }
int kelvra_present_attach(uint64_t window, int w, int h) { return note("attach %llx;", (unsigned long long)window); }
void kelvra_present_resize(int w, int h) {}
void kelvra_present_detach(void) {}
void kelvra_present_set_fill_mode(int mode) {}
int kelvra_face_model_us(void) { return 1500; }
int kelvra_face_model_us_at(int model) { return model * 1000; }
int kelvra_face_submit_us(void) { return 0; }
int kelvra_face_tensor_us(void) { return 0; }
int kelvra_capture_draw_us(void) { return 0; }
int kelvra_capture_read_us(void) { return 0; }
int kelvra_render_pass_count(void) { return 2; }
int kelvra_render_pass_kilopixels(void) { return 0; }
int kelvra_render_framebuffer_size(void) { return 720 << 16 | 1280; }
#ifndef WITHOUT_PASS_LIST
const char *kelvra_render_pass_breakdown(void) { return "{\"passes\":[],\"timed\":false,\"reason\":\"no timer\"}"; }
#endif
#endif
