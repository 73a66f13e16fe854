import type { FrameSize } from './engineLibrary';
import {
  contextAttributes,
  createLinearTexture,
  createQuadProgram,
  failIfLost,
  loseContext,
} from './quadProgram';
import type { Rect, SourceElement } from './sourceGeometry';

const vertexShader = `#version 300 es
in vec2 aPos;
uniform vec4 uCrop;
out vec2 vUV;

void main() {
  vUV = uCrop.xy + uCrop.zw * (aPos * 0.5 + 0.5);
  gl_Position = vec4(aPos, 0.0, 1.0);
}
`;

/** Brings source pictures to the loop's size and reads them back without waiting for the GPU. */
export interface FrameCapture {
  /**
   * Queues the current picture and gives the one queued before, as RGBA bytes with the top row first;
   * null on the first call. The next call overwrites the bytes. The crop is in fractions of the
   * source, the target in pixels of the frame.
   */
  read(source: SourceElement, crop: Rect, target?: Rect): Uint8Array | null;
  dispose(): void;
}

interface Slot {
  readonly pixels: WebGLBuffer;
  fence: WebGLSync | null;
}

export function createCapture({ width, height }: FrameSize): FrameCapture | null {
  const gl = document.createElement('canvas').getContext('webgl2', contextAttributes);
  if (!gl) return null;
  try {
    return new WebGlCapture(gl, width, height);
  } catch (error) {
    console.warn('[native-engine] capture setup failed:', error);
    loseContext(gl);
    return null;
  }
}

class WebGlCapture implements FrameCapture {
  private readonly quad;
  private readonly crop;
  private readonly texture;
  private readonly target;
  private readonly frame: Uint8Array;
  private filling: Slot;
  private queued: Slot;
  /** Set once the frame holds a source that never changes. */
  private isSettled = false;

  constructor(
    private readonly gl: WebGL2RenderingContext,
    private readonly width: number,
    private readonly height: number,
  ) {
    this.quad = createQuadProgram(gl, vertexShader);
    this.crop = gl.getUniformLocation(this.quad.program, 'uCrop');
    this.texture = createLinearTexture(gl);
    this.frame = new Uint8Array(width * height * 4);
    this.target = createTarget(gl, width, height);
    this.filling = this.createSlot();
    this.queued = this.createSlot();
  }

  read(source: SourceElement, crop: Rect, target?: Rect): Uint8Array | null {
    failIfLost(this.gl);
    if (this.isSettled) return this.frame;
    const previous = this.takeQueued();
    // A picture is decoded anew at every upload.
    this.isSettled = previous !== null && 'naturalWidth' in source;
    if (this.isSettled) return previous;
    this.draw(source, crop, target);
    this.queueRead();
    [this.filling, this.queued] = [this.queued, this.filling];
    return previous;
  }

  dispose(): void {
    const { gl } = this;
    for (const { fence, pixels } of [this.filling, this.queued]) {
      gl.deleteSync(fence);
      gl.deleteBuffer(pixels);
    }
    gl.deleteTexture(this.texture);
    gl.deleteRenderbuffer(this.target);
    this.quad.dispose();
    loseContext(gl);
  }

  private createSlot(): Slot {
    const { gl } = this;
    const pixels = gl.createBuffer();
    gl.bindBuffer(gl.PIXEL_PACK_BUFFER, pixels);
    gl.bufferData(gl.PIXEL_PACK_BUFFER, this.frame.length, gl.STREAM_READ);
    gl.bindBuffer(gl.PIXEL_PACK_BUFFER, null);
    return { pixels, fence: null };
  }

  private takeQueued(): Uint8Array | null {
    const { gl, queued } = this;
    if (!queued.fence) return null;
    gl.clientWaitSync(queued.fence, gl.SYNC_FLUSH_COMMANDS_BIT, 0);
    gl.bindBuffer(gl.PIXEL_PACK_BUFFER, queued.pixels);
    gl.getBufferSubData(gl.PIXEL_PACK_BUFFER, 0, this.frame);
    gl.bindBuffer(gl.PIXEL_PACK_BUFFER, null);
    gl.deleteSync(queued.fence);
    queued.fence = null;
    return this.frame;
  }

  private draw(source: SourceElement, crop: Rect, target: Rect | undefined): void {
    const { gl, width, height } = this;
    gl.activeTexture(gl.TEXTURE0);
    gl.bindTexture(gl.TEXTURE_2D, this.texture);
    gl.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, false);
    gl.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false);
    gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, gl.RGBA, gl.UNSIGNED_BYTE, source);
    gl.viewport(0, 0, width, height);
    gl.clear(gl.COLOR_BUFFER_BIT);
    if (target) gl.viewport(target.x, height - target.y - target.h, target.w, target.h);
    gl.uniform4f(this.crop, crop.x, crop.y, crop.w, crop.h);
    this.quad.draw();
  }

  private queueRead(): void {
    const { gl, filling } = this;
    gl.bindBuffer(gl.PIXEL_PACK_BUFFER, filling.pixels);
    gl.readPixels(0, 0, this.width, this.height, gl.RGBA, gl.UNSIGNED_BYTE, 0);
    filling.fence = gl.fenceSync(gl.SYNC_GPU_COMMANDS_COMPLETE, 0);
    gl.bindBuffer(gl.PIXEL_PACK_BUFFER, null);
    gl.flush();
  }
}

/**
 * Reading back from the canvas itself converts every pixel, which takes many times as long. Alpha is
 * opaque from the start and never written.
 */
function createTarget(gl: WebGL2RenderingContext, width: number, height: number) {
  const target = gl.createRenderbuffer();
  gl.bindRenderbuffer(gl.RENDERBUFFER, target);
  gl.renderbufferStorage(gl.RENDERBUFFER, gl.RGBA8, width, height);
  gl.bindFramebuffer(gl.FRAMEBUFFER, gl.createFramebuffer());
  gl.framebufferRenderbuffer(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.RENDERBUFFER, target);
  gl.clearColor(0, 0, 0, 1);
  gl.clear(gl.COLOR_BUFFER_BIT);
  gl.colorMask(true, true, true, false);
  return target;
}
