import type { FrameSize } from './engineLibrary';
import {
  contextAttributes,
  createLinearTexture,
  createQuadProgram,
  failIfLost,
  loseContext,
  type QuadProgram,
} from './quadProgram';

const vertexShader = `#version 300 es
in vec2 aPos;
out vec2 vUV;

void main() {
  vec2 unit = aPos * 0.5 + 0.5;
  vUV = vec2(unit.x, 1.0 - unit.y);
  gl_Position = vec4(aPos, 0.0, 1.0);
}
`;

/** Paints the engine's frames on the preview canvas, stretched to fill it. */
export interface CanvasPresenter {
  /** Takes RGBA bytes, top row first; there may be more than the frame needs. */
  paint(rgba: Uint8Array, width: number, height: number): void;
  clear(): void;
  /** Leaves the canvas its context: the next loop needs it. */
  dispose(): void;
}

export function createPresenter(
  canvas: HTMLCanvasElement,
  { width, height }: FrameSize,
): CanvasPresenter | null {
  if (!canPresent()) return null;
  // Recordings and posters read the canvas between two frames.
  const gl = canvas.getContext('webgl2', { ...contextAttributes, preserveDrawingBuffer: true });
  if (!gl) return null;
  try {
    const quad = createQuadProgram(gl, vertexShader);
    return present(gl, quad, createLinearTexture(gl), width, height);
  } catch (error) {
    console.warn('[native-engine] presenter setup failed:', error);
    return null;
  }
}

/** Tries it elsewhere first: a canvas that once gave a WebGL2 context can't fall back to 2D. */
function canPresent(): boolean {
  const canvas = document.createElement('canvas');
  canvas.width = 1;
  canvas.height = 1;
  const gl = canvas.getContext('webgl2', contextAttributes);
  if (!gl) return false;
  try {
    createQuadProgram(gl, vertexShader).dispose();
    createLinearTexture(gl);
    return true;
  } catch (error) {
    console.warn('[native-engine] presenter setup failed (probe):', error);
    return false;
  } finally {
    loseContext(gl);
  }
}

function present(
  gl: WebGL2RenderingContext,
  quad: QuadProgram,
  texture: WebGLTexture,
  width: number,
  height: number,
): CanvasPresenter {
  let uploaded: FrameSize = { width: 0, height: 0 };

  function upload(rgba: Uint8Array, size: FrameSize): void {
    gl.activeTexture(gl.TEXTURE0);
    gl.bindTexture(gl.TEXTURE_2D, texture);
    gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, false);
    gl.pixelStorei(gl.UNPACK_ALIGNMENT, 1);
    const format = [size.width, size.height, gl.RGBA, gl.UNSIGNED_BYTE] as const;
    if (size.width === uploaded.width && size.height === uploaded.height) {
      gl.texSubImage2D(gl.TEXTURE_2D, 0, 0, 0, ...format, rgba);
      return;
    }
    const [w, h, layout, type] = format;
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, w, h, 0, layout, type, rgba);
    uploaded = size;
  }

  function prepare(): void {
    gl.bindFramebuffer(gl.FRAMEBUFFER, null);
    gl.viewport(0, 0, width, height);
  }

  return {
    paint(rgba, frameWidth, frameHeight) {
      failIfLost(gl);
      upload(rgba, { width: frameWidth, height: frameHeight });
      prepare();
      quad.draw();
    },
    clear() {
      prepare();
      gl.clearColor(0, 0, 0, 1);
      gl.clear(gl.COLOR_BUFFER_BIT);
    },
    dispose() {
      gl.deleteTexture(texture);
      quad.dispose();
    },
  };
}
