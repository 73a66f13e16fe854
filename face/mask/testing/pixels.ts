/*
 * Makes small pictures and reads canvases back, so that drawing results can be compared as plain
 * values.
 */
import { context2d, createSquareCanvas, encodePng } from '../canvas';

export type Rgba = readonly [red: number, green: number, blue: number, alpha: number];

/** One pixel of a canvas, by its place in 0 to 1. */
export function pixelAt(canvas: HTMLCanvasElement, u: number, v: number): Rgba {
  // On a canvas 8 pixels wide, 0.5 reads column 4. A place of exactly 1 lies just outside and
  // reads as transparent black.
  const [x, y] = [Math.floor(u * canvas.width), Math.floor(v * canvas.height)];
  return [...context2d(canvas).getImageData(x, y, 1, 1).data] as unknown as Rgba;
}

export function allPixels(canvas: HTMLCanvasElement): string {
  const { data } = context2d(canvas).getImageData(0, 0, canvas.width, canvas.height);
  // One number per pixel, all four channels together, so that two canvases of equal size can be
  // compared as strings.
  return Array.from(new Uint32Array(data.buffer), (pixel) => pixel.toString(36)).join();
}

/** A square picture in one colour. */
export async function pngOf(color: string, side = 8): Promise<Uint8Array> {
  const canvas = createSquareCanvas(side);
  const context = context2d(canvas);
  context.fillStyle = color;
  context.fillRect(0, 0, side, side);
  const png = await encodePng(canvas);
  return new Uint8Array(await png!.arrayBuffer());
}

export async function decodePng(png: Uint8Array): Promise<HTMLCanvasElement> {
  const picture = await createImageBitmap(new Blob([png as Uint8Array<ArrayBuffer>]));
  // The width serves for both sides, so the picture has to be square to come back whole.
  const canvas = createSquareCanvas(picture.width);
  context2d(canvas).drawImage(picture, 0, 0);
  return canvas;
}
