import { refuseHugeSequence } from './clipSource';

/** Collects a sequence's frames as PNG files; raw pixels of many frames would not fit. */
export class PngFrames {
  readonly frames: Uint8Array[] = [];
  private total = 0;

  async add(canvas: OffscreenCanvas): Promise<void> {
    const png = await encodePng(canvas);
    this.total += png.byteLength;
    refuseHugeSequence(this.total);
    this.frames.push(png);
  }
}

export async function encodePng(canvas: OffscreenCanvas): Promise<Uint8Array> {
  const blob = await canvas.convertToBlob({ type: 'image/png' }).catch(() => {
    throw new Error('Failed to encode a decoded frame to PNG.');
  });
  return new Uint8Array(await blob.arrayBuffer());
}

export function canvasOf(width: number, height: number) {
  const canvas = new OffscreenCanvas(width, height);
  const context = canvas.getContext('2d');
  if (!context) throw new Error('Failed to create canvas context');
  return { canvas, context };
}
