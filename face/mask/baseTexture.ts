import { stringOr } from '../../base/json';
import { findReferencedFile } from '../../document/manifest/projectFiles';
import type { ProjectAsset, ProjectRecord } from '../../document/projectRecord';
import { type FaceMaskDocument, maskBaseLayer } from './maskDocument';
import { isMaskTextureInUse, listMaskArtwork } from './maskTexture';

export interface BaseTexture {
  readonly textureFile: string;
  readonly asset: ProjectAsset;
}

/** The texture that the project's mask had before it was painted on. */
export function findBaseTexture(
  project: ProjectRecord,
  doc: FaceMaskDocument,
): BaseTexture | undefined {
  const shown = stringOr(project.manifest.metadata?.faceMask?.textureFile);
  // Once a mask was built, only its document remembers what lay under it.
  const textureFile = isMaskTextureInUse(project) ? maskBaseLayer(doc)?.textureFile : shown;
  const asset = findReferencedFile(listMaskArtwork(project), textureFile ?? '', 'texture');
  return textureFile && asset?.data?.length ? { textureFile, asset } : undefined;
}
