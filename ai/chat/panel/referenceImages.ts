/*
 * Turns picked files into JPEG pictures small enough to send, held as bare base64, and builds the
 * data URL that shows them again.
 */
import type { AiImage } from '../../../bridge/aiRecords';

const maxReferenceImageEdge = 1536;
const mimeType = 'image/jpeg';

/** Small JPEG copies of the pictures among the files; what can't be decoded is left out. */
export async function downscaleReferenceImages(files: readonly File[]): Promise<AiImage[]> {
  const images: AiImage[] = [];
  // One file after the other, so the results keep the order of the files.
  for (const file of files.filter(isImageFile)) {
    try {
      images.push(await downscale(file));
    } catch {}
  }
  return images;
}

export const isImageFile = ({ type }: File) => type.startsWith('image/');

export const imageDataUrl = ({ mimeType, dataBase64 }: AiImage) =>
  `data:${mimeType};base64,${dataBase64}`;

async function downscale(file: File): Promise<AiImage> {
  const picture = await createImageBitmap(file);
  try {
    // The longer edge decides: 3072×2048 gets 0.5 and becomes 1536×1024, while 800×600 stays as it
    // is, since the scale never exceeds 1.
    const scale = Math.min(1, maxReferenceImageEdge / Math.max(picture.width, picture.height));
    const canvas = document.createElement('canvas');
    // A very thin picture would round to 0: 4000×1 gives 1536×0.384, which is kept at one pixel.
    canvas.width = Math.max(1, Math.round(picture.width * scale));
    canvas.height = Math.max(1, Math.round(picture.height * scale));
    const context = canvas.getContext('2d');
    if (!context) throw new Error('The page can draw no more pictures.');
    // JPEG has no transparency and would make it black.
    context.fillStyle = '#ffffff';
    context.fillRect(0, 0, canvas.width, canvas.height);
    context.imageSmoothingQuality = 'high';
    context.drawImage(picture, 0, 0, canvas.width, canvas.height);
    const [, dataBase64 = ''] = canvas.toDataURL(mimeType, 0.85).split(',');
    return { mimeType, dataBase64 };
  } finally {
    // Frees the decoded pixels even when drawing fails.
    picture.close();
  }
}
