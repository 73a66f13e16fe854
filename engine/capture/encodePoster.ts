/** The canvas as it is at the call, as PNG. */
export async function encodePoster(canvas: HTMLCanvasElement): Promise<Uint8Array> {
  const blob = await new Promise<Blob | null>((resolve) => canvas.toBlob(resolve, 'image/png'));
  if (!blob) throw new Error('Preview poster could not be encoded.');
  return new Uint8Array(await blob.arrayBuffer());
}
