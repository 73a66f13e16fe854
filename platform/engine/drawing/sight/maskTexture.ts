import type { PersonMask } from '../../tracking/trackingMessages';
import { createTexture } from '../gl/surface';

/** How much of the new mask shows at once; the rest follows, so that edges don't flicker. */
const freshness = 0.6;
/** Of all its pixels' levels. A mask that changes more belongs to another moment of the clip. */
const mostChange = 0.06;

/** A mask in the graphics memory; its red is 1 on what it cuts out. */
export class MaskTexture {
  private readonly texture: WebGLTexture;
  private size = 0;
  /** The mask as it was uploaded last; null until there is one. */
  pixels: Uint8Array | null = null;

  constructor(private readonly gl: WebGL2RenderingContext) {
    this.texture = createTexture(gl, gl.TEXTURE_2D);
  }

  /** Null until there is a mask. */
  get current(): WebGLTexture | null {
    return this.pixels && this.texture;
  }

  /** Blends the mask with the one before. */
  follow(mask: PersonMask): void {
    const before = this.pixels;
    const { pixels } = mask;
    const smooth =
      before?.length === pixels.length && changeBetween(before, pixels) < mostChange
        ? pixels.map((level, at) => before[at]! + (level - before[at]!) * freshness)
        : pixels;
    this.show({ ...mask, pixels: smooth });
  }

  show({ pixels, width, height }: Omit<PersonMask, 'pixels'> & { pixels: Uint8Array }): void {
    const { gl } = this;
    gl.activeTexture(gl.TEXTURE0);
    gl.bindTexture(gl.TEXTURE_2D, this.texture);
    gl.pixelStorei(gl.UNPACK_ALIGNMENT, 1);
    const format = [gl.RED, gl.UNSIGNED_BYTE, pixels] as const;
    if (this.size === pixels.length) {
      gl.texSubImage2D(gl.TEXTURE_2D, 0, 0, 0, width, height, ...format);
    } else {
      gl.texImage2D(gl.TEXTURE_2D, 0, gl.R8, width, height, 0, ...format);
      this.size = pixels.length;
    }
    gl.pixelStorei(gl.UNPACK_ALIGNMENT, 4);
    this.pixels = pixels;
  }

  forget(): void {
    this.pixels = null;
  }
}

function changeBetween(before: Uint8Array, after: Uint8Array): number {
  const sum = after.reduce((total, level, at) => total + Math.abs(level - before[at]!), 0);
  return sum / (255 * after.length);
}
