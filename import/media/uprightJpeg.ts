import { canvasOf } from './pngFrames';

const exifStart = 'Exif\0\0';
const orientationTag = 0x0112;

/**
 * Cameras store a picture as the sensor lay, with a note on how to turn it that browsers follow and
 * the engine doesn't. Gives the picture turned, or the very bytes when it stands upright.
 */
export async function uprightJpeg(bytes: Uint8Array): Promise<Uint8Array> {
  if (readOrientation(bytes) <= 1) return bytes;
  const picture = await createImageBitmap(new Blob([bytes as BlobPart]));
  const { canvas, context } = canvasOf(picture.width, picture.height);
  context.drawImage(picture, 0, 0);
  picture.close();
  const turned = await canvas.convertToBlob({ type: 'image/jpeg', quality: 0.95 });
  return new Uint8Array(await turned.arrayBuffer());
}

/** 1 is upright, as is a picture without a note. */
function readOrientation(bytes: Uint8Array): number {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  try {
    if (view.getUint16(0) !== 0xffd8) return 1;
    for (let offset = 2; view.getUint8(offset) === 0xff; offset += 2 + view.getUint16(offset + 2)) {
      const name = String.fromCharCode(...bytes.subarray(offset + 4, offset + 10));
      if (view.getUint8(offset + 1) === 0xe1 && name === exifStart) {
        return readNote(view, offset + 10);
      }
      // The picture itself begins.
      if (view.getUint8(offset + 1) === 0xda) return 1;
    }
  } catch {
    // The note is broken, or the file ends early.
  }
  return 1;
}

function readNote(view: DataView, start: number): number {
  const isLittle = view.getUint16(start) === 0x4949;
  const list = start + view.getUint32(start + 4, isLittle);
  for (let entry = 0; entry < view.getUint16(list, isLittle); entry += 1) {
    const at = list + 2 + 12 * entry;
    if (view.getUint16(at, isLittle) === orientationTag) return view.getUint16(at + 8, isLittle);
  }
  return 1;
}
