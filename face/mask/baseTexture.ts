import { stringOr } from '../../base/json';
import { findArtwork, isMaskTextureInUse } from '../../document/manifest/faceMask';
import type { ProjectAsset, ProjectRecord } from '../../document/projectRecord';
import { type FaceMaskDocument, maskBaseLayer } from './maskDocument';

export interface BaseTexture {
  readonly textureFile: string;
  /** Of a clip, the first frame. */
  readonly picture: Uint8Array;
  readonly mimeType?: string;
}

type Contents = Pick<ProjectRecord, 'manifest' | 'assets'>;

const shownFile = ({ manifest }: Contents) => stringOr(manifest.metadata?.faceMask?.textureFile);

/** The texture that the project's mask had before it was painted on. */
export function findBaseTexture(project: Contents, doc: FaceMaskDocument): BaseTexture | undefined {
  // Once a mask was built, only its document remembers what lay under it.
  const textureFile = isMaskTextureInUse(project)
    ? stringOr(maskBaseLayer(doc)?.textureFile)
    : shownFile(project);
  const asset = findArtwork(project, textureFile);
  const picture = asset?.data?.length ? asset.data : asset?.frames?.[0];
  return picture && { textureFile, picture, mimeType: asset?.metadata.mimeType };
}

/** The clip that the mask plays, and would no longer once a texture is built. */
export function findReplacedClip(project: Contents): ProjectAsset | undefined {
  const shown = isMaskTextureInUse(project) ? undefined : findArtwork(project, shownFile(project));
  return shown?.type === 'sequence' ? shown : undefined;
}
