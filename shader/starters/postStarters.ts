/*
 * Provides GLSL bodies that rework the whole frame. They read it with sampleScene and write
 * out_colour; those that compute a new colour from the rgb part write alpha 1, while the two that
 * just copy keep the alpha they read. `starter` puts the chain header include in front, and
 * `helpersUsed` tells which extra helpers that header must bring.
 */
import { emptyBody } from './emptyBody';
import { colour, number, position, starter } from './starterShader';

/**
 * t6 comes first and so is the default for post. Its contrast extrapolates: 0.50 gives a mix
 * factor of 1.5, which pushes channels away from their grey. In t7 a corner lies at d * d = 0.5,
 * so vignette 0.45 leaves it 0.55 of its light. In t9 the smallest half size prevents a division
 * by zero, and `within` cuts off what the clamped coordinates would smear beyond the overlay.
 */
export const postStarters = [
  starter('post', {
    id: 't6',
    name: 'Final colour grade',
    file: 'final_grade',
    blurb: 'the last word on colour',
    values: [number('Warmth', '0.55'), number('Contrast', '0.50')],
    body: `
void main() {
  vec3 scene = sampleScene(uv).rgb;
  float luma = dot(scene, vec3(0.299, 0.587, 0.114));
  vec3 graded = mix(vec3(luma), scene, 1.0 + contrast);
  graded.r += warmth * 0.08;
  graded.b -= warmth * 0.06;
  out_colour = vec4(graded, 1.0);
}`,
  }),
  starter('post', {
    id: 't7',
    name: 'Grain and vignette',
    file: 'grain_vignette',
    blurb: 'film texture over the frame',
    values: [number('Grain', '0.30'), number('Vignette', '0.45')],
    helpersUsed: ['noise'],
    body: `
void main() {
  vec3 scene = sampleScene(uv).rgb;
  float d = distance(uv, vec2(0.5));
  scene *= 1.0 - d * d * vignette * 2.0;
  scene += (noise(uv * frameSize) - 0.5) * grain * 0.1;
  out_colour = vec4(scene, 1.0);
}`,
  }),
  starter('post', {
    id: 't8',
    name: 'Screen glow',
    file: 'screen_glow',
    blurb: 'blooms the bright parts',
    values: [number('Amount', '0.60'), colour('Colour', '#4CC2FF')],
    body: `
void main() {
  vec3 scene = sampleScene(uv).rgb;
  float luma = dot(scene, vec3(0.299, 0.587, 0.114));
  vec3 light = colour * smoothstep(0.7, 1.0, luma) * amount;
  // Added up, the two would burn out.
  out_colour = vec4(1.0 - (1.0 - scene) * (1.0 - light), 1.0);
}`,
  }),
  starter('post', {
    id: 't9',
    name: 'Overlay texture',
    file: 'overlay',
    blurb: 'lays an image over everything',
    requires: ['img'],
    values: [
      number('Overlay opacity', '0.80'),
      position('Overlay centre', '0.5, 0.5'),
      position('Overlay size', '1.0, 1.0'),
    ],
    body: `
void main() {
  vec3 scene = sampleScene(uv).rgb;
  vec2 halfSize = max(overlaySize * 0.5, vec2(0.0001));
  vec2 p = (uv - (overlayCentre - halfSize)) / (halfSize * 2.0);
  vec2 within = step(vec2(0.0), p) * step(p, vec2(1.0));
  vec4 overlay = sampleInput(0, clamp(p, 0.0, 1.0));
  float cover = overlay.a * overlayOpacity * within.x * within.y;
  out_colour = vec4(mix(scene, overlay.rgb, cover), 1.0);
}`,
  }),
  starter('post', {
    id: 't10',
    name: 'Passthrough',
    file: 'passthrough',
    blurb: 'copies the frame, ready to edit',
    body: `
void main() {
  out_colour = sampleScene(uv);
}`,
  }),
  starter('post', {
    id: 't11',
    name: 'Empty file',
    file: 'new_pass',
    blurb: 'just main() and the header',
    body: emptyBody,
  }),
];
