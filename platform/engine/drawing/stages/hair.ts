/*
 * Recolours the hair or hides it, guided by a matte that says how much hair lies at each point.
 * openHair chooses between two stages. HairColour mixes a dye into the picture in one draw, while
 * HairFill first gathers surrounding colours into a small surface, unless a flat colour is asked
 * for, and then lays the cover over the hair. Both leave the picture as it is on frames without a
 * matte.
 */
import { asList, asObject, finiteOr, type JsonObject } from '../../../../base/json';
import type { FilterSetup } from '../filterSetup';
import type { Frame, Stage } from '../frame';
import type { Program } from '../gl/program';
import { Surface } from '../gl/surface';

/** No tracker finds hair. */
export const hairIsGuessed = 'the outline of the hair is a guess';

/** What covers painted-out hair needs no fine detail. */
const fillScale = 0.25;

/** Recolours the hair, or paints it out; a shader of the author's is a pass like others. */
export async function openHair(setup: FilterSetup): Promise<Stage[]> {
  const { metadata } = setup.files.contents.manifest;
  const hair = asObject(asObject(metadata).hair);
  const { enabled, mode } = hair;
  if (Object.keys(hair).length === 0 || enabled === false || mode === 'shader') return [];
  setup.report({ pointer: '/metadata/hair', reason: hairIsGuessed });
  // Any mode besides the two named ones, a missing mode included, means recolouring.
  if (mode !== 'disappear') return [new HairColour(await setup.program('hair', tintShader), hair)];
  const programs = [
    await setup.program('hair', fillShader),
    await setup.program('hair', coverShader),
  ] as const;
  return [new HairFill(setup.gl, programs, hair)];
}

/**
 * At a light of 0.5 the dye is scaled by 0.35 + 0.8 = 1.15. An intensity of 0.88 only weakens the
 * mix; at 2 the mix is full and the dye lies halfway between the lit and the plain colour.
 */
const tintShader = `#version 300 es
precision highp float;
uniform sampler2D picture;
uniform sampler2D matte;
uniform vec4 colour;
uniform float intensity;
in vec2 textureCoordinate;
out vec4 fragColor;

void main() {
  vec4 scene = texture(picture, textureCoordinate);
  float light = dot(scene.rgb, vec3(0.299, 0.587, 0.114));
  // The strands keep their light; beyond full strength the colour itself comes through.
  vec3 dyed = mix(colour.rgb * (0.35 + 1.6 * light), colour.rgb, max(intensity - 1.0, 0.0) * 0.5);
  float amount = texture(matte, textureCoordinate).r * min(intensity, 1.0) * colour.a;
  fragColor = vec4(mix(scene.rgb, min(dyed, 1.0), amount), scene.a);
}
`;

class HairColour implements Stage {
  private readonly values;

  constructor(
    private readonly program: Program,
    { color, intensity }: JsonObject,
  ) {
    this.values = {
      colour: colourOf(color, [0.6, 0.3, 0.2, 1]),
      intensity: finiteOr(intensity, 0.88),
    };
  }

  draw({ composite, cutouts: { hair } }: Frame): void {
    if (!hair) return;
    const { program, values } = this;
    composite.redraw(({ texture }) => {
      program.use();
      program.setAll(values);
      program.bind((name) => (name === 'matte' ? hair : texture));
      program.drawFullFrame();
    });
  }
}

/** Gathers the colours around, the nearest first, from where no hair is. */
const fillShader = `#version 300 es
precision highp float;
uniform sampler2D picture;
uniform sampler2D matte;
uniform sampler2D person;
uniform bool isBackground;
uniform float radius;
uniform float aspect;
in vec2 textureCoordinate;
out vec4 fragColor;

void main() {
  vec4 sum = vec4(0.0);
  float reach = max(radius, 0.01);
  for (int ring = 0; ring < 7; ring++) {
    for (int i = 0; i < 12; i++) {
      float angle = (float(i) + 0.5 * float(ring)) * 0.5236;
      vec2 at = textureCoordinate + vec2(cos(angle) / aspect, sin(angle)) * reach;
      if (at != clamp(at, 0.0, 1.0)) continue;
      float weight = 1.0 - texture(matte, at).r;
      if (isBackground) weight *= 1.0 - texture(person, at).r;
      sum += vec4(texture(picture, at).rgb, 1.0) * weight * weight;
    }
    if (sum.a > 3.0) break;
    reach *= 1.5;
  }
  fragColor = sum.a > 0.0 ? vec4(sum.rgb / sum.a, 1.0) : texture(picture, textureCoordinate);
}
`;

/**
 * The fill is sampled with the picture's own coordinates, so its smaller size does not shift it.
 */
const coverShader = `#version 300 es
precision highp float;
uniform sampler2D picture;
uniform sampler2D matte;
uniform sampler2D fill;
uniform vec4 colour;
uniform bool isFlat;
in vec2 textureCoordinate;
out vec4 fragColor;

void main() {
  vec4 scene = texture(picture, textureCoordinate);
  vec4 cover = isFlat ? colour : texture(fill, textureCoordinate);
  fragColor = vec4(mix(scene.rgb, cover.rgb, texture(matte, textureCoordinate).r * cover.a), scene.a);
}
`;

/**
 * Keeps the small surface from frame to frame; it is made at the first gathering and stays null
 * for a flat colour.
 */
class HairFill implements Stage {
  private fill: Surface | null = null;

  constructor(
    private readonly gl: WebGL2RenderingContext,
    private readonly programs: readonly [gather: Program, cover: Program],
    private readonly hair: JsonObject,
  ) {}

  draw({ composite, cutouts: { hair: matte, person } }: Frame): void {
    if (!matte) return;
    const { programs, hair } = this;
    const [, cover] = programs;
    const isFlat = hair.fillSource === 'color';
    // Has to come before redraw, because gather makes its own surface the drawing target.
    const fill = isFlat ? null : this.gather(composite.picture, matte, person);
    composite.redraw(({ texture }) => {
      cover.use();
      // The shader reads the colour only when isFlat is set, so the black default never shows over
      // a gathered fill.
      cover.setAll({ isFlat, colour: colourOf(hair.fillColor, [0, 0, 0, 1]) });
      cover.bind((name) => (name === 'matte' ? matte : name === 'fill' ? fill : texture));
      cover.drawFullFrame();
    });
  }

  dispose(): void {
    this.fill?.dispose();
  }

  /**
   * The shader samples rings of twelve points around each place. From a radius of 0.04 they lie at
   * 0.04, 0.06, 0.09 and so on, seven at most, and stop once the weights add up to more than 3.
   * Weights are squared, so a point that is half hair counts a quarter.
   */
  private gather(picture: Surface, matte: WebGLTexture, person: WebGLTexture | null): WebGLTexture {
    // A width of 1080 gives 270; rounding up keeps a tiny picture from ending with a size of 0.
    const width = Math.ceil(picture.width * fillScale);
    const height = Math.ceil(picture.height * fillScale);
    if (this.fill?.width !== width || this.fill.height !== height) {
      this.fill?.dispose();
      this.fill = new Surface(this.gl, width, height);
    }
    const [program] = this.programs;
    this.fill.use();
    program.use();
    // The aspect makes the rings round on the picture, not stretched. The person cutout counts
    // only for a background fill, where it keeps skin and clothes out of the colours.
    program.setAll({
      isBackground: this.hair.fillSource === 'background',
      radius: finiteOr(this.hair.fillRadius, 0.04),
      aspect: width / height,
    });
    program.bind((name) =>
      name === 'matte' ? matte : name === 'person' ? person : picture.texture,
    );
    program.drawFullFrame();
    return this.fill.texture;
  }
}

/**
 * An empty or missing list gives the whole fallback, but a short one is filled up with 1: [1, 0]
 * becomes [1, 0, 1, 1], so an omitted alpha means opaque.
 */
const colourOf = (value: unknown, fallback: readonly number[]) => {
  const parts = asList(value);
  return fallback.map((initial, at) => finiteOr(parts[at], parts.length > 0 ? 1 : initial));
};
