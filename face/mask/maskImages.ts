import type { MaskArtworkLayer } from './maskDocument';

interface CachedImage {
  readonly bytes: Uint8Array;
  readonly decoding: Promise<HTMLImageElement | null>;
  /** Until a newer picture is decoded, the one before it stays. */
  image: HTMLImageElement | null;
}

/** Decoded pictures; one decode serves all who ask for the same bytes. */
const images = new Map<string, CachedImage>();

export const baseTextureKey = 'base:texture';

export const maskImageLayerKey = ({ assetId }: Pick<MaskArtworkLayer, 'assetId'>) =>
  `asset:${assetId}`;

export const getCachedMaskImage = (key: string) => images.get(key)?.image ?? null;

export function forgetMaskImages(): void {
  images.clear();
}

/** Null for bytes that are no picture; asking again tries again. */
export function loadCachedImage(
  key: string,
  bytes: Uint8Array,
  mime = 'image/png',
): Promise<HTMLImageElement | null> {
  const present = images.get(key);
  if (present?.bytes === bytes) return present.decoding;
  const decoding = decodeImage(bytes, mime).then((image) => {
    if (images.get(key) !== entry) return image;
    if (image) entry.image = image;
    else images.delete(key);
    return image;
  });
  const entry: CachedImage = { bytes, decoding, image: present?.image ?? null };
  images.set(key, entry);
  return decoding;
}

async function decodeImage(bytes: Uint8Array, mime: string): Promise<HTMLImageElement | null> {
  const address = URL.createObjectURL(new Blob([bytes as Uint8Array<ArrayBuffer>], { type: mime }));
  const image = new Image();
  image.src = address;
  try {
    await image.decode();
    return image.naturalWidth > 0 && image.naturalHeight > 0 ? image : null;
  } catch {
    return null;
  } finally {
    URL.revokeObjectURL(address);
  }
}
