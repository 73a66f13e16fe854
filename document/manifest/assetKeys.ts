import { asObject, isObject, type JsonObject, ownMember, stringOr } from '../../base/json';
import { fileBaseName } from '../../base/paths';
import type { FilterManifest, ManifestAssetEntry } from '../filterManifest';

export type AssetEntries = Readonly<Record<string, ManifestAssetEntry>>;

/** The manifest's asset entries with their keys; members that are no objects are left out. */
export function listAssetEntries(
  manifest: Pick<FilterManifest, 'assets'>,
): [key: string, entry: JsonObject][] {
  return Object.entries(asObject(manifest.assets)).filter((pair): pair is [string, JsonObject] =>
    isObject(pair[1]),
  );
}

/** The key itself while it is free, else the next of key_2, key_3, … */
export function uniqueAssetKey(entries: AssetEntries | undefined, key: string): string {
  const taken = asObject(entries);
  if (!Object.hasOwn(taken, key)) return key;
  const base = key.replace(/_\d+$/, '');
  let number = 2;
  while (Object.hasOwn(taken, `${base}_${number}`)) number += 1;
  return `${base}_${number}`;
}

export function assetKeysOfType(
  manifest: Pick<FilterManifest, 'assets'>,
  ...types: readonly string[]
): string[] {
  return listAssetEntries(manifest)
    .filter(([, entry]) => types.includes(entry.type as string))
    .map(([key]) => key);
}

/** What authors know an asset by: the name of its file or folder, else the key. */
export function assetFileName({ assets }: Pick<FilterManifest, 'assets'>, key: string): string {
  const entry = asObject(ownMember(assets, key));
  return fileBaseName(stringOr(entry.folder) || stringOr(entry.file) || key);
}

/** Whether the key names an animated picture or a clip. */
export function isSequenceKey(manifest: FilterManifest, key: unknown): boolean {
  return ownMember(ownMember(manifest.assets, stringOr(key)), 'type') === 'sequence';
}
