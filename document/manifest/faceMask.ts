import { asList, asObject, isObject, type JsonObject, stringOr } from '../../base/json';
import type { FaceMaskBlock, FilterManifest } from '../filterManifest';
import type { EditableContents, ProjectAsset } from '../projectRecord';
import { listAssetEntries } from './assetKeys';
import { mergeAtPointer } from './pointer';
import { findProjectFile, findReferencedFile, isSamePath } from './projectFiles';

/** A new block starts switched off. */
export function patchFaceMask(
  manifest: FilterManifest,
  patch: Partial<FaceMaskBlock>,
): FilterManifest {
  const isNew = !isObject(manifest.metadata?.faceMask);
  const started = isNew ? { enabled: false, ...patch } : patch;
  return mergeAtPointer(manifest, '/metadata/faceMask', started);
}

/** Changes the list of values that the mask's shader declares, which need a contract of their own. */
export function changeMaskValues(
  manifest: FilterManifest,
  change: (values: readonly JsonObject[]) => readonly JsonObject[],
): FilterManifest {
  const { values, inputs } = asObject(manifest.metadata?.faceMask);
  return patchFaceMask(manifest, {
    values: change(asList(values) as readonly JsonObject[]),
    contractVersion: asList(inputs).length > 0 ? 3 : 2,
  });
}

/** The one picture that the mask editor builds from its layers. */
export const maskTexture = {
  id: 'facemask-composite',
  key: 'facemask_composite',
  path: 'assets/facemask_composite.png',
} as const;

/** One that came with a template has another id. */
export const isMaskTexture = ({ id, originalPath }: ProjectAsset) =>
  id === maskTexture.id || isSamePath(originalPath ?? '', maskTexture.path);

export const findMaskTexture = ({ assets }: Pick<ArtworkFiles, 'assets'>) =>
  assets.findLast(isMaskTexture);

/** The face-mask block may name another texture, or none. */
export const isMaskTextureInUse = ({ manifest }: Pick<EditableContents, 'manifest'>) =>
  isSamePath(stringOr(manifest.metadata?.faceMask?.textureFile), maskTexture.path);

interface ArtworkFiles {
  readonly manifest: Pick<FilterManifest, 'assets'>;
  readonly assets: readonly ProjectAsset[];
}

const artworkTypes: ReadonlySet<string> = new Set(['texture', 'image', 'sequence']);

/** The project's pictures and clips. */
export const listArtwork = ({ assets }: Pick<ArtworkFiles, 'assets'>) =>
  assets.filter(({ type }) => artworkTypes.has(type));

/** The picture or clip that a face mask means by this path. */
export function findArtwork(
  { manifest, assets }: ArtworkFiles,
  path: string,
): ProjectAsset | undefined {
  if (path === '') return undefined;
  // A clip goes by its folder, of which an opened package holds only the pictures.
  const clip = listAssetEntries(manifest).find(([, { folder }]) =>
    isSamePath(stringOr(folder), path),
  );
  return (
    (clip && findProjectFile(manifest, assets, clip[0])) ??
    findReferencedFile(listArtwork({ assets }), path, 'texture')
  );
}

/** Whether the mask's texture was built from this file, and won't follow a new version by itself. */
export function isBuiltIntoMask(contents: EditableContents, file: ProjectAsset): boolean {
  if (!isMaskTextureInUse(contents)) return false;
  return asList(asObject(contents.faceMaskDoc).layers)
    .map(asObject)
    .some(
      ({ assetId, textureFile }) =>
        assetId === file.id || findArtwork(contents, stringOr(textureFile)) === file,
    );
}
