/*
 * Builds a hair mask on the GPU in two passes over small surfaces. The first compares each pixel
 * with colours sampled above and on the face, weighs that by the person mask and writes a rough
 * guess into red; the face oval is then stamped over it in green. The second pass reads both
 * channels, grows or shrinks the guess, softens its edge and cuts the face out. Position, lean and
 * scale come from the face box, so without a face there is no mask.
 */
import { asObject, finiteOr } from '../../../../base/json';
import { Program } from '../gl/program';
import { Surface } from '../gl/surface';
import { FaceMesh, ovalTriangles } from './faceMesh';
import type { FaceBox, FaceReading } from './faceReading';

/**
 * Caps the cost of both passes: a camera picture of 720 by 1280 is worked on at 270 by 480, and a
 * smaller one keeps its size.
 */
const mostRows = 480;

/** Lengths count in heights of the face, seen from its middle along its own axes. */
const guessShader = `#version 300 es
precision highp float;
uniform sampler2D picture;
uniform sampler2D person;
uniform vec2 size;
uniform vec2 centre;
uniform vec2 axis;
uniform float faceHeight;
in vec2 textureCoordinate;
out vec4 matte;

vec3 colourAt(vec2 place, out float weight) {
  vec2 turned = mat2(axis.x, axis.y, -axis.y, axis.x) * place;
  vec2 at = (centre + turned * faceHeight) / size;
  weight = texture(person, at).r + 0.001;
  return texture(picture, at).rgb;
}

vec3 average(vec2 one, vec2 two, vec2 three, vec2 four) {
  vec4 w;
  vec3 a = colourAt(one, w.x), b = colourAt(two, w.y), c = colourAt(three, w.z), d = colourAt(four, w.w);
  return (a * w.x + b * w.y + c * w.z + d * w.w) / dot(w, vec4(1.0));
}

void main() {
  vec3 hair = average(vec2(-0.2, -0.62), vec2(0.2, -0.62), vec2(-0.05, -0.68), vec2(0.1, -0.7));
  vec3 skin = average(vec2(-0.2, 0.1), vec2(0.2, 0.1), vec2(-0.1, -0.36), vec2(0.1, -0.36));
  vec3 colour = texture(picture, textureCoordinate).rgb;
  vec2 away = textureCoordinate * size - centre;
  vec2 place = mat2(axis.x, -axis.y, axis.y, axis.x) * away / faceHeight;
  float toHair = distance(colour, hair);
  float toSkin = distance(colour, skin);
  float likeness = smoothstep(0.0, 0.1, toSkin - toHair) * (1.0 - smoothstep(0.25, 0.35, toHair));
  // Above the brows all is hair but the forehead; further down the neck and the clothes are.
  float top = smoothstep(-0.1, -0.3, place.y);
  float reach = 1.0 - smoothstep(1.4, 1.7, length(place));
  float outline = smoothstep(0.35, 0.65, texture(person, textureCoordinate).r);
  matte = vec4(outline * reach * mix(likeness, smoothstep(0.1, 0.2, toSkin), top), 0.0, 0.0, 1.0);
}
`;

/**
 * Maps fractions 0 to 1 onto clip space -1 to 1 without turning y round, so the picture's top
 * lands in the surface's first row, where the textures have it too.
 */
const faceVertexShader = `#version 300 es
layout(location = 0) in vec2 place;

void main() {
  gl_Position = vec4(place * 2.0 - 1.0, 0.0, 1.0);
}
`;

/**
 * Overwrites both channels: red 0 takes the guessed hair out of the oval, and green 1 tells the
 * shape pass where the face is, so that hair grown afterwards can't spread over it.
 */
const faceShader = `#version 300 es
precision highp float;
out vec4 matte;

void main() {
  matte = vec4(0.0, 1.0, 0.0, 1.0);
}
`;

/** Lengths count in heights of the picture. */
const shapeShader = `#version 300 es
precision highp float;
uniform sampler2D guess;
uniform vec2 centre;
uniform vec2 size;
uniform float spread;
uniform float spreadOutward;
uniform float softness;
in vec2 textureCoordinate;
out vec4 matte;

float hairAt(vec2 pixels) {
  return texture(guess, textureCoordinate + pixels / size).r;
}

float grown(float level, float other, float amount) {
  return amount < 0.0 ? min(level, other) : max(level, other);
}

void main() {
  float level = hairAt(vec2(0.0));
  float blurred = level * 2.0;
  float reach = abs(spread) * size.y;
  float feather = (0.002 + softness * 0.03) * size.y;
  for (int i = 0; i < 8; i++) {
    vec2 direction = vec2(cos(float(i) * 0.7854), sin(float(i) * 0.7854));
    if (spread != 0.0) level = grown(level, hairAt(direction * reach), spread);
    blurred += hairAt(direction * feather);
  }
  if (spreadOutward != 0.0) {
    vec2 inwards = normalize(centre - textureCoordinate * size);
    level = grown(level, hairAt(inwards * spreadOutward * size.y), spreadOutward);
  }
  level = mix(level, blurred / 10.0, softness > 0.005 ? 0.6 : 0.0);
  float edge = max(softness * 0.8, 0.01);
  float face = texture(guess, textureCoordinate).g;
  matte = vec4(vec3(smoothstep(0.5 - edge, 0.5 + edge, level) * (1.0 - face)), 1.0);
}
`;

/**
 * Where the hair probably is. No tracker finds it: what belongs to the person, lies around the face
 * and has the colour of the crown counts as hair.
 */
export class HairMatte {
  private readonly guess: Program;
  private readonly shape: Program;
  private readonly face: Program;
  private readonly oval: FaceMesh;
  /**
   * First the guess, then the finished shape. Two are needed because a shader can't read the
   * texture it is drawing into.
   */
  private surfaces: readonly [Surface, Surface] | null = null;

  constructor(private readonly gl: WebGL2RenderingContext) {
    this.guess = new Program(gl, guessShader);
    this.shape = new Program(gl, shapeShader);
    this.face = new Program(gl, faceShader, faceVertexShader);
    // Only fills the slot that `FaceMesh` asks for; the face's vertex shader reads nothing but the
    // place.
    const uvs = new Float32Array(478 * 2);
    // Double-sided keeps triangles of either winding, so the oval stays whole when the head turns
    // and part of the fan flips.
    this.oval = new FaceMesh(gl, { triangles: ovalTriangles, uvs, isDoubleSided: true });
  }

  /** Null while no face is seen. The hair block of the filter says how the edge runs. */
  draw(
    camera: Surface,
    person: WebGLTexture,
    face: FaceReading,
    hair: unknown,
  ): WebGLTexture | null {
    const scale = Math.min(1, mostRows / camera.height);
    const [width, height] = [Math.round(camera.width * scale), Math.round(camera.height * scale)];
    // Measured in the mask's pixels, not the camera's, to agree with the `size` that both shaders
    // divide by.
    const box = face.box(width, height);
    if (!box) return null;
    const [guessed, shaped] = this.surfacesOf(width, height);
    this.drawGuess(guessed, camera, person, box);
    // Draws into the surface that `drawGuess` left in use. The other way round, the full-frame
    // guess would paint over the oval.
    this.face.use();
    this.oval.follow(face.points3D);
    this.oval.draw();
    const { shape } = this;
    const { spread, spreadOutward, edgeSoftness } = asObject(hair);
    shaped.use();
    shape.use();
    // A spread of 0.01 reaches 4.8 pixels at 480 rows; above zero the strongest neighbour wins and
    // hair grows, below zero the weakest wins and it shrinks. The default softness of 0.12 puts
    // the edge between levels 0.404 and 0.596.
    shape.setAll({
      centre: [box.centreX, box.centreY],
      size: [width, height],
      spread: finiteOr(spread, 0),
      spreadOutward: finiteOr(spreadOutward, 0),
      softness: finiteOr(edgeSoftness, 0.12),
    });
    shape.bind(() => guessed.texture);
    shape.drawFullFrame();
    // Still owned here: the next draw paints over it, and a change of size disposes it.
    return shaped.texture;
  }

  private drawGuess(into: Surface, camera: Surface, person: WebGLTexture, box: FaceBox): void {
    const { guess } = this;
    into.use();
    guess.use();
    // For an upright face 200 pixels high around (135, 240), the hair sample at (-0.2, -0.62) is
    // taken at (95, 116). The axis turns such places along with a leaning head.
    guess.setAll({
      size: [into.width, into.height],
      centre: [box.centreX, box.centreY],
      axis: [Math.cos(box.roll), Math.sin(box.roll)],
      faceHeight: box.height,
    });
    guess.bind((name) => (name === 'person' ? person : camera.texture));
    guess.drawFullFrame();
  }

  private surfacesOf(width: number, height: number): readonly [Surface, Surface] {
    if (this.surfaces?.[0].width !== width || this.surfaces[0].height !== height) {
      for (const surface of this.surfaces ?? []) surface.dispose();
      this.surfaces = [new Surface(this.gl, width, height), new Surface(this.gl, width, height)];
    }
    return this.surfaces;
  }
}
