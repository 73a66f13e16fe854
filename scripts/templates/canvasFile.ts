/** The canvas as the bytes of a picture file. */
export async function canvasFile(
  canvas: OffscreenCanvas,
  type = 'image/png',
  quality = 0.9,
): Promise<Uint8Array> {
  const blob = await canvas.convertToBlob({ type, quality });
  return new Uint8Array(await blob.arrayBuffer());
}

/** A smaller copy, which is how the drawings get their smooth edges. */
export function scaled(picture: CanvasImageSource, width: number, height: number): OffscreenCanvas {
  const canvas = new OffscreenCanvas(width, height);
  const paint = canvas.getContext('2d')!;
  paint.imageSmoothingQuality = 'high';
  paint.drawImage(picture, 0, 0, width, height);
  return canvas;
}
