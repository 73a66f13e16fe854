import { clamp01 } from './glslLiterals';
import { generatedLutMarker, lutAtlasFunction, readLutAtlasSizes } from './lutAtlasFunction';
import { maxLutSize } from './lutSize';

export type LutMaskTarget = 'all' | 'person' | 'background';

/** The choices behind a colour grade. They are stored nowhere but in the generated shader. */
export interface LutPassOptions {
  /** GLSL name of the atlas sampler, and the uniform name of the pass's asset input. */
  readonly samplerName: string;
  /** 0 leaves the camera unchanged, 1 grades it fully. */
  readonly intensity: number;
  readonly maskTarget: LutMaskTarget;
  /** Points per axis of the table. */
  readonly lutSize: number;
  /** Side of the square atlas in texels. */
  readonly atlasSize: number;
}

export const lutPassDefaults: LutPassOptions = {
  samplerName: 'lutTexture',
  intensity: 1,
  maskTarget: 'all',
  lutSize: 33,
  atlasSize: 512,
};

/** How a masked grade is mixed in; the target is read back by these very texts. */
const maskedMix = {
  person: 'mix(original.rgb, graded, person)',
  background: 'mix(graded, original.rgb, person)',
} as const;

const maskedTargets = ['person', 'background'] as const;

export function lutSliceCount(lutSize: number | undefined): number {
  return Math.min(Math.max(Math.round(lutSize || lutPassDefaults.lutSize), 2), maxLutSize);
}

/** A chain pass's shader that looks the incoming frame up in a colour table. */
export function buildLutPassShader(options: Partial<LutPassOptions>): {
  shader: string;
  /** The filter must request person segmentation. */
  needsMask: boolean;
} {
  const { samplerName, intensity, maskTarget } = { ...lutPassDefaults, ...options };
  const atlasSize = Math.max(Math.round(options.atlasSize || lutPassDefaults.atlasSize), 16);
  const target = maskedTargets.find((masked) => masked === maskTarget);
  const lines = [
    '#version 300 es',
    'precision highp float;',
    '',
    'uniform sampler2D inputImageTexture; // the frame coming into this pass',
    `uniform sampler2D ${samplerName}; // the colour table, as an atlas`,
    ...(target
      ? [
          'uniform sampler2D segmentationMask; // red is 1.0 on the person',
          'uniform int u_hasSegmentationMask; // 1 once the mask is ready',
        ]
      : []),
    '',
    'in vec2 textureCoordinate;',
    'out vec4 fragColor;',
    '',
    lutAtlasFunction(lutSliceCount(options.lutSize), atlasSize),
    '',
    'void main() {',
    '  vec4 original = texture(inputImageTexture, textureCoordinate);',
    ...(target
      ? ['  if (u_hasSegmentationMask == 0) {', '    fragColor = original;', '    return;', '  }']
      : []),
    `  vec3 graded = applyLut(${samplerName}, original.rgb, ${clamp01(intensity).toFixed(3)});`,
    ...(target
      ? [
          '  float person = smoothstep(0.35, 0.65, texture(segmentationMask, textureCoordinate).r);',
          `  vec3 col = ${maskedMix[target]};`,
          '  fragColor = vec4(col, original.a);',
        ]
      : ['  fragColor = vec4(graded, original.a);']),
    '}',
    '',
  ];
  return { shader: lines.join('\n'), needsMask: target !== undefined };
}

/** True for a pass whose shader this module wrote. */
export function isGeneratedLutPass(pass: { readonly shader?: unknown }): boolean {
  return typeof pass.shader === 'string' && pass.shader.includes(generatedLutMarker);
}

/** The options that a pass's shader was generated from. */
export function parseLutPassOptions(
  pass: { readonly shader?: unknown },
  samplerName: string,
): LutPassOptions {
  const shader = typeof pass.shader === 'string' ? pass.shader : '';
  // The function's own definition has no number in third place, so only a call matches.
  const strength = /applyLut\([^,()]*,[^,()]*,\s*(\d+\.?\d*|\.\d+)\s*\)/.exec(shader)?.[1];
  return {
    samplerName,
    intensity: clamp01(Number(strength ?? lutPassDefaults.intensity)),
    maskTarget: maskedTargets.find((target) => shader.includes(maskedMix[target])) ?? 'all',
    ...readLutAtlasSizes(shader),
  };
}

const gradedSide = { all: '', person: ' only the person', background: ' only the background' };

/** One sentence that says what the grade does. */
export function describeLutGrade({
  intensity,
  maskTarget,
}: Partial<Pick<LutPassOptions, 'intensity' | 'maskTarget'>>): string {
  const side = gradedSide[maskTarget ?? 'all'] ?? '';
  const percent = Math.round(clamp01(intensity ?? lutPassDefaults.intensity) * 100);
  return `Grade${side} at ${percent}%, applied to the camera (3D models composite on top, ungraded).`;
}
