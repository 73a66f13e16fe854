import { isSameJson, stringOr } from '../../base/json';
import { isSameBytes } from '../../base/sameBytes';
import type { FaceMaskBlock, FilterManifest } from '../../document/filterManifest';
import { addManifestAssetEntry } from '../../document/manifest/assetEntries';
import {
  findMaskTexture,
  isMaskTexture,
  listArtwork,
  maskTexture,
  patchFaceMask,
} from '../../document/manifest/faceMask';
import { setAtPointer } from '../../document/manifest/pointer';
import type { EditableContents, ProjectAsset, ProjectRecord } from '../../document/projectRecord';
import { continueUndoStep, endUndoStep, useProjectStore } from '../../document/store/projectStore';
import { bakeMaskPng } from './composite';
import {
  type FaceMaskDocument,
  type MaskArtworkLayer,
  maskArtworkLayers,
  maskHasVisibleContent,
} from './maskDocument';
import { getCachedMaskImage, loadCachedImage, maskImageLayerKey } from './maskImages';

type Contents = Pick<ProjectRecord, 'manifest' | 'assets'>;

const withoutMaskTexture = ({ assets }: Pick<ProjectRecord, 'assets'>) =>
  assets.filter((asset) => !isMaskTexture(asset));

/** The pictures that can be placed on the mask. A sequence shows its first frame. */
export const listMaskArtwork = (project: Pick<ProjectRecord, 'assets'>) =>
  listArtwork({ assets: withoutMaskTexture(project) });

/** Says which layer keeps the texture from being built. */
export class MaskRebuildError extends Error {
  override readonly name = 'MaskRebuildError';

  constructor(
    message: string,
    readonly where: string,
    readonly layer: MaskArtworkLayer | null = null,
  ) {
    super(message);
  }
}

/**
 * Decodes the artwork that isn't yet, and tells whether there was any. A layer whose picture is
 * missing or damaged is an error, once all others are there.
 */
export async function decodeArtwork(
  doc: FaceMaskDocument,
  assets: readonly ProjectAsset[],
): Promise<boolean> {
  const layers = maskArtworkLayers(doc);
  const before = layers.map((layer) => getCachedMaskImage(maskImageLayerKey(layer)));
  const images = await Promise.all(
    layers.map(async (layer, index) => {
      const asset = assets.find(({ id }) => id === layer.assetId);
      if (!asset?.data?.length) return before[index];
      return loadCachedImage(maskImageLayerKey(layer), asset.data, asset.metadata.mimeType);
    }),
  );
  const failed = layers.find((_, index) => !images[index]);
  if (!failed) return images.some((image, index) => image !== before[index]);
  const { name, assetId } = failed;
  throw assets.some(({ id, data }) => id === assetId && data?.length)
    ? new MaskRebuildError(
        `${name} could not be decoded`,
        `rebuild: ${name} is not a decodable image\nat bake/mask:88`,
        failed,
      )
    : new MaskRebuildError(
        `${name} is not on disk`,
        `rebuild: ${name} not found\nat bake/mask:88`,
        failed,
      );
}

/** The texture as the layers are at the moment of the call; their artwork must be decoded. */
export async function buildMaskTexture(doc: FaceMaskDocument): Promise<Uint8Array> {
  if (!maskHasVisibleContent(doc)) {
    throw new MaskRebuildError(
      'There is nothing visible to build',
      'rebuild: every layer is hidden or at zero opacity',
    );
  }
  return bakeMaskPng(doc);
}

/** The project's parts with this texture as its face mask. */
export function withMaskTexture<Project extends Contents>(
  project: Project,
  png: Uint8Array,
  side: number,
): Project {
  const earlier = findMaskTexture(project);
  const asset: ProjectAsset = {
    id: maskTexture.id,
    type: 'texture',
    name: `${maskTexture.key}.png`,
    originalPath: maskTexture.path,
    data: png,
    metadata: {
      ...earlier?.metadata,
      fileSize: png.byteLength,
      width: side,
      height: side,
      mimeType: 'image/png',
    },
  };
  const declared = addManifestAssetEntry(project.manifest, asset, maskTexture.key);
  return {
    ...project,
    assets: [...withoutMaskTexture(project), asset],
    manifest: patchFaceMask(declared, {
      textureFile: maskTexture.path,
      uvMode: 'canonical',
      flipUvY: false,
      surfaceOcclusion: true,
      doubleSided: false,
      shaderMode: hasOwnShader(declared.metadata?.faceMask) ? 'shader' : 'texture',
    }),
  };
}

function hasOwnShader(block: FaceMaskBlock | undefined): boolean {
  return [block?.fragmentShader, block?.fragmentShaderFile].some((text) => stringOr(text).trim());
}

/** Puts the texture into the open project, which the same one again doesn't change. */
export function writeMaskTexture(png: Uint8Array, side: number): void {
  editProject((project) => {
    const next = withMaskTexture(project, png, side);
    return hasSameTexture(project, next) ? project : next;
  });
}

function hasSameTexture(one: Contents, other: Contents): boolean {
  const [before, after] = [findMaskTexture(one)?.data, findMaskTexture(other)?.data];
  return (
    before !== undefined &&
    after !== undefined &&
    isSameBytes(before, after) &&
    isSameJson(one.manifest.metadata?.faceMask, other.manifest.metadata?.faceMask)
  );
}

/** Gives the open project the texture, its entry and the face-mask block of an earlier moment. */
export function putMaskTextureBack(earlier: ProjectRecord): void {
  const asset = findMaskTexture(earlier);
  const entry = earlier.manifest.assets?.[maskTexture.key];
  const { faceMask } = earlier.manifest.metadata ?? {};
  editProject((project) => {
    const declared = setAtPointer(project.manifest, `/assets/${maskTexture.key}`, entry);
    return {
      assets: [...withoutMaskTexture(project), ...(asset ? [asset] : [])],
      manifest: setAtPointer(declared, '/metadata/faceMask', faceMask),
    };
  });
}

/** The manifest as the sitting's last edit left it. */
let latest: FilterManifest | undefined;

/** The edits of one sitting are one undo step of the project, however many textures were built. */
export function editProject(change: (project: ProjectRecord) => EditableContents): void {
  const { project, updateContents } = useProjectStore.getState();
  const next = project && change(project);
  if (!next || next === project) return;
  if (project.manifest === latest) continueUndoStep();
  else endUndoStep();
  updateContents(next);
  endUndoStep();
  latest = useProjectStore.getState().project?.manifest;
}

/** Runs an edit that only hands over what a save, if there was one since, has stored already. */
export function keepSaved(edit: () => void): void {
  const { isDirty, setDirty } = useProjectStore.getState();
  edit();
  if (!isDirty) setDirty(false);
}

/** Ends the sitting: the editor's next edit is a new undo step of the project. */
export function endSitting(): void {
  latest = undefined;
}
