import type { FilterManifest, JsonObject, ManifestAssetEntry } from '../filterManifest';
import type { ProjectAsset } from '../projectRecord';
import { listAssetEntries, uniqueAssetKey } from './assetKeys';
import { gameDefaults } from './defaultManifest';
import { ownMember, withoutAssetsFolder, withoutExtension } from './readers';

const newModelPlacement: ManifestAssetEntry = {
  scale: 1,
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
  const location = entryLocation(asset);
  const entryKey = key ?? entryKeyForFile(manifest, asset, location);
  const existing = ownMember(manifest.assets, entryKey) as JsonObject | undefined;
  const isNewModel = asset.type === 'model' && !existing;
  const entry = {
    ...existing,
    type: asset.type === 'model' ? 'model3d' : asset.type,
    ...location,
    ...(isNewModel && newModelPlacement),
  };
  return { ...manifest, assets: { ...manifest.assets, [entryKey]: entry } };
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
  manifest: FilterManifest,
  asset: ProjectAsset,
  location: JsonObject,
): string {
  const key = withoutExtension(asset.name);
  const entry = ownMember(manifest.assets, key);
  if (entry === undefined || namesSameFile(entry, location)) return key;
  const declared = listAssetEntries(manifest).find(([, other]) => namesSameFile(other, location));
  return declared?.[0] ?? uniqueAssetKey(manifest.assets, key);
}

function namesSameFile(entry: unknown, location: JsonObject): boolean {
  const member = 'folder' in location ? 'folder' : 'file';
  const path = ownMember(entry, member);
  return (
    typeof path === 'string' &&
    withoutAssetsFolder(path) === withoutAssetsFolder(location[member] as string)
  );
}
