/*
 * Collects the engine's timers and counters into one record, turning microseconds into
 * milliseconds. If an engine call throws, the whole reading becomes an error text. The list of
 * render passes arrives as JSON and is parsed apart, so a bad list costs only its own fields.
 */
import { messageOf } from '../../base/messageOf';
import { type GpuFrameFunctions, unpackSize } from './engineLibrary';
import type { EnginePass, NativeSplit } from './kelvraNative';

const milliseconds = (microseconds: number) => microseconds / 1000;

/** Reads the engine's own timers for its last frame. */
export function readNativeSplit(engine: GpuFrameFunctions): NativeSplit | { error: string } {
  const model = (slot: number) => milliseconds(engine.kelvra_face_model_us_at(slot));
  try {
    // The engine gives width and height packed into one value.
    const framebuffer = unpackSize(engine.kelvra_render_framebuffer_size());
    return {
      modelsMs: milliseconds(engine.kelvra_face_model_us()),
      locateMs: model(1),
      meshMs: model(2),
      expressionMs: model(3),
      matteMs: model(4),
      hairMs: model(5),
      tensorMs: milliseconds(engine.kelvra_face_tensor_us()),
      submitMs: milliseconds(engine.kelvra_face_submit_us()),
      cropDrawMs: milliseconds(engine.kelvra_capture_draw_us()),
      cropReadMs: milliseconds(engine.kelvra_capture_read_us()),
      renderPasses: engine.kelvra_render_pass_count(),
      renderKilopixels: engine.kelvra_render_pass_kilopixels(),
      framebufferWidth: framebuffer.width,
      framebufferHeight: framebuffer.height,
      ...parsePassList(engine.kelvra_render_pass_breakdown()),
    };
  } catch (error) {
    return { error: messageOf(error) };
  }
}

/**
 * Null or malformed text ends in the catch and adds no fields, so the timers read before it are
 * kept. A missing reason becomes null, and a missing `timed` false.
 */
function parsePassList(text: string | null): Partial<NativeSplit> {
  try {
    const { passes, timed, reason } = JSON.parse(text ?? '') as {
      passes: readonly EnginePass[];
      timed?: unknown;
      reason?: string;
    };
    return { passBreakdown: passes, passTimed: Boolean(timed), passTimingReason: reason ?? null };
  } catch {
    return {};
  }
}
