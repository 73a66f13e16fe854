/*
 * Lets the author pick a file and connects it to one media layer, working on the manifest that the
 * import returns. The layer is looked up after the import, because it may have gone in the
 * meantime. Source, fit, name and size then change in one merge, which continueEdit stores.
 */
import { asList, asObject, stringOr } from '../../base/json';
import { withoutExtension } from '../../base/paths';
import type { MediaLayer } from '../../document/filterManifest';
import { withRepeatingClip } from '../../document/manifest/assetEntries';
import { mergeAtPointer } from '../../document/manifest/pointer';
import type { ProjectAsset } from '../../document/projectRecord';
import { continueEdit } from '../../document/store/editManifest';
import { toast } from '../../ui/notices/toast';
import { imageFileFilters, mediaFileFilters } from '../assets/fileFilters';
import { pickAndImportAsset } from '../assets/pickAndImportAsset';
import { faceAttachedMediaSize, mediaFrameSize, newMediaLayerName } from './mediaLayer';

/** Has the author choose what a media layer shows; true once it does. */
export async function setMediaLayerSource(layerId: string, allowsClips = true): Promise<boolean> {
  const imported = allowsClips
    ? await pickAndImportAsset(mediaFileFilters, undefined, true)
    : await pickAndImportAsset(imageFileFilters);
  if (!imported) return false;
  const { asset, key, manifest } = imported;
  // Without a match the index is -1, which reads as undefined below and leads to the error.
  const index = asList(manifest.layers).findIndex((layer) => {
    const { id, type } = asObject(layer);
    return id === layerId && type === 'media';
  });
  const layer = manifest.layers?.[index] as MediaLayer | undefined;
  if (!layer) {
    // It was removed while the author chose.
    toast.error('The media was imported but could not be connected', asset.name);
    return false;
  }
  // A blank name or that of a new layer gives way to the file's; any other stays, even one taken
  // from an earlier picture.
  const name = stringOr(layer.name).trim();
  const size = layer.attachment === 'face' ? faceAttachedMediaSize(asset) : mediaFrameSize(asset);
  const connected = mergeAtPointer(manifest, `/layers/${index}`, {
    source: key,
    fit: layer.fit ?? 'contain',
    name: name === '' || name === newMediaLayerName ? mediaName(asset) : layer.name,
    transform: { ...layer.transform, size },
  });
  const isClip = asset.type === 'sequence';
  continueEdit(() => (isClip ? withRepeatingClip(connected, key) : connected));
  toast.success('Media set', asset.name);
  return true;
}

function mediaName({ name, type }: ProjectAsset): string {
  // “run (2 frames)” gives “run”.
  return type === 'sequence' ? name.replace(/ \(\d+ frames\)$/, '') : withoutExtension(name);
}
