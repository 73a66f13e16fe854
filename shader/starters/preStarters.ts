/*
 * Offers GLSL bodies for passes on the camera picture, many of them steered by face, hand, person
 * or depth data or by the previous output. `requires` names the resources a body reads. Those that
 * use landmarks ask hasFace() or hasHand() first, so a frame without them passes with its colours
 * unchanged. sparkleHorns comes ready built from its own module and is slotted in like the rest.
 */
import { emptyBody } from './emptyBody';
import { sparkleHorns } from './sparkleHorns';
import { number, starter } from './starterShader';

/**
 * t12 comes first: it is the default for the bg and camera placements, and the hair placement
 * lists these after its own. In t13 `away` is brought to length 1, with a floor against division
 * by zero on the chin itself, so strength 0.40 shifts the lookup by 0.008 in uv. In t16 a white
 * pixel leaves 0.85 in the next frame, then 0.72, until the scene is brighter. In t18 pixels whose
 * depth exceeds the cutoff turn black.
 */
export const preStarters = [
  starter('pre', {
    id: 't12',
    name: 'Colour adjustment',
    file: 'colour_adjust',
    blurb: 'one pixel in, one pixel out',
    values: [number('Warmth', '0.50'), number('Saturation', '0.50')],
    body: `
void main() {
  vec3 scene = sampleScene(uv).rgb;
  float luma = dot(scene, vec3(0.299, 0.587, 0.114));
  // 0.5 leaves the saturation as it is.
  vec3 adjusted = mix(vec3(luma), scene, saturation * 2.0);
  adjusted.r += warmth * 0.06;
  out_colour = vec4(adjusted, 1.0);
}`,
  }),
  starter('pre', {
    id: 't13',
    name: 'Face-landmark distortion',
    file: 'face_warp',
    blurb: 'pushes pixels around the face',
    requires: ['face'],
    values: [number('Warp strength', '0.40')],
    body: `
void main() {
  vec2 p = uv;
  if (hasFace()) {
    // Landmark 152 is the chin.
    vec2 away = uv - facePoint(152);
    p += away / max(length(away), 0.0001) * warpStrength * 0.02;
  }
  out_colour = sampleScene(p);
}`,
  }),
  sparkleHorns,
  starter('pre', {
    id: 't14',
    name: 'Background replace',
    file: 'bg_replace',
    blurb: 'uses the person cut-out',
    requires: ['person', 'img'],
    body: `
void main() {
  vec3 scene = sampleScene(uv).rgb;
  vec3 backdrop = sampleInput(0, uv).rgb;
  out_colour = vec4(mix(backdrop, scene, personMask(uv)), 1.0);
}`,
  }),
  starter('pre', {
    id: 't15',
    name: 'Background blur',
    file: 'bg_blur',
    blurb: 'blurs behind the person',
    requires: ['person'],
    values: [number('Radius', '0.50')],
    helpersUsed: ['blurScene'],
    body: `
void main() {
  vec3 scene = sampleScene(uv).rgb;
  vec3 soft = blurScene(uv, radius * 0.02).rgb;
  out_colour = vec4(mix(soft, scene, personMask(uv)), 1.0);
}`,
  }),
  starter('pre', {
    id: 't16',
    name: 'Motion trails',
    file: 'motion_trails',
    blurb: 'reads its own last frame',
    requires: ['fb'],
    values: [number('Decay', '0.85')],
    body: `
void main() {
  out_colour = max(sampleScene(uv), sampleFeedback(uv) * decay);
}`,
  }),
  starter('pre', {
    id: 't17',
    name: 'Hand-reactive',
    file: 'hand_reactive',
    blurb: 'follows the hand landmarks',
    requires: ['hand'],
    values: [number('Radius', '0.30')],
    body: `
void main() {
  vec3 scene = sampleScene(uv).rgb;
  if (hasHand()) {
    // Landmark 0 is the wrist, 8 the tip of the index finger.
    float glow = 1.0 - smoothstep(0.0, radius, distance(uv, handPoint(0)));
    scene = 1.0 - (1.0 - scene) * (1.0 - glow * 0.4);
  }
  out_colour = vec4(scene, 1.0);
}`,
  }),
  starter('pre', {
    id: 't18',
    name: 'Depth-masked',
    file: 'depth_masked',
    blurb: 'only where the face depth allows',
    requires: ['depth'],
    values: [number('Cutoff', '0.50')],
    body: `
void main() {
  vec4 scene = sampleScene(uv);
  out_colour = vec4(scene.rgb * step(faceDepth(uv), cutoff), scene.a);
}`,
  }),
  starter('pre', {
    id: 't19',
    name: 'Empty file',
    file: 'new_pass',
    blurb: 'just main() and the header',
    body: emptyBody,
  }),
];
