import { asObject, type JsonObject, type Vec3, vec3Or } from '../../../base/json';
import type { FilterManifest } from '../../../document/filterManifest';
import { findEntry } from '../../../document/manifest/assetEntries';
import { isEntryShown } from '../../../document/manifest/assetVisibility';
import { type ModelTransform, readEntryScale } from '../../../document/manifest/modelEntries';
import { findAssetEntryKey, projectPath } from '../../../document/manifest/projectFiles';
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
  return (asset && findAssetEntryKey(manifest.assets, asset)) ?? null;
}

const origin: Vec3 = [0, 0, 0];

/** The models on stage, in the order of the project's files. */
export function listShownModels({
  manifest,
  assets,
}: Pick<ProjectRecord, 'assets'> & { readonly manifest: Entries }): ShownModel[] {
  const models = assets.filter(({ type }) => type === 'model');
  const isDeclared = (asset: ProjectAsset) =>
    findAssetEntryKey(manifest.assets, asset) !== undefined;
  const declared = new Set(models.filter(isDeclared).map(projectPath));
  return models.flatMap((asset) => {
    // Older projects may have a file twice, of which the filter plays one.
    if (!isDeclared(asset) && declared.has(projectPath(asset))) return [];
    const entry = asObject(findEntry(manifest, asset)?.entry);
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
