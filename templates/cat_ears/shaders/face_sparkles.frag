#version 300 es
// Kelvra Studio — the generated header, with a facePoint of its own.
//
// Attach point: Over everything / after 3D (post_3d)
// Contract: v1.0, generated from tools/shader-contract/catalogue.yaml
//
// Only what applies at this attach point and what the pass asked for is
// declared here. What was left out is listed at the bottom.

precision highp float;
precision highp int;

// The runtime's NormalizeFragment step injects "out vec4 fragColor;" unless
// the source already holds that exact declaration. A second, unlocated
// fragment output makes the program fail to link, and a pass whose program
// fails to link is dropped with no error visible to the host. So the output
// is declared here, once, with out_colour as its alias.
out vec4 fragColor;
#define out_colour fragColor
void writeColour(vec4 c) { fragColor = c; }

// ── Always there ──────────────────────────────────────────────────────────
// textureCoordinate is the pass's own UV, 0..1 across the output. "uv" is a
// macro for it, so no local may be named uv.
in vec2 textureCoordinate;
#define uv textureCoordinate

// Seconds since the pipeline became ready.
uniform float iTime;
#define time iTime

// Output size of this pass in pixels.
uniform vec2 iResolution;
#define frameSize iResolution

// iViewport AT THIS ATTACH POINT (post_3d): An exact copy of iResolution.
// No viewport query happens here, so a shader that uses it for device-pixel
// work reads logical pixels.
uniform vec2 iViewport;

// The finished AR composite: camera, face mask and 3D, already combined.
uniform sampler2D inputImageTexture;
vec4 sampleScene(vec2 p) { return texture(inputImageTexture, p); }

// ── Face tracking ─────────────────────────────────────────────────────────
uniform int u_hasFace;
uniform int u_landmarkCount;
// Always gate on hasFace(): the array keeps the last pose after tracking
// loss, and before the first face it is all vec2(0.0), the top-left corner.
// Its cost: 478 uniform vectors. GL ES 3.0 guarantees only 256 for a vertex
// and 224 for a fragment shader, so the full array can fail to link on weak
// drivers. Read it with literal indices wherever possible: a computed index
// defeats constant folding.
uniform vec2 u_landmarks2D[478];
uniform vec2 u_faceCenter;
uniform vec2 u_faceSize;

bool hasFace() { return u_hasFace != 0; }
// Entries are valid only up to faceLandmarkCount(): 478 with the
// iris-refined model, 468 without.
int faceLandmarkCount() { return u_landmarkCount; }
// MediaPipe order. Each landmark is read by a literal index, which folds to a
// direct fetch: a computed one can fail to link on weak drivers. A landmark
// that this shader has no use for reads as the nose tip.
vec2 facePoint(int i) {
  if (i == 33) return u_landmarks2D[33];
  if (i == 133) return u_landmarks2D[133];
  if (i == 145) return u_landmarks2D[145];
  if (i == 152) return u_landmarks2D[152];
  if (i == 159) return u_landmarks2D[159];
  if (i == 234) return u_landmarks2D[234];
  if (i == 263) return u_landmarks2D[263];
  if (i == 362) return u_landmarks2D[362];
  if (i == 374) return u_landmarks2D[374];
  if (i == 386) return u_landmarks2D[386];
  if (i == 454) return u_landmarks2D[454];
  return u_landmarks2D[1];
}
vec2 faceSize() { return u_faceSize; }
// u_faceCenter is never uploaded again after tracking loss, so it is
// reachable only through this wrapper.
vec2 faceCentre(vec2 fallback) { return u_hasFace != 0 ? u_faceCenter : fallback; }

// 15 more built-ins apply at this attach point and were not asked for; 9
// more belong to another attach point and would read zero here. Turn them
// on in the pass's Resources, or open the Uniform Reference drawer for the
// full list with coordinate systems and gates.

// ── Face sparkles ─────────────────────────────────────────────────────────
// Glints on the cheeks, the temples and around the face, over a breath of
// blush. The eyes and the middle of the face stay clear.
//
// All shapes live in "face space": x runs to the wearer's picture-right and y
// up, both from -1 to 1 across a soft ellipse around the face, and both turn
// with the head. So the sparkles stick to the skin, near or far, tilted or not.

const float TAU = 6.2831853;

const vec3 ROSE = vec3(1.00, 0.55, 0.66);
const vec3 PEARL = vec3(1.00, 0.97, 0.94);
const vec3 GOLD = vec3(1.00, 0.84, 0.55);
const vec3 LILAC = vec3(0.84, 0.76, 1.00);

// Width over height of the picture: lengths are compared in screen heights,
// where a circle is round.
float aspectRatio() {
  return frameSize.x / max(frameSize.y, 1.0);
}

vec2 toSquare(vec2 p) {
  return p * vec2(aspectRatio(), 1.0);
}

vec2 safeDirection(vec2 v, vec2 fallback) {
  float size = length(v);
  return size > 0.0001 ? v / size : fallback;
}

// ── The face's own frame ──────────────────────────────────────────────────

struct FaceFrame {
  vec2 centre;  // in screen heights
  vec2 right;
  vec2 up;
  vec2 radius;  // of the soft ellipse, in screen heights
};

FaceFrame faceFrame() {
  FaceFrame face;
  face.centre = toSquare(faceCentre(vec2(0.5)));
  face.right = safeDirection(toSquare(facePoint(454) - facePoint(234)), vec2(1.0, 0.0));
  face.up = vec2(face.right.y, -face.right.x);
  // Mirrored pictures turn the perpendicular round; the chin tells which way.
  vec2 chin = toSquare(facePoint(152)) - face.centre;
  if (dot(face.up, chin) > 0.0) face.up = -face.up;
  face.radius = max(toSquare(faceSize()) * vec2(0.56, 0.62), vec2(0.001));
  return face;
}

vec2 alongFace(FaceFrame face, vec2 offset) {
  return vec2(dot(offset, face.right), dot(offset, face.up));
}

vec2 toFaceSpace(FaceFrame face, vec2 p) {
  vec2 local = alongFace(face, toSquare(p) - face.centre) / face.radius;
  return clamp(local, vec2(-1.6), vec2(1.6));
}

// ── Where sparkles may be ─────────────────────────────────────────────────

// 1 in the middle of an ellipse, 0 outside it, and soft in between.
float softSpot(vec2 p, vec2 centre, vec2 radius) {
  return 1.0 - smoothstep(0.45, 1.0, length((p - centre) / radius));
}

// How much an eye covers this place, from its four corners.
float eyeCover(FaceFrame face, vec2 p, vec2 outer, vec2 inner, vec2 top, vec2 bottom) {
  vec2 centre = toFaceSpace(face, (outer + inner + top + bottom) * 0.25);
  float halfWidth = length(toFaceSpace(face, outer) - toFaceSpace(face, inner)) * 0.5;
  float halfHeight = length(toFaceSpace(face, top) - toFaceSpace(face, bottom)) * 0.5;
  // A closed eye is a line, and lashes and lid still need their room.
  vec2 radius = vec2(halfWidth * 1.75, max(halfHeight * 2.6, halfWidth * 1.15));
  return 1.0 - smoothstep(0.72, 1.12, length((p - centre) / max(radius, vec2(0.01))));
}

// The bridge of the nose: a band from one eye to the other.
float bridgeCover(vec2 p, vec2 leftEye, vec2 rightEye) {
  vec2 along = rightEye - leftEye;
  float place = clamp(dot(p - leftEye, along) / max(dot(along, along), 0.0001), 0.0, 1.0);
  return 1.0 - smoothstep(0.10, 0.22, length(p - leftEye - along * place));
}

float clearOfEyes(FaceFrame face, vec2 p) {
  float left = eyeCover(face, p, facePoint(33), facePoint(133), facePoint(159), facePoint(145));
  float right = eyeCover(face, p, facePoint(263), facePoint(362), facePoint(386), facePoint(374));
  vec2 leftEye = toFaceSpace(face, (facePoint(33) + facePoint(133)) * 0.5);
  vec2 rightEye = toFaceSpace(face, (facePoint(263) + facePoint(362)) * 0.5);
  float covered = max(max(left, right), bridgeCover(p, leftEye, rightEye));
  return 1.0 - clamp(covered, 0.0, 1.0);
}

float cheeks(vec2 p) {
  vec2 q = vec2(abs(p.x), p.y);
  return softSpot(q, vec2(0.53, -0.10), vec2(0.34, 0.25));
}

float temples(vec2 p) {
  vec2 q = vec2(abs(p.x), p.y);
  return softSpot(q, vec2(0.74, 0.38), vec2(0.24, 0.32));
}

// Along the hairline, thin in the middle of the forehead.
float foreheadEdge(vec2 p) {
  float rim = smoothstep(0.60, 0.74, length(p)) * (1.0 - smoothstep(0.86, 0.98, length(p)));
  return rim * smoothstep(0.30, 0.55, p.y) * mix(0.45, 1.0, smoothstep(0.10, 0.45, abs(p.x)));
}

// Down both sides of the face, fading out above the jaw.
float sides(vec2 p) {
  float rim = smoothstep(0.66, 0.78, abs(p.x)) * (1.0 - smoothstep(0.90, 1.02, length(p)));
  return rim * smoothstep(-0.62, -0.25, p.y) * (1.0 - smoothstep(0.45, 0.70, p.y));
}

float sparkleRegion(vec2 p) {
  return clamp(max(max(cheeks(p), temples(p)), max(foreheadEdge(p), sides(p))), 0.0, 1.0);
}

// ── Turned heads ──────────────────────────────────────────────────────────

// How far the head looks to one side: -1 to 1, and 0 straight ahead. The nose
// tip wanders from the middle between both sides of the face.
float headTurn(FaceFrame face) {
  vec2 left = toFaceSpace(face, facePoint(234));
  vec2 right = toFaceSpace(face, facePoint(454));
  float halfWidth = max((right.x - left.x) * 0.5, 0.05);
  float middle = (left.x + right.x) * 0.5;
  return clamp((toFaceSpace(face, facePoint(1)).x - middle) / halfWidth, -1.0, 1.0);
}

// The cheek that turns away is seen at a slant, where flat sparkles would look
// pasted on. They fade there, and the near cheek keeps all of its own.
float facingCamera(FaceFrame face, vec2 p) {
  float turn = headTurn(face);
  float farSide = smoothstep(0.05, 0.75, p.x * sign(turn));
  return 1.0 - farSide * smoothstep(0.18, 0.62, abs(turn));
}

// ── Sparkles ──────────────────────────────────────────────────────────────

float hash(vec2 cell) {
  vec3 q = fract(vec3(cell.xyx) * vec3(0.1031, 0.1030, 0.0973));
  q += dot(q, q.yzx + 33.33);
  return fract((q.x + q.y) * q.z);
}

vec2 hash2(vec2 cell) {
  return vec2(hash(cell + 17.3), hash(cell + 71.9));
}

vec2 rotated(vec2 v, float angle) {
  float c = cos(angle);
  float s = sin(angle);
  return vec2(c * v.x - s * v.y, s * v.x + c * v.y);
}

// A bright core with four thin rays, of about the given size. The rays shorten
// away from the core on both axes, so that a star never reads as a plain cross.
float star(vec2 offset, float size) {
  vec2 q = abs(offset) / size;
  float core = exp(-dot(q, q) * 9.0);
  float rays = exp(-q.x * 2.6 - q.y * 22.0) + exp(-q.y * 2.6 - q.x * 22.0);
  float halo = exp(-dot(q, q) * 1.8);
  return core + rays * 0.75 + halo * 0.10;
}

// Dark most of the time, with a short flash at a pace of its own.
float twinkle(float seed, float pace) {
  float wave = 0.5 + 0.5 * sin(time * pace + seed * TAU);
  return 0.18 + 0.82 * wave * wave * wave;
}

vec3 sparkleColour(float seed) {
  vec3 warm = mix(PEARL, GOLD, smoothstep(0.35, 0.75, seed));
  return mix(warm, LILAC, smoothstep(0.80, 0.95, seed));
}

// One star at a random place in each lit cell. It keeps off the cell's border,
// since its neighbour doesn't draw it.
vec3 starGrid(vec2 p, vec2 cells, float threshold, float size, float pace) {
  vec2 grid = (p * 0.5 + 0.5) * cells;
  vec2 cell = floor(grid);
  float lot = hash(cell);
  if (lot < threshold) return vec3(0.0);
  vec2 place = 0.30 + 0.40 * hash2(cell);
  float seed = hash(cell + 5.1);
  // Each leans its own way, and rocks a little as a facet does in the light.
  float lean = (seed - 0.5) * 0.7 + 0.12 * sin(time * 0.8 + seed * TAU);
  vec2 offset = rotated(fract(grid) - place, lean);
  float light = star(offset, size * (0.75 + 0.5 * seed));
  return sparkleColour(seed) * light * twinkle(seed, pace * (0.7 + 0.6 * lot));
}

// Fine dust that sinks slowly and glints as it turns.
vec3 glitter(vec2 p) {
  vec2 grid = (p * 0.5 + 0.5) * vec2(22.0, 24.0);
  grid += vec2(0.25 * sin(time * 0.35), time * 0.22);
  vec2 cell = floor(grid);
  float lot = hash(cell + 131.0);
  if (lot < 0.80) return vec3(0.0);
  vec2 offset = fract(grid) - (0.25 + 0.5 * hash2(cell + 9.0));
  float grain = exp(-dot(offset, offset) * 70.0);
  return sparkleColour(lot * 5.0 - 4.0) * grain * twinkle(lot * 37.0, 3.4);
}

float fixedStar(vec2 p, vec2 place, float size, float seed) {
  return star(p - place, size) * twinkle(seed, 1.5 + seed);
}

// The six that always sit where a make-up artist would put them.
vec3 fixedStars(vec2 p) {
  vec3 light = PEARL * fixedStar(p, vec2(-0.60, -0.02), 0.120, 0.05);
  light += GOLD * fixedStar(p, vec2(0.56, -0.08), 0.105, 0.55);
  light += PEARL * fixedStar(p, vec2(-0.76, 0.34), 0.090, 0.35);
  light += PEARL * fixedStar(p, vec2(0.75, 0.30), 0.115, 0.80);
  light += LILAC * fixedStar(p, vec2(-0.40, 0.66), 0.080, 0.65);
  light += GOLD * fixedStar(p, vec2(0.36, 0.69), 0.090, 0.20);
  return light;
}

// ── Together ──────────────────────────────────────────────────────────────

// A pearly strip on each cheekbone that wanders with the light.
float sheen(vec2 p) {
  vec2 q = rotated(vec2(abs(p.x) - 0.58, p.y - 0.08), -0.55);
  float strip = exp(-q.x * q.x * 16.0 - q.y * q.y * 130.0);
  return strip * (0.75 + 0.25 * sin(time * 0.6 + p.x * 4.0));
}

vec3 addLight(vec3 colour, vec3 light) {
  // Screen rather than sum: skin near white keeps its shape under a sparkle.
  vec3 amount = clamp(light, 0.0, 1.0);
  return 1.0 - (1.0 - colour) * (1.0 - amount);
}

void main() {
  vec4 scene = sampleScene(uv);
  fragColor = scene;

  // A box this small is a face too far away to decorate, or none at all.
  vec2 box = faceSize();
  if (!hasFace() || box.x <= 0.08 || box.y <= 0.08) return;

  FaceFrame face = faceFrame();
  vec2 p = toFaceSpace(face, uv);
  float onFace = 1.0 - smoothstep(0.90, 1.04, length(p));
  if (onFace <= 0.0) return;

  float open = onFace * clearOfEyes(face, p) * facingCamera(face, p);
  float region = sparkleRegion(p) * open;

  // Cells are squares on the screen, whatever the shape of the ellipse.
  vec3 light = starGrid(p, vec2(8.0, 9.0), 0.80, 0.44, 1.7) * 1.10;
  light += starGrid(p + 0.37, vec2(13.0, 15.0), 0.74, 0.36, 2.6) * 0.85;
  light += glitter(p) * 0.55;
  light *= region;
  light += fixedStars(p) * open;

  // In a dark room the glow would look like fog: it follows the skin's own light.
  float brightness = dot(scene.rgb, vec3(0.299, 0.587, 0.114));
  float glow = cheeks(p) * 0.05 + temples(p) * 0.04 + sheen(p) * 0.16;
  glow *= open * smoothstep(0.05, 0.45, brightness);
  vec3 colour = mix(scene.rgb, scene.rgb * ROSE * 1.12, cheeks(p) * open * 0.12);
  colour = addLight(colour, light + PEARL * glow);
  fragColor = vec4(clamp(colour, 0.0, 1.0), scene.a);
}
