import { stringOr } from '../../base/json';
import { findReferencedFile } from '../../document/manifest/projectFiles';
import type { ProjectRecord } from '../../document/projectRecord';

/** What the mask editor itself writes; it is never its own base. */
const compositeAssetId = 'facemask-composite';

/** The picture that the face mask shows, for the mask editor to paint over. */
export function faceMaskTextureBytes({ manifest, assets }: ProjectRecord): Uint8Array | undefined {
  const pictures = assets.filter(({ id }) => id !== compositeAssetId);
  const path = stringOr(manifest.metadata?.faceMask?.textureFile);
  return findReferencedFile(pictures, path, 'texture')?.data;
}
