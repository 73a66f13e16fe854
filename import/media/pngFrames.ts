import { refuseHugeSequence } from './clipSource';

/** Collects a sequence's frames as PNG files; raw pixels of many frames would not fit. */
export class PngFrames {
  readonly frames: Uint8Array<ArrayBuffer>[] = [];
  private total = 0;

  async add(canvas: OffscreenCanvas): Promise<void> {
    const png = await encodePng(canvas);
    this.total += png.byteLength;
    refuseHugeSequence(this.total);
    this.frames.push(png);
  }
}

export async function encodePng(canvas: OffscreenCanvas): Promise<Uint8Array<ArrayBuffer>> {
  const blob = await canvas.convertToBlob({ type: 'image/png' }).catch(() => {
    throw new Error('Failed to encode a decoded frame to PNG.');
  });
  return new Uint8Array(await blob.arrayBuffer());
}

/** Kept out of the graphics card, which would give each picture back only between two frames of 3D. */
export function canvasOf(width: number, height: number) {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d', { willReadFrequently: true });
  if (!context) throw new Error('Failed to create canvas context');
  return { canvas, context };
}
