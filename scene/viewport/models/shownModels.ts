import {
  asObject,
  isObject,
  type JsonObject,
  ownMember,
  type Vec3,
  vec3Or,
} from '../../../base/json';
import { fileStem } from '../../../base/paths';
import type { FilterManifest } from '../../../document/filterManifest';
import { isEntryShown } from '../../../document/manifest/assetVisibility';
import { type ModelTransform, readEntryScale } from '../../../document/manifest/modelEntries';
import { findAssetEntryKey } from '../../../document/manifest/projectFiles';
import type { ProjectAsset, ProjectRecord } from '../../../document/projectRecord';

/** A model as the filter places it. */
export interface ShownModel extends ModelTransform {
  readonly asset: ProjectAsset;
  readonly faceAnchor: unknown;
  /** The entry's `blendshapes`. */
  readonly bindings: unknown;
  /** The clip that it plays, by name or index; without it the timeline's counts. */
  readonly clip: unknown;
}

type Entries = Pick<FilterManifest, 'assets'>;

export function findManifestKeyForAsset(
  manifest: Entries,
  assetId: string,
  assets: readonly ProjectAsset[],
): string | null {
  const asset = assets.find(({ id }) => id === assetId);
  return (asset && entryKeyOf(manifest, asset, assets)) ?? null;
}

function findManifestEntryForAsset(
  manifest: Entries,
  asset: ProjectAsset,
  assets?: readonly ProjectAsset[],
): JsonObject | undefined {
  const key = entryKeyOf(manifest, asset, assets);
  const entry = key === undefined ? undefined : ownMember(manifest.assets, key);
  return isObject(entry) ? entry : undefined;
}

/** An entry that names no file goes by its key. */
function entryKeyOf(
  { assets: entries }: Entries,
  asset: ProjectAsset,
  assets?: readonly ProjectAsset[],
): string | undefined {
  const found = findAssetEntryKey(entries, asset, assets);
  if (found !== undefined) return found;
  const stem = fileStem(asset.originalPath || asset.name);
  const entry = ownMember(entries, stem);
  return isObject(entry) && !entry.file ? stem : undefined;
}

const origin: Vec3 = [0, 0, 0];

/** The models on stage, in the order of the project's files. */
export function listShownModels({
  manifest,
  assets,
}: Pick<ProjectRecord, 'assets'> & { readonly manifest: Entries }): ShownModel[] {
  return assets.flatMap((asset) => {
    if (asset.type !== 'model') return [];
    const entry = asObject(findManifestEntryForAsset(manifest, asset, assets));
    if (!isEntryShown(entry, asset)) return [];
    const { faceAnchor, blendshapes: bindings } = entry;
    const { clip } = asObject(entry.animation ?? asset.animationConfig);
    return [{ asset, ...placementOf(entry, asset), faceAnchor, bindings, clip }];
  });
}

/** What the filter doesn't say is taken from the editor's own record of the model. */
function placementOf(entry: JsonObject, { transform }: ProjectAsset): ModelTransform {
  return {
    position: vec3Or(entry.position, transform?.position ?? origin),
    rotation: vec3Or(entry.rotation, transform?.rotation ?? origin),
    scale: entry.scale === undefined && transform ? transform.scale : readEntryScale(entry),
  };
}
