import { asObject, isObject, type JsonObject, ownMember } from '../../base/json';
import { fileBaseName, fileStem, withoutAssetsFolder } from '../../base/paths';
import type { FilterManifest, ManifestAssetEntry } from '../filterManifest';
import type { ProjectAsset } from '../projectRecord';

export type AssetEntries = Readonly<Record<string, ManifestAssetEntry>>;

/** A project asset, or a file name or path. */
export type AssetReference = string | ProjectAsset;

/** The manifest's asset entries with their keys; members that are no objects are left out. */
export function listAssetEntries(manifest: FilterManifest): [key: string, entry: JsonObject][] {
  return entryList(manifest.assets);
}

/** From the closest match to the loosest, so that head.png never stands in for head.glb. */
const fileMatches: readonly ((file: string, path: string) => boolean)[] = [
  (file, path) => withoutAssetsFolder(file) === withoutAssetsFolder(path),
  (file, path) => fileBaseName(file) === fileBaseName(path),
  (file, path) => fileStem(file) === fileStem(path),
];

export function findEntryKeyByFileName(
  entries: AssetEntries | undefined,
  path: string,
): string | undefined {
  const files = entryList(entries).filter(([, entry]) => isText(entry.file));
  for (const matches of fileMatches) {
    const found = files.find(([, entry]) => matches(entry.file as string, path));
    if (found) return found[0];
  }
  return undefined;
}

export function findAssetEntryKey(
  entries: AssetEntries | undefined,
  asset: ProjectAsset,
): string | undefined {
  return asset.manifestKey !== undefined && ownMember(entries, asset.manifestKey) !== undefined
    ? asset.manifestKey
    : findEntryKeyByFileName(entries, asset.originalPath || asset.name);
}

export function entryKeyForReference(
  entries: AssetEntries | undefined,
  reference: AssetReference,
): string | undefined {
  return typeof reference === 'string'
    ? findEntryKeyByFileName(entries, reference)
    : findAssetEntryKey(entries, reference);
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

/** The asset key that a reference means: a key, a file or a sequence's folder. */
export function resolveAssetKey(manifest: FilterManifest, reference: string): string | undefined {
  if (reference === '') return undefined;
  if (Object.hasOwn(asObject(manifest.assets), reference)) return reference;
  const entries = listAssetEntries(manifest);
  const baseName = fileBaseName(reference);
  for (const member of ['file', 'folder']) {
    const named = entries.filter(([, entry]) => isText(entry[member]));
    const found =
      named.find(([, entry]) => entry[member] === reference) ??
      named.find(([, entry]) => fileBaseName(entry[member] as string) === baseName);
    if (found) return found[0];
  }
  return undefined;
}

export function assetKeysOfType(manifest: FilterManifest, ...types: readonly string[]): string[] {
  return listAssetEntries(manifest)
    .filter(([, entry]) => types.includes(entry.type as string))
    .map(([key]) => key);
}

function entryList(entries: AssetEntries | undefined): [string, JsonObject][] {
  return Object.entries(asObject(entries)).filter((pair): pair is [string, JsonObject] =>
    isObject(pair[1]),
  );
}

function isText(value: unknown): value is string {
  return typeof value === 'string' && value !== '';
}
