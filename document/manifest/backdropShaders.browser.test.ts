/*
 * Compiles the generated backdrop shaders with the browser's own WebGL 2, which finds GLSL errors
 * that comparing text would miss.
 */
import { expect, test } from 'vitest';
import { backdropShader } from './backdrop';
import { passthroughShaderText } from './defaultManifest';

/**
 * With `lutCombine` the generated paint replaces the custom text, so `s`, which is no GLSL, never
 * reaches the compiler.
 */
const paint = {
  mode: 'custom',
  customShader: 's',
  lutCombine: true,
  lutAsset: 'warm.cube',
  presetOptions: { target: 'both' },
  lutOptions: { lutSize: 17 },
} as const;

// The edges test number formatting: `1e-7` must pass as a float, and -0.2 gives `0.5 - -0.2`,
// where the space keeps the signs from reading as `--`.
test.each([
  ['passthrough', passthroughShaderText],
  ['blur', backdropShader({ mode: 'blur', blurStrength: 7.5, edgeSoftness: 1 })],
  ['tiny edge', backdropShader({ mode: 'blur', edgeSoftness: 1e-7 })],
  ['odd edge', backdropShader({ mode: 'blur', edgeSoftness: -0.2 })],
  ['picture', backdropShader({ mode: 'replace', backgroundImage: 'a' })],
  ['sequence', backdropShader({ mode: 'replaceSequence', backgroundSequence: 'a' })],
  ['paint under a grade', backdropShader({ ...paint, lutOrder: 'afterPaint' })],
])('the %s shader compiles', (_, source) => {
  // One pixel is enough, as nothing is drawn.
  const gl = new OffscreenCanvas(1, 1).getContext('webgl2')!;
  const shader = gl.createShader(gl.FRAGMENT_SHADER)!;
  gl.shaderSource(shader, source);
  gl.compileShader(shader);
  // Checked before the status, so that a failure shows the compiler's message.
  expect(gl.getShaderInfoLog(shader)).toBe('');
  expect(gl.getShaderParameter(shader, gl.COMPILE_STATUS)).toBe(true);
});
