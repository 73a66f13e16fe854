/*
 * Looks up an artwork layer's natural pixel size in the image cache, passing on null while no
 * picture is cached.
 */
import type { MaskArtworkLayer } from '../mask/maskDocument';
import { getCachedMaskImage, maskImageLayerKey } from '../mask/maskImages';
import type { PictureSize } from './uvFrame';

export function pictureSize(layer: MaskArtworkLayer): PictureSize {
  const image = getCachedMaskImage(maskImageLayerKey(layer));
  return image && { width: image.naturalWidth, height: image.naturalHeight };
}
