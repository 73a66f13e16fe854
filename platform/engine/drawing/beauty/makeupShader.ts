/*
 * Holds the shader pair with which BeautyStage repaints the skin. The vertex shader puts the face
 * mesh at its place in the picture and passes on two places: `seen`, for reading the picture, and
 * `v_uv`, for reading the three maps. The fragment shader multiplies a map's region by a setting's
 * strength, so a strength of 0 leaves the colour alone. heightOf writes landmark heights into the
 * text once, when the module loads; toFixed keeps a decimal point in them, which GLSL needs to
 * read a float.
 */
import { skinMapPlaces } from './skinMaps';

/** How far down the maps a landmark lies. */
const heightOf = (point: number) => skinMapPlaces[point * 2 + 1]!.toFixed(4);

/** Paints the skin where the face's triangles are; `v_uv` is the place on the face, `seen` in the picture. */
export const makeupVertexShader = `#version 300 es
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 onFace;
out vec2 v_uv;
out vec2 seen;

void main() {
  v_uv = onFace;
  seen = place;
  gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0);
}
`;

/**
 * The order matters: each step works on the colour left by the one before, so skin tones come
 * first and makeup lies over them. Teeth are judged by the original pixel, so that whitening or
 * foundation cannot turn lips into teeth. In `smoothed`, a neighbour 0.02 off in each channel
 * weighs exp(-0.108), about 0.9, and one 0.1 off just 0.07, which keeps edges sharp. For lip style
 * 6, a `mouth` of 0.5 gives full strength, while 0 and 1 give none, so only the border is
 * coloured. The picture's alpha passes through unchanged.
 */
export const makeupShader = `#version 300 es
precision highp float;
uniform sampler2D picture;
uniform sampler2D map0; // skin, lips, cheeks, lids
uniform sampler2D map1; // brows, under the eyes, shadows, lights
uniform sampler2D map2; // lashes, teeth, eyes, freckles
uniform vec2 pixel;
uniform vec2 around[16]; // where smoothing looks

uniform float smoothing;
uniform float whitening;
uniform float sharpening;
uniform float teeth;
uniform float darkCircles;
uniform float freckles;
uniform float shadows;
uniform float lights;
uniform vec4 foundation;
uniform vec4 lips;
uniform float lipStyle;
uniform vec4 cheeks;
uniform vec4 lids;
uniform float lidStyle;
uniform vec4 brows;
uniform vec4 lashes;
uniform vec4 lenses;
uniform vec3 leftIris; // centre in the picture, radius in pixels
uniform vec3 rightIris;

in vec2 v_uv;
in vec2 seen;
out vec4 colour;

float light(vec3 c) {
  return dot(c, vec3(0.299, 0.587, 0.114));
}

/** The new colour keeps the skin's own light and shade. */
vec3 tinted(vec3 c, vec3 tint, float amount) {
  vec3 shaded = tint * clamp(light(c) / max(light(tint), 0.05), 0.35, 1.6);
  return mix(c, mix(shaded, c * tint * 1.25, 0.35), clamp(amount, 0.0, 1.0));
}

/** Blurs pores and spots, and stops at edges. */
vec3 smoothed(vec3 c) {
  vec3 sum = c;
  float total = 1.0;
  for (int tap = 0; tap < 16; tap++) {
    vec3 other = texture(picture, seen + around[tap]).rgb;
    float near = exp(-dot(other - c, other - c) * 90.0);
    sum += other * near;
    total += near;
  }
  return sum / total;
}

/** Bright and without colour: landmarks find the lips' inner edge less surely than that. */
float toothness(vec3 c) {
  float tint = max(c.r, max(c.g, c.b)) - min(c.r, min(c.g, c.b));
  return smoothstep(0.5, 0.65, light(c)) * (1.0 - smoothstep(0.14, 0.24, tint));
}

float iris(vec3 eye) {
  vec2 away = (seen - eye.xy) / pixel;
  return eye.z > 0.0 ? 1.0 - smoothstep(eye.z * 0.85, eye.z * 1.05, length(away)) : 0.0;
}

void main() {
  vec4 original = texture(picture, seen);
  vec3 c = original.rgb;
  vec4 on0 = texture(map0, v_uv);
  vec4 on1 = texture(map1, v_uv);
  vec4 on2 = texture(map2, v_uv);
  float skin = on0.r;
  // The mesh ends short of the hairline, so a new tone fades out over the forehead.
  float toned = skin * smoothstep(${heightOf(10)}, ${heightOf(8)}, v_uv.y);

  if (smoothing > 0.0) c = mix(c, smoothed(c), skin * smoothing);
  if (sharpening > 0.0) {
    vec3 beside = (texture(picture, seen + vec2(pixel.x, 0.0)).rgb + texture(picture, seen - vec2(pixel.x, 0.0)).rgb
      + texture(picture, seen + vec2(0.0, pixel.y)).rgb + texture(picture, seen - vec2(0.0, pixel.y)).rgb) * 0.25;
    c += (original.rgb - beside) * sharpening * 1.5;
  }
  c = mix(c, mix(c, foundation.rgb * (0.35 + 0.75 * light(c)), 0.75), toned * foundation.a * 0.8);
  c = mix(c, 1.0 - (1.0 - c) * (1.0 - vec3(0.16, 0.15, 0.14)), toned * whitening);
  c += vec3(0.10, 0.085, 0.07) * on1.g * darkCircles;
  c *= 1.0 - vec3(0.20, 0.25, 0.28) * on1.b * shadows * skin;
  c += vec3(0.13, 0.12, 0.10) * on1.a * lights * skin;
  c = mix(c, c * vec3(0.66, 0.48, 0.38), on2.a * freckles * skin);

  c = tinted(c, cheeks.rgb, on0.b * cheeks.a * 0.55 * skin);
  float lid = on0.a * (lidStyle == 2.0 ? 0.6 : 1.0);
  c = tinted(c, lids.rgb, lid * lids.a * 0.75);
  if (lidStyle == 1.0) c += vec3(0.12) * lid * lids.a;
  c = tinted(c, brows.rgb, on1.r * brows.a * 0.7);
  c *= 1.0 - on2.r * lashes.a * 0.85;

  float tooth = toothness(original.rgb);
  float mouth = on0.g * (1.0 - tooth);
  if (lipStyle == 5.0) {
    float shine = smoothstep(0.45, 0.75, light(c));
    c = mix(c, c * 1.06 + shine * 0.35, mouth * lips.a);
  } else {
    // A liner keeps to the border, which is where the soft region falls off.
    float part = lipStyle == 6.0 ? 1.0 - abs(mouth * 2.0 - 1.0) : mouth;
    c = tinted(c, lips.rgb, part * lips.a * (lipStyle == 2.0 ? 0.6 : 0.85));
  }
  float inMouth = max(on0.g, on2.g) * tooth;
  c = mix(c, mix(vec3(light(c)), c, 0.35) * 1.12, inMouth * teeth);
  float lens = max(iris(leftIris), iris(rightIris)) * on2.b * lenses.a;
  c = tinted(c, lenses.rgb, lens * smoothstep(0.03, 0.16, light(c)));
  colour = vec4(clamp(c, 0.0, 1.0), original.a);
}
`;
