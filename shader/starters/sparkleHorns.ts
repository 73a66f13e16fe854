import { colour, number, starter } from './starterShader';

/** Glitter that twinkles on the skin, and an ornament that sits on the forehead. */
export const sparkleHorns = starter('pre', {
  id: 't21',
  name: 'Sparkle horns',
  file: 'sparkle_horns',
  blurb: 'face glitter with a tracked ornament image',
  requires: ['face', 'img'],
  values: [
    number('Sparkle amount', '0.78'),
    colour('Sparkle colour', '#F5F7FF'),
    number('Sparkle density', '0.58'),
    number('Twinkle speed', '0.52'),
    number('Ornament scale', '0.52'),
    number('Ornament opacity', '0.96'),
  ],
  opening: 'Connect a transparent horn, crown or forehead ornament as input 0',
  body: `
float sparkleHash(vec2 p) {
  p = fract(p * vec2(123.34, 345.45));
  p += dot(p, p + 34.345);
  return fract(p.x * p.y);
}

vec2 sparkleHash2(vec2 p) {
  vec2 mixed = vec2(dot(p, vec2(127.1, 311.7)), dot(p, vec2(269.5, 183.3)));
  return fract(sin(mixed) * 43758.5453);
}

// One sparkle in some of the grid's cells; a few of them are stars.
float sparkleCell(vec2 grid, float clock, float seedOffset) {
  vec2 cell = floor(grid);
  float seed = sparkleHash(cell + seedOffset);
  float lit = step(0.80, seed);
  vec2 jitter = (sparkleHash2(cell + seedOffset + 7.3) - 0.5) * 0.58;
  vec2 offset = fract(grid) - 0.5 - jitter;
  float pulse = 0.38 + 0.62 * (0.5 + 0.5 * sin(clock + seed * 6.2831853));
  float radius = mix(0.045, 0.105, sparkleHash(cell + seedOffset + 19.7));
  float core = 1.0 - smoothstep(radius * 0.10, radius, length(offset));
  vec2 across = abs(offset);
  vec2 rays = exp(-across.yx * 42.0) * (1.0 - smoothstep(0.025, 0.38, across));
  float star = step(0.90, sparkleHash(cell + seedOffset + 41.2));
  return lit * pulse * max(core, max(rays.x, rays.y) * star);
}

// Where a point lies on the face: (0, 0) is its centre, and it reaches from -0.5 to 0.5.
vec2 faceLocalPoint(vec2 point, vec2 centreIso, vec2 horizontalAxis, vec2 verticalAxis,
    float aspect, vec2 faceExtent) {
  vec2 offset = vec2(point.x * aspect, point.y) - centreIso;
  vec2 turned = vec2(dot(offset, horizontalAxis), dot(offset, verticalAxis));
  return turned / max(faceExtent, vec2(0.0001));
}

// 0 on an eye or the mouth, 1 away from it.
float featureClear(vec2 point, vec2 centre, vec2 radius) {
  return smoothstep(0.72, 1.08, length((point - centre) / radius));
}

void main() {
  vec4 scene = sampleScene(uv);
  if (!hasFace() || faceLandmarkCount() < 264) {
    out_colour = scene;
    return;
  }

  // The face's own axes, so that everything turns with the head.
  float aspect = max(frameSize.x / max(frameSize.y, 1.0), 0.1);
  vec2 eyeA = facePoint(33);
  vec2 eyeB = facePoint(263);
  vec2 leftEye = eyeA.x <= eyeB.x ? eyeA : eyeB;
  vec2 rightEye = eyeA.x <= eyeB.x ? eyeB : eyeA;
  vec2 eyeLine = (rightEye - leftEye) * vec2(aspect, 1.0);
  vec2 horizontal = length(eyeLine) > 0.0001 ? normalize(eyeLine) : vec2(1.0, 0.0);
  vec2 vertical = vec2(-horizontal.y, horizontal.x);
  vec2 centreIso = faceCentre(vec2(0.5)) * vec2(aspect, 1.0);
  vec2 extent = max(faceSize(), vec2(0.001)) * vec2(aspect, 1.0);
  vec2 p = faceLocalPoint(uv, centreIso, horizontal, vertical, aspect, extent);

  // Glitter lies on the skin, not on the eyes and the mouth.
  vec2 left = faceLocalPoint(leftEye, centreIso, horizontal, vertical, aspect, extent);
  vec2 right = faceLocalPoint(rightEye, centreIso, horizontal, vertical, aspect, extent);
  vec2 mouth = faceLocalPoint(facePoint(13), centreIso, horizontal, vertical, aspect, extent);
  // The landmarks are the outer corners; the middle of an eye lies further in.
  vec2 inwards = vec2(0.09, 0.0);
  float skin = 1.0 - smoothstep(0.90, 1.04, length((p - vec2(0.0, -0.02)) / vec2(0.52, 0.60)));
  skin *= featureClear(p, left + inwards, vec2(0.115, 0.072));
  skin *= featureClear(p, right - inwards, vec2(0.115, 0.072));
  skin *= featureClear(p, mouth, vec2(0.175, 0.085));

  float density = mix(22.0, 52.0, clamp(sparkleDensity, 0.0, 1.0));
  float clock = time * mix(0.55, 3.4, clamp(twinkleSpeed, 0.0, 1.0));
  vec2 grid = p + 0.5;
  float fine = sparkleCell(grid * density, clock, 0.0);
  vec2 broadGrid = (grid + vec2(0.017, 0.029)) * density * 0.57;
  float broad = sparkleCell(broadGrid, clock * 0.79 + 2.1, 37.4);
  float sparkle = clamp(fine + broad * 0.88, 0.0, 1.0) * skin;
  float light = sparkle * clamp(sparkleAmount, 0.0, 1.0) * (0.62 + sparkle * 0.48);
  vec3 result = scene.rgb + sparkleColour * light;

  // Landmark 10 is the top of the forehead. The ornament is about three times as wide as high.
  float width = extent.x * mix(1.04, 1.48, clamp(ornamentScale, 0.0, 1.0));
  float height = width / 3.02;
  vec2 seat = facePoint(10) * vec2(aspect, 1.0) - vertical * height * 0.14;
  vec2 onOrnament =
    faceLocalPoint(uv, seat, horizontal, vertical, aspect, vec2(width, height)) + 0.5;
  vec2 within = step(vec2(0.0), onOrnament) * step(onOrnament, vec2(1.0));
  vec4 ornament = sampleInput(0, clamp(onOrnament, 0.0, 1.0));
  float cover = ornament.a * clamp(ornamentOpacity, 0.0, 1.0) * within.x * within.y;
  out_colour = vec4(mix(result, ornament.rgb, cover), scene.a);
}`,
});
