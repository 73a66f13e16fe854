import { context2d, createSquareCanvas } from './canvas';
import { loadCachedImage } from './maskImages';

/** White squares whose alpha is the tip's shape; the stroke colours them. */
const brushTips = new Map<string, HTMLCanvasElement>();
const brushStamps = new Map<string, HTMLImageElement>();

const largestTip = 512;
/** A picture without a pixel below this alpha has no shape in its alpha. */
const opaqueAlpha = 250;

export const getBrushTip = (id: string | null) => (id && brushTips.get(id)) || null;
export const getBrushStamp = (id: string | null) => (id && brushStamps.get(id)) || null;

/** True when the picture was taken, in place of an earlier tip of that id. */
export async function loadBrushTip(id: string, bytes: Uint8Array, mime?: string): Promise<boolean> {
  const image = await loadCachedImage(`tip:${id}`, bytes, mime);
  if (!image) return false;
  const side = Math.min(largestTip, Math.max(image.naturalWidth, image.naturalHeight));
  const tip = createSquareCanvas(side);
  const context = context2d(tip);
  context.drawImage(image, 0, 0, side, side);
  const pixels = context.getImageData(0, 0, side, side);
  keepOnlyShape(pixels.data);
  context.putImageData(pixels, 0, 0);
  brushTips.set(id, tip);
  return true;
}

export async function loadBrushStamp(
  id: string,
  bytes: Uint8Array,
  mime?: string,
): Promise<boolean> {
  const image = await loadCachedImage(`stamp:${id}`, bytes, mime);
  if (image) brushStamps.set(id, image);
  return image !== null;
}

/** Turns pixels white; on an opaque picture black paints fully and white not at all. */
function keepOnlyShape(rgba: Uint8ClampedArray): void {
  let isOpaque = true;
  for (let at = 3; at < rgba.length && isOpaque; at += 4) isOpaque = rgba[at]! >= opaqueAlpha;
  for (let at = 0; at < rgba.length; at += 4) {
    if (isOpaque) {
      const light = (0.299 * rgba[at]! + 0.587 * rgba[at + 1]! + 0.114 * rgba[at + 2]!) / 255;
      rgba[at + 3] = Math.round((1 - light) * 255);
    }
    rgba.fill(255, at, at + 3);
  }
}
