/*
 * Supplies GLSL bodies for shaders that draw mask artwork. They sample at maskUv or near it,
 * multiply the colour by tint and the alpha by opacity, and work their effect in between: on the
 * coordinates, the colour or the alpha. `starter` runs while the module loads and turns each body
 * into source lines behind a comment and the mask header include.
 */
import { colour, number, starter } from './starterShader';

/**
 * Shared by t0 and t5. The line break at its start matters to t5, which appends this text straight
 * after a line comment: without it, `void main()` would become part of that comment.
 */
const asPainted = `
void main() {
  vec4 mask = sampleMask(maskUv);
  out_colour = vec4(mask.rgb * tint.rgb, mask.a * opacity);
}`;

/**
 * t0 must stay first to remain the default for masks. In t20 a mask colour up to 0.12 from the
 * target counts fully and one 0.20 away not at all, with a soft edge between; the pulse moves
 * between 0.44 and 1, so it alone never puts the effect out.
 */
export const maskStarters = [
  starter('mask', {
    id: 't0',
    name: 'Mask passthrough',
    file: 'mask_passthrough',
    blurb: 'draws the mask as it is',
    body: asPainted,
  }),
  starter('mask', {
    id: 't1',
    name: 'Tint pulse',
    file: 'tint_pulse',
    blurb: 'breathes the tint over time',
    values: [number('Speed', '2.0')],
    body: `
void main() {
  vec4 mask = sampleMask(maskUv);
  float breath = 0.5 + 0.5 * sin(time * speed);
  out_colour = vec4(mask.rgb * tint.rgb, mask.a * opacity * breath);
}`,
  }),
  starter('mask', {
    id: 't2',
    name: 'UV ripple',
    file: 'uv_ripple',
    blurb: 'waves the artwork across the face',
    values: [number('Amount', '0.35'), number('Speed', '2.0')],
    body: `
void main() {
  vec2 p = maskUv;
  p.x += sin(p.y * 24.0 + time * speed) * amount * 0.02;
  vec4 mask = sampleMask(p);
  out_colour = vec4(mask.rgb * tint.rgb, mask.a * opacity);
}`,
  }),
  starter('mask', {
    id: 't3',
    name: 'Edge glow',
    file: 'mask_edge_glow',
    blurb: 'lights the alpha edge',
    values: [number('Amount', '0.70'), colour('Colour', '#4CC2FF')],
    body: `
void main() {
  vec4 mask = sampleMask(maskUv);
  // Where the paint ends a step further on, there is an edge.
  float edge = mask.a - sampleMask(maskUv + 0.004).a;
  vec3 lit = mask.rgb * tint.rgb + colour * max(edge, 0.0) * amount;
  out_colour = vec4(lit, mask.a * opacity);
}`,
  }),
  starter('mask', {
    id: 't4',
    name: 'Dissolve',
    file: 'dissolve',
    blurb: 'fades the mask in or out',
    values: [number('Progress', '0.40')],
    helpersUsed: ['noise'],
    body: `
void main() {
  vec4 mask = sampleMask(maskUv);
  // 0 shows the whole mask, 1 none of it.
  float kept = step(progress, noise(maskUv * 40.0));
  out_colour = vec4(mask.rgb * tint.rgb, mask.a * opacity * kept);
}`,
  }),
  starter('mask', {
    id: 't5',
    name: 'Sequence-safe',
    file: 'sequence_safe',
    blurb: 'handles still and animated masks',
    body: `
// sampleMask reads a still mask and the current frame of an animated one alike.${asPainted}`,
  }),
  starter('mask', {
    id: 't20',
    name: 'Painted colour region',
    file: 'painted_colour_region',
    blurb: 'targets one colour painted into the mask',
    values: [
      colour('Target colour', '#FF00FF'),
      number('Tolerance', '0.12'),
      colour('Effect colour', '#4CC2FF'),
      number('Amount', '0.80'),
    ],
    opening: 'Paint #FF00FF where the effect should appear, or change Target colour in Studio',
    body: `
void main() {
  vec4 mask = sampleMask(maskUv);
  float apart = distance(mask.rgb, targetColour);
  float region = 1.0 - smoothstep(tolerance, tolerance + 0.08, apart);
  float pulse = 0.72 + 0.28 * sin(time * 3.0 + maskUv.y * 24.0);
  vec3 painted = mix(mask.rgb * tint.rgb, effectColour, region * amount * pulse);
  out_colour = vec4(painted, mask.a * opacity);
}`,
  }),
];
