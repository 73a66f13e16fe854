/*
 * Writes the text of GLSL fragment shaders that paint over the camera image by a person mask, with
 * or without a colour grade in the same shader. Both builders join arrays of source lines in a
 * fixed order: version, uniforms, varyings, the start of main, then the paint. The pieces share
 * the GLSL locals original, person and col, which mainStart declares. Each paint or grade step
 * reads col and writes it back, so the order of the steps decides the picture.
 */
import { clamp01, hexToGlslVec3 } from './glslLiterals';
import { lutAtlasFunctionShort } from './lutAtlasFunction';
import { type LutPassOptions, lutPassDefaults, lutSliceCount } from './lutPassShader';

export type SegmentationFill = 'color' | 'image';

/** What is painted behind the person, over the person, or both. */
export interface SegmentationOptions {
  /**
   * A value outside these three paints nothing: both target tests fail, and col stays the camera
   * colour.
   */
  readonly target: 'background' | 'silhouette' | 'both';
  /**
   * With 'image' the layer's colour is ignored. Both layers sample the same backgroundImage at the
   * same coordinate.
   */
  readonly backgroundFill: SegmentationFill;
  readonly silhouetteFill: SegmentationFill;
  /** "#rrggbb". */
  readonly backgroundColor: string;
  readonly silhouetteColor: string;
  /**
   * Clamped to 0..1 when the shader is written. At 0.25, a pixel that is wholly background keeps
   * 75% of its previous colour.
   */
  readonly backgroundOpacity: number;
  readonly silhouetteOpacity: number;
  /** Half the width of the edge's ramp around the mask value 0.5. */
  readonly edgeSoftness: number;
}

export const segmentationDefaults: SegmentationOptions = {
  target: 'background',
  backgroundFill: 'color',
  silhouetteFill: 'color',
  backgroundColor: '#00c8ff',
  silhouetteColor: '#ff2d95',
  backgroundOpacity: 1,
  silhouetteOpacity: 1,
  edgeSoftness: 0.15,
};

/** A backdrop shader that paints by the person mask. */
export function buildSegmentationShader(options: SegmentationOptions): {
  shader: string;
  /**
   * True exactly when the shader declares and samples backgroundImage, so a picture has to be
   * bound.
   */
  usesImage: boolean;
  /** Always false: the shader needs the mask, so the filter must request segmentation. */
  fullFrame: false;
} {
  const paint = paintBlocks(options);
  const usesImage = usesImageFill(options);
  const lines = [
    ...versionLines,
    '// The runtime binds these every frame; the manifest needs no input entry for them.',
    ...frameDeclarations,
    ...(usesImage ? [imageDeclaration] : []),
    ...varyingLines,
    ...mainStart(options),
    ...(paint.length > 0 ? paint : ['  // Nothing is painted: the camera passes through.']),
    '  fragColor = vec4(col, 1.0);',
    '}',
    '',
  ];
  return { shader: lines.join('\n'), usesImage, fullFrame: false };
}

/** The same paint with a colour grade folded into one shader, under it or over it. */
export function buildSegmentationLutShader({
  seg,
  lut,
  lutSize,
  order,
}: {
  readonly seg: SegmentationOptions;
  readonly lut: Partial<Pick<LutPassOptions, 'intensity' | 'maskTarget' | 'samplerName'>>;
  readonly lutSize?: number;
  /**
   * 'beforePaint' grades the camera colours and leaves the paint's own colour alone; 'afterPaint'
   * grades the paint as well.
   */
  readonly order: 'beforePaint' | 'afterPaint';
}): { shader: string; usesImage: boolean } {
  const { samplerName, intensity, maskTarget } = { ...lutPassDefaults, ...lut };
  const usesImage = usesImageFill(seg);
  const grade = gradeLine(maskTarget, `applyLut(${samplerName}, col, ${strengthText(intensity)})`);
  // The grade stands after mainStart's early return, so frames without a mask are neither graded
  // nor painted. Alpha is taken from the camera here, whereas buildSegmentationShader writes 1.0.
  const lines = [
    ...versionLines,
    ...frameDeclarations,
    `uniform sampler2D ${samplerName}; // the colour table, as an atlas`,
    ...(usesImage ? [imageDeclaration] : []),
    ...varyingLines,
    lutAtlasFunctionShort(lutSliceCount(lutSize)),
    '',
    ...mainStart(seg),
    ...(order === 'beforePaint' ? [grade] : []),
    ...paintBlocks(seg),
    ...(order === 'afterPaint' ? [grade] : []),
    '  fragColor = vec4(col, original.a);',
    '}',
    '',
  ];
  return { shader: lines.join('\n'), usesImage };
}

/** One sentence that says what is painted; nothing for a target that nobody knows. */
export function describeSegmentation(options: SegmentationOptions): string | null {
  const background = fillWord(options.backgroundFill);
  const person = fillWord(options.silhouetteFill);
  switch (options.target) {
    case 'background':
      return `Replace the background with a ${background}, keeping the person.`;
    case 'silhouette':
      // From 0.999 up the paint counts as opaque and the sentence speaks of a cut-out; 0.5 gives
      // the tint wording.
      return options.silhouetteOpacity >= 0.999
        ? `Paint the person as a flat ${person} cut-out over the real background.`
        : `Tint the person with a ${person}, keeping the real background.`;
    case 'both':
      return `Background as a ${background}, person as a ${person}.`;
    default:
      return null;
  }
}

/**
 * GLSL ES 3.00 demands the version directive on the very first line, and fragment shaders have no
 * default float precision.
 */
const versionLines = ['#version 300 es', 'precision highp float;', ''];

const frameDeclarations = [
  'uniform sampler2D inputImageTexture; // the camera image',
  'uniform sampler2D segmentationMask; // red is 1.0 on the person, 0.0 on the background',
  'uniform int u_hasSegmentationMask; // 1 once the first mask has arrived',
];

const imageDeclaration = 'uniform sampler2D backgroundImage; // the picture to paint with';

const varyingLines = ['', 'in vec2 textureCoordinate;', 'out vec4 fragColor;', ''];

const fillWord = (fill: SegmentationFill) => (fill === 'image' ? 'image' : 'colour');

/**
 * The fixed decimals keep this a float literal: 1 becomes "1.000". GLSL ES doesn't convert an int
 * argument to float.
 */
const strengthText = (intensity: number) => clamp01(intensity).toFixed(3);

const paintsBackground = ({ target }: SegmentationOptions) =>
  target === 'background' || target === 'both';

const paintsPerson = ({ target }: SegmentationOptions) =>
  target === 'silhouette' || target === 'both';

/**
 * Counts a fill only if its layer is painted: target 'background' with silhouetteFill 'image'
 * gives false. It must agree with paintBlocks, or the shader would sample an undeclared texture.
 */
function usesImageFill(options: SegmentationOptions): boolean {
  return (
    (paintsBackground(options) && options.backgroundFill === 'image') ||
    (paintsPerson(options) && options.silhouetteFill === 'image')
  );
}

function mainStart({ edgeSoftness }: SegmentationOptions): string[] {
  // smoothstep is undefined for equal edges, hence the lower limit. 0.15 gives a ramp from 0.35 to
  // 0.65, 0 becomes 0.001, and 1 becomes 0.49.
  const soft = Math.min(Math.max(clamp01(edgeSoftness), 0.001), 0.49).toFixed(4);
  return [
    'void main() {',
    '  vec4 original = texture(inputImageTexture, textureCoordinate);',
    '  if (u_hasSegmentationMask == 0) {',
    '    fragColor = original;',
    '    return;',
    '  }',
    '  float mask = texture(segmentationMask, textureCoordinate).r;',
    `  float person = smoothstep(0.5 - ${soft}, 0.5 + ${soft}, mask);`,
    '  vec3 col = original.rgb;',
  ];
}

function paintBlocks(options: SegmentationOptions): string[] {
  const paint = (fill: SegmentationFill, colour: string) =>
    fill === 'image' ? 'texture(backgroundImage, textureCoordinate).rgb' : hexToGlslVec3(colour);
  const lines: string[] = [];
  if (paintsBackground(options)) {
    lines.push(
      `  vec3 bgPaint = ${paint(options.backgroundFill, options.backgroundColor)};`,
      `  vec3 bgMixed = mix(col, bgPaint, ${clamp01(options.backgroundOpacity).toFixed(4)});`,
      '  col = mix(bgMixed, col, person);',
    );
  }
  // Runs on the col that the background step left. With both layers opaque and person at 0.5, the
  // edge is half person paint, a quarter background paint and a quarter camera.
  if (paintsPerson(options)) {
    lines.push(
      `  vec3 personPaint = ${paint(options.silhouetteFill, options.silhouetteColor)};`,
      `  vec3 personMixed = mix(col, personPaint, ${clamp01(options.silhouetteOpacity).toFixed(4)});`,
      '  col = mix(col, personMixed, person);',
    );
  }
  return lines;
}

/**
 * The order of mix's arguments picks the side: person is 1 on the person, so the second argument
 * wins there. Any other target grades the whole frame.
 */
function gradeLine(target: LutPassOptions['maskTarget'], graded: string): string {
  if (target === 'person') return `  col = mix(col, ${graded}, person);`;
  if (target === 'background') return `  col = mix(${graded}, col, person);`;
  return `  col = ${graded};`;
}
