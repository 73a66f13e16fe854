import type { JsonObject } from '../../base/json';
import { withoutAssetsFolder } from '../../base/paths';
import { asWritten, isName } from './finding';

export type AssetKind = 'texture' | 'lut' | 'font' | 'audio' | 'sequence' | 'model3d' | 'unknown';

const kindByTypeWord: ReadonlyMap<string, AssetKind> = new Map([
  ['texture', 'texture'],
  ['image', 'texture'],
  ['png', 'texture'],
  ['lut', 'lut'],
  ['font', 'font'],
  ['audio', 'audio'],
  ['sound', 'audio'],
  ['music', 'audio'],
  ['sequence', 'sequence'],
  ['model', 'model3d'],
  ['model3d', 'model3d'],
  ['glb', 'model3d'],
  ['gltf', 'model3d'],
]);

/** What the engine takes an asset entry's type word for; an entry without one is a texture. */
export function normaliseAssetType(type: unknown): AssetKind {
  if (type === undefined) return 'texture';
  return kindByTypeWord.get(asWritten(type).toLowerCase()) ?? 'unknown';
}

/**
 * The names by which masks refer to assets of a kind: a texture's file or a sequence's folder,
 * without "assets/".
 */
export function declaredNames(
  assetEntries: readonly (readonly [string, JsonObject])[],
  kind: 'texture' | 'sequence',
): ReadonlySet<string> {
  const member = kind === 'texture' ? 'file' : 'folder';
  return new Set(
    assetEntries
      .filter(([, { type }]) => normaliseAssetType(type) === kind)
      .map(([, entry]) => entry[member])
      .filter(isName)
      .map(withoutAssetsFolder),
  );
}
