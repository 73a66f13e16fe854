/*
 * Lists the GLSL helper functions as data: the source text to insert, and the wording that
 * explains each one. The long explanations are constants of their own because each is used twice,
 * whole as the meaning and cut by firstSentence as the summary. They have to stand above
 * helperSnippets, which reads them while the module loads.
 */
import { prose } from '../../base/prose';
import type { AttachPointId } from './attachPoints';
import { firstSentence } from './firstSentence';

/** A GLSL function that the editor itself writes into shaders that call it. */
export interface HelperSnippet {
  readonly name: string;
  readonly signature: string;
  readonly returns: string;
  /**
   * Places where the helper is offered: noise names face_mask as well, blurScene only the two
   * full-frame places.
   */
  readonly attachPoints: readonly AttachPointId[];
  readonly advertise: boolean;
  /** The generated header's function that the implementation calls. */
  readonly requires: string | null;
  readonly calledByStarters: readonly string[];
  readonly meaning: string;
  readonly summary: string;
  readonly performance: string;
  readonly caveats: string;
  /**
   * Complete GLSL source, whose function must match name and signature; changing a parameter means
   * changing all three.
   */
  readonly implementation: string;
}

/**
 * The first sentence doubles as the summary: "Smooth 2D value noise in 0..1." The dots inside 0..1
 * don't end it, because no blank follows them. An abbreviation with a full stop and a blank would
 * cut it short.
 */
const noiseMeaning = prose`
  Smooth 2D value noise in 0..1. One unit of p is one noise cell, so the scale of the input chooses
  the feature size: uv * 40.0 gives 40 cells across the frame, uv * frameSize roughly per-pixel
  grain. The same p always gives the same result; move p over time to animate it.`;

/**
 * The radius is the same fraction on both axes, not the same number of pixels: on a 1920 by 1080
 * frame, 0.01 is about 19 pixels across and 11 down.
 */
const blurMeaning = prose`
  A blurred read of this pass's own input, at the same coordinates sampleScene() uses. The radius is
  in texture-coordinate units, not pixels: 0.01 is one hundredth of the frame. Reads are clamped, so
  the frame's edge smears instead of wrapping, whatever the sampler's wrap mode.`;

/**
 * In noise, the weight f * f * (3.0 - 2.0 * f) has zero slope at cell borders, so cells join
 * without a crease: 0.25 becomes 0.15625 and 0.5 stays 0.5. In blurScene the weights add up to 1
 * (0.25 + 4 * 0.125 + 4 * 0.0625), so a flat area keeps its brightness; change them only together.
 * A radius of 0 reads the same point nine times and gives it back unblurred.
 */
export const helperSnippets: readonly HelperSnippet[] = [
  {
    name: 'noise',
    signature: 'float noise(vec2 p)',
    returns: 'float',
    attachPoints: ['pre_3d', 'post_3d', 'face_mask'],
    advertise: true,
    requires: null,
    calledByStarters: ['t4_dissolve', 't7_grain_vignette'],
    meaning: noiseMeaning,
    summary: firstSentence(noiseMeaning),
    performance: prose`
      Four hash evaluations and three mixes, and no texture fetch. That is cheap once per fragment,
      but not inside a loop.`,
    caveats: prose`
      It is value noise, not gradient noise: at large feature sizes the cells show as visible
      alignment along the axes. It matches no other product's noise function, so a look that is
      copied from elsewhere needs tuning.`,
    implementation: `float kelvra_hash21(vec2 p) {
  vec3 q = fract(p.xyx * 0.1031);
  q += dot(q, q.yzx + 33.33);
  return fract((q.x + q.y) * q.z);
}

float noise(vec2 p) {
  vec2 i = floor(p);
  vec2 f = fract(p);
  vec2 w = f * f * (3.0 - 2.0 * f);
  float a = kelvra_hash21(i);
  float b = kelvra_hash21(i + vec2(1.0, 0.0));
  float c = kelvra_hash21(i + vec2(0.0, 1.0));
  float d = kelvra_hash21(i + vec2(1.0, 1.0));
  return mix(mix(a, b, w.x), mix(c, d, w.x), w.y);
}`,
  },
  {
    name: 'blurScene',
    signature: 'vec4 blurScene(vec2 p, float radius)',
    returns: 'vec4',
    attachPoints: ['pre_3d', 'post_3d'],
    advertise: true,
    requires: 'sampleScene',
    calledByStarters: ['t15_bg_blur'],
    meaning: blurMeaning,
    summary: firstSentence(blurMeaning),
    performance: prose`
      Nine texture fetches per call, whatever the radius. Call it once and reuse the result instead
      of calling it again.`,
    caveats: prose`
      The distance between the nine reads grows with the radius. Beyond a few texels they undersample
      the picture, and a hard edge shows a faint ghost of itself. Treat it as preview-grade: a true
      depth of field takes two chained passes with a dedicated downsample.`,
    implementation: `vec4 blurScene(vec2 p, float radius) {
  vec2 o = vec2(radius);
  vec4 sum = sampleScene(clamp(p, 0.0, 1.0)) * 0.25;
  sum += sampleScene(clamp(p + vec2(o.x, 0.0), 0.0, 1.0)) * 0.125;
  sum += sampleScene(clamp(p + vec2(-o.x, 0.0), 0.0, 1.0)) * 0.125;
  sum += sampleScene(clamp(p + vec2(0.0, o.y), 0.0, 1.0)) * 0.125;
  sum += sampleScene(clamp(p + vec2(0.0, -o.y), 0.0, 1.0)) * 0.125;
  sum += sampleScene(clamp(p + vec2(o.x, o.y), 0.0, 1.0)) * 0.0625;
  sum += sampleScene(clamp(p + vec2(-o.x, o.y), 0.0, 1.0)) * 0.0625;
  sum += sampleScene(clamp(p + vec2(o.x, -o.y), 0.0, 1.0)) * 0.0625;
  sum += sampleScene(clamp(p + vec2(-o.x, -o.y), 0.0, 1.0)) * 0.0625;
  return sum;
}`,
  },
];
