import { stringOr } from '../../base/json';
import { withoutExtension } from '../../base/paths';
import type { ProjectRecord } from '../../document/projectRecord';

/** What the mask editor itself writes; it is never its own base. */
const compositeAssetId = 'facemask-composite';

/** The picture that the face mask shows, for the mask editor to paint over. */
export function faceMaskTextureBytes({ manifest, assets }: ProjectRecord): Uint8Array | undefined {
  const path = stringOr(manifest.metadata?.faceMask?.textureFile);
  if (!path) return undefined;
  const name = path.replace(/^assets\//, '');
  return assets.find(
    (asset) =>
      asset.id !== compositeAssetId &&
      (asset.originalPath === path ||
        asset.name === name ||
        withoutExtension(asset.name) === withoutExtension(name)),
  )?.data;
}
