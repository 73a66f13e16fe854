/*
 * Writes the fragment shaders that put a blurred camera picture, an image or a clip behind the
 * person. The variants supply only their declarations and the lines that compute `backdrop`; a
 * shared frame adds the inputs and mixes the result with the camera by the person mask. Numbers
 * are set into the text as literals, so a changed setting means a new shader.
 */
import { finiteOr } from '../../base/json';

interface BackdropLook {
  readonly blurStrength?: number;
  readonly edgeSoftness?: number;
}

/** The camera picture itself, blurred by averaging every second pixel around. */
export function backdropBlurShader(look: BackdropLook): string {
  // A strength of 0 or none means 15, and anything under 2 becomes 2. At 15 the loops step from
  // -15 to 15 by 2, which is 16 by 16 samples per pixel; the cost grows with the square of the
  // radius.
  const radius = Math.max(2, Math.round(finiteOr(look.blurStrength, 0) || 15));
  return backdropShaderText(maskEdges(look), 'uniform vec2 iResolution;', [
    'vec3 sum = vec3(0.0);',
    'float count = 0.0;',
    'float pixel = 1.0 / iResolution.x;',
    `for (float x = -${glslFloat(radius)}; x <= ${glslFloat(radius)}; x += 2.0) {`,
    `  for (float y = -${glslFloat(radius)}; y <= ${glslFloat(radius)}; y += 2.0) {`,
    '    sum += texture(inputImageTexture, textureCoordinate + vec2(x, y) * pixel).rgb;',
    '    count += 1.0;',
    '  }',
    '}',
    'vec4 backdrop = vec4(sum / count, 1.0);',
  ]);
}

export function backdropImageShader(look: BackdropLook): string {
  return backdropShaderText(maskEdges(look), 'uniform sampler2D backgroundImage;', [
    'vec4 backdrop = texture(backgroundImage, textureCoordinate);',
  ]);
}

export function backdropSequenceShader(look: BackdropLook): string {
  return sequenceShaderBetween(maskEdges(look));
}

/** The same for the mask values, as GLSL, between which the backdrop gives way to the person. */
export function sequenceShaderBetween(edges: MaskEdges): string {
  // GLSL ES gives array samplers no default precision.
  const declarations = `precision highp sampler2DArray;
uniform sampler2DArray seqTexture;
uniform float u_currentFrame;`;
  // The third coordinate picks the layer of the array texture, so the clip advances as
  // `u_currentFrame` changes.
  return backdropShaderText(edges, declarations, [
    'vec4 backdrop = texture(seqTexture, vec3(textureCoordinate, u_currentFrame));',
  ]);
}

type MaskEdges = readonly [from: string, to: string];

function maskEdges({ edgeSoftness }: BackdropLook): MaskEdges {
  // Zero counts as unset. The usual 0.15 fades from 0.35 to 0.65 in the mask.
  const edge = glslFloat(finiteOr(edgeSoftness, 0) || 0.15);
  return [`0.5 - ${edge}`, `0.5 + ${edge}`];
}

/**
 * The given lines must declare a `vec4` named `backdrop`, which the closing `mix` reads.
 */
function backdropShaderText(
  [from, to]: MaskEdges,
  declarations: string,
  backdrop: readonly string[],
): string {
  // `#version` has to open the text, without even a line break before it. The shader returns the
  // camera early if there is no mask or the pixel is fully person, which also saves the backdrop's
  // texture reads.
  return `#version 300 es
precision highp float;
${declarations}

uniform sampler2D inputImageTexture;
uniform sampler2D segmentationMask;
uniform int u_hasSegmentationMask;
in vec2 textureCoordinate;
out vec4 fragColor;

void main() {
  vec4 camera = texture(inputImageTexture, textureCoordinate);
  if (u_hasSegmentationMask == 0) {
    fragColor = camera;
    return;
  }
  float person = smoothstep(${from}, ${to}, texture(segmentationMask, textureCoordinate).r);
  if (person == 1.0) {
    fragColor = camera;
    return;
  }
${backdrop.map((line) => `  ${line}`).join('\n')}
  fragColor = mix(backdrop, camera, person);
}
`;
}

/** GLSL ES takes no whole number where a float is meant. */
function glslFloat(value: number): string {
  const text = String(value);
  // 16 becomes `16.0`, while `0.15` and `1e-7` are floats already; `1e-7.0` would not compile.
  return /[.e]/.test(text) ? text : `${text}.0`;
}
