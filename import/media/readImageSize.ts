import type { ImageSize } from '../../base/imageSize';

/** Decodes the whole picture, so that a damaged one is found out. */
export async function readImageSize(picture: Blob): Promise<ImageSize> {
  const bitmap = await createImageBitmap(picture).catch(() => {
    throw new Error('Failed to load image');
  });
  const { width, height } = bitmap;
  bitmap.close();
  return { width, height };
}
