import { nonEmptyStringOr, ownMember, stringOr } from '../../base/json';
import { fileStem, withoutAssetsFolder } from '../../base/paths';
import type { FilterManifest, ManifestAssetEntry } from '../../document/filterManifest';
import type { ProjectAsset } from '../../document/projectRecord';

type AssetsByName = ReadonlyMap<string, ProjectAsset>;

interface AssetIndex {
  readonly byKey: AssetsByName;
  /** Only assets without a manifest key can be meant by their file's name. */
  readonly byStem: AssetsByName;
  /** As above, with sequences under the name of the clip they were made from. */
  readonly byMediaStem: AssetsByName;
  /** The bytes of the pictures in each folder, in the order of their names. */
  readonly picturesByFolder: ReadonlyMap<string, readonly Uint8Array[]>;
}

/** Assets lists are replaced, never changed, so an index holds for as long as its list. */
const indexes = new WeakMap<readonly ProjectAsset[], AssetIndex>();

/** The project's file behind a key of the manifest's assets, such as a text layer's font. */
export function findProjectAssetForKey(
  key: string,
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): ProjectAsset | undefined {
  const { byKey, byStem } = indexOf(assets);
  const keyed = byKey.get(key);
  if (keyed) return keyed;
  const file = ownMember(ownMember(manifest.assets, key), 'file');
  return byStem.get(fileStem(nonEmptyStringOr(file, key)));
}

/** The project's picture, clip or sequence that a media layer names as its source. */
export function findMediaSourceAsset(
  key: string | undefined,
  entry: ManifestAssetEntry | undefined,
  assets: readonly ProjectAsset[],
): ProjectAsset | undefined {
  if (!key) return undefined;
  const { byKey, byMediaStem } = indexOf(assets);
  const keyed = byKey.get(key);
  if (keyed) return keyed;
  const path = nonEmptyStringOr(entry?.file, nonEmptyStringOr(entry?.folder, key));
  return byMediaStem.get(fileStem(path));
}

/** Packages hold a sequence as a picture for each frame, in the folder that its entry names. */
export function findPackagedSequence(
  entry: ManifestAssetEntry | undefined,
  assets: readonly ProjectAsset[],
): ProjectAsset | undefined {
  const folder = withoutAssetsFolder(stringOr(entry?.folder)).replace(/\/*$/, '/');
  const frames = indexOf(assets).picturesByFolder.get(folder);
  if (!frames || folder === '/') return undefined;
  const { fps, loop } = entry ?? {};
  return { id: folder, type: 'sequence', name: folder, frames, fps, loop, metadata: {} };
}

function indexOf(assets: readonly ProjectAsset[]): AssetIndex {
  const known = indexes.get(assets);
  if (known) return known;
  const unkeyed = assets.filter(({ manifestKey }) => !manifestKey);
  const index = {
    byKey: firstByName(assets, ({ manifestKey }) => manifestKey),
    byStem: firstByName(unkeyed, ({ name }) => fileStem(name)),
    byMediaStem: firstByName(unkeyed, ({ name }) => fileStem(name.replace(/ \(\d+ frames\)$/, ''))),
    picturesByFolder: groupPictures(assets),
  };
  indexes.set(assets, index);
  return index;
}

function groupPictures(assets: readonly ProjectAsset[]): AssetIndex['picturesByFolder'] {
  const pictures = assets
    .flatMap((asset) => {
      const path = withoutAssetsFolder(asset.originalPath || asset.name);
      return asset.data && path.endsWith('.png') ? { path, data: asset.data } : [];
    })
    .sort((one, other) => (one.path < other.path ? -1 : 1));
  const folders = new Map<string, Uint8Array[]>();
  for (const { path, data } of pictures) {
    const folder = path.slice(0, path.lastIndexOf('/') + 1);
    const others = folders.get(folder);
    if (others) others.push(data);
    else folders.set(folder, [data]);
  }
  return folders;
}

function firstByName(
  assets: readonly ProjectAsset[],
  nameOf: (asset: ProjectAsset) => string | undefined,
): AssetsByName {
  const found = new Map<string, ProjectAsset>();
  for (const asset of assets) {
    const name = nameOf(asset);
    if (name && !found.has(name)) found.set(name, asset);
  }
  return found;
}

export { findMediaSourceAsset as findMediaAsset, findProjectAssetForKey as findFontAsset };
