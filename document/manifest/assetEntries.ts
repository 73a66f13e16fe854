import { type JsonObject, ownMember } from '../../base/json';
import { withoutAssetsFolder, withoutExtension } from '../../base/paths';
import type { FilterManifest, ManifestAssetEntry } from '../filterManifest';
import type { ProjectAsset } from '../projectRecord';
import { type AssetEntries, uniqueAssetKey } from './assetKeys';
import { gameDefaults } from './defaultManifest';
import { joinPointer, mergeAtPointer } from './pointer';
import { type AssetReference, entryKeyForReference, findAssetEntryKey } from './projectFiles';
import { startScale } from './startScale';

const newModelPlacement: ManifestAssetEntry = {
  position: [0, 0, 0],
  rotation: [0, 0, 0],
  faceOcclusion: true,
};

/** Declares an imported file; a script becomes the game's main script instead. */
export function addManifestAssetEntry(
  manifest: FilterManifest,
  asset: ProjectAsset,
  key?: string,
): FilterManifest {
  if (asset.type === 'shader' || asset.type === 'environment') return manifest;
  if (asset.type === 'script') {
    const script = asset.originalPath || `scripts/${asset.name}`;
    return { ...manifest, game: { ...gameDefaults, ...manifest.game, script } };
  }
  const [entryKey, entry] = assetEntry(manifest.assets, asset, key);
  return { ...manifest, assets: { ...manifest.assets, [entryKey]: entry } };
}

/** The key that the file's entry has or is to get; callers that go on to use the file need it. */
export function chooseAssetKey({ assets }: FilterManifest, asset: ProjectAsset): string {
  return entryKeyForFile(assets, asset, entryLocation(asset));
}

/** The same for many files, none of them a script, shader or environment. */
export function addManifestAssetEntries(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): FilterManifest {
  if (assets.length === 0) return manifest;
  // Without a prototype, so that no file's name can mean anything but a member.
  const entries: Record<string, ManifestAssetEntry> = Object.create(null);
  Object.assign(entries, manifest.assets);
  for (const asset of assets) {
    const [key, entry] = assetEntry(entries, asset);
    entries[key] = entry;
  }
  return { ...manifest, assets: { ...entries } };
}

/** The entry that a reference means, of whatever type. */
export function findEntry(
  { assets }: FilterManifest,
  reference: AssetReference,
): { readonly key: string; readonly entry: unknown } | undefined {
  const key = entryKeyForReference(assets, reference);
  return key === undefined ? undefined : { key, entry: ownMember(assets, key) };
}

/** The same manifest comes back when the reference finds no entry. */
export function patchEntry(
  manifest: FilterManifest,
  reference: AssetReference,
  patch: JsonObject,
): FilterManifest {
  const found = findEntry(manifest, reference);
  return found ? mergeAtPointer(manifest, joinPointer('/assets', found.key), patch) : manifest;
}

/** Imported clips play once, which leaves whatever shows one standing still. */
export const withRepeatingClip = (manifest: FilterManifest, clip: AssetReference): FilterManifest =>
  patchEntry(manifest, clip, { loop: true });

function assetEntry(
  entries: AssetEntries | undefined,
  asset: ProjectAsset,
  key?: string,
): [key: string, entry: ManifestAssetEntry] {
  const location = entryLocation(asset);
  const entryKey = key ?? entryKeyForFile(entries, asset, location);
  const existing = ownMember(entries, entryKey) as JsonObject | undefined;
  const isNewModel = asset.type === 'model' && !existing;
  const entry = {
    ...existing,
    type: asset.type === 'model' ? 'model3d' : asset.type,
    ...location,
    ...(isNewModel && { scale: startScale(asset), ...newModelPlacement }),
  };
  return [entryKey, entry];
}

function entryLocation(asset: ProjectAsset): JsonObject {
  const { name, originalPath, type } = asset;
  if (type === 'sequence') {
    return {
      folder: originalPath ? withoutAssetsFolder(originalPath) : name,
      frameCount: asset.frameCount || 1,
      fps: asset.fps || 24,
      loop: asset.loop !== false,
    };
  }
  const keepsPath = type === 'texture' || type === 'lut' || type === 'audio';
  // A bare name is looked up in "assets/" only, so a file elsewhere keeps its path.
  const isPlain = !originalPath || (!keepsPath && originalPath === `assets/${name}`);
  return { file: isPlain ? name : originalPath };
}

/** logo.png must not take over the entry of logo.glb, though both would like the key "logo". */
function entryKeyForFile(
  entries: AssetEntries | undefined,
  asset: ProjectAsset,
  location: JsonObject,
): string {
  const own = findAssetEntryKey(entries, asset);
  if (own !== undefined) return own;
  const key = withoutExtension(asset.name);
  const entry = ownMember(entries, key);
  if (entry === undefined || namesSameFile(entry, location)) return key;
  const declared = Object.entries(entries ?? {}).find(([, other]) =>
    namesSameFile(other, location),
  );
  return declared?.[0] ?? uniqueAssetKey(entries, key);
}

function namesSameFile(entry: unknown, location: JsonObject): boolean {
  const member = 'folder' in location ? 'folder' : 'file';
  const path = ownMember(entry, member);
  return (
    typeof path === 'string' &&
    withoutAssetsFolder(path) === withoutAssetsFolder(location[member] as string)
  );
}
