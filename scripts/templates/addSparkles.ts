/*
 * Runs the template's fragment shader once over a whole portrait, outside the engine. The
 * portrait's picture becomes the texture, and the uniforms for the face are worked out from its
 * landmarks. The result is a new canvas of the same size; the picture itself is only read.
 */
import sparkles from '../../templates/cat_ears/shaders/face_sparkles.frag';
import type { Portrait } from './portrait';

/**
 * Turns y over, because the picture's top row is uploaded first: the corner (-1, 1), top left,
 * reads the texture at (0, 0).
 */
const vertexShader = `#version 300 es
in vec2 corner;
out vec2 textureCoordinate;
void main() {
  textureCoordinate = vec2(corner.x, -corner.y) * 0.5 + 0.5;
  gl_Position = vec4(corner, 0.0, 1.0);
}`;

/** Draws the template's sparkles over a portrait, with the values that the runtime would bind. */
export function addSparkles({ picture, landmarks }: Portrait, time: number): OffscreenCanvas {
  const { width, height } = picture;
  const canvas = new OffscreenCanvas(width, height);
  // Keeps the drawing readable after this call, since the caller copies the canvas later.
  const gl = canvas.getContext('webgl2', { preserveDrawingBuffer: true })!;
  const program = gl.createProgram();
  for (const [type, source] of [
    [gl.VERTEX_SHADER, vertexShader],
    [gl.FRAGMENT_SHADER, sparkles],
  ] as const) {
    const shader = gl.createShader(type)!;
    gl.shaderSource(shader, source);
    gl.compileShader(shader);
    gl.attachShader(program, shader);
  }
  gl.linkProgram(program);
  // Also catches a shader that didn't compile, as the program can't link with it.
  if (!gl.getProgramParameter(program, gl.LINK_STATUS)) {
    throw new Error(gl.getProgramInfoLog(program) ?? 'no log');
  }
  // biome-ignore lint/correctness/useHookAtTopLevel: a WebGL call, not a React hook
  gl.useProgram(program);

  // The face's box in the landmarks' own units: with x from 0.3 to 0.7, the centre is 0.5 and the
  // width 0.4.
  const xs = landmarks.map(([x]) => x);
  const ys = landmarks.map(([, y]) => y);
  const [left, right] = [Math.min(...xs), Math.max(...xs)];
  const [top, bottom] = [Math.min(...ys), Math.max(...ys)];
  const place = (name: string) => gl.getUniformLocation(program, name);
  gl.uniform1f(place('iTime'), time);
  gl.uniform2f(place('iResolution'), width, height);
  gl.uniform1i(place('u_hasFace'), 1);
  gl.uniform1i(place('u_landmarkCount'), landmarks.length);
  gl.uniform2fv(place('u_landmarks2D'), landmarks.flat());
  gl.uniform2f(place('u_faceCenter'), (left + right) / 2, (top + bottom) / 2);
  gl.uniform2f(place('u_faceSize'), right - left, bottom - top);

  gl.bindTexture(gl.TEXTURE_2D, gl.createTexture());
  gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, picture);
  // The default filter expects mipmaps, and without them the texture would read as black. No
  // sampler is set, so the shader reads unit 0, where this texture is bound.
  gl.texParameteri(gl.TEXTURE_2D, gl.TEXTURE_MIN_FILTER, gl.LINEAR);
  gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
  // One triangle reaching to 3 covers the whole square from -1 to 1; what sticks out is clipped.
  gl.bufferData(gl.ARRAY_BUFFER, new Float32Array([-1, -1, 3, -1, -1, 3]), gl.STATIC_DRAW);
  gl.enableVertexAttribArray(0);
  gl.vertexAttribPointer(0, 2, gl.FLOAT, false, 0, 0);
  gl.viewport(0, 0, width, height);
  gl.drawArrays(gl.TRIANGLES, 0, 3);
  return canvas;
}
