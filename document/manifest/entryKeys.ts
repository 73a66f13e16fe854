import { asObject, ownMember, stringOr } from '../../base/json';
import { isReferenceOnlyKind } from '../package/assetKind';
import type { ProjectAsset, ProjectRecord } from '../projectRecord';
import { listAssetEntries } from './assetKeys';
import { findAssetEntryKey, findProjectFile, findUnkeyedFile, liesAt } from './projectFiles';

type Contents = Pick<ProjectRecord, 'manifest' | 'assets'>;

/**
 * The contents with every file knowing the key of its entry. Names are compared here alone, for files
 * that never had a key, as in older projects and opened packages, or that lost their entry.
 */
export function withEntryKeys<Edited extends Contents>(contents: Edited): Edited {
  const { manifest } = contents;
  const owners = new Map<string, ProjectAsset>();
  for (const asset of contents.assets) {
    const key = findAssetEntryKey(manifest.assets, asset);
    if (key !== undefined && !isOfAnotherFile(contents, key, asset)) owners.set(key, asset);
  }
  const isAstray = (asset: ProjectAsset) =>
    asset.manifestKey !== undefined && owners.get(asset.manifestKey) !== asset;
  if (contents.assets.some(isAstray)) {
    const assets = contents.assets.map((asset) =>
      isAstray(asset) ? { ...asset, manifestKey: undefined } : asset,
    );
    // A file that has lost its key may be the one that another's entry means.
    return withEntryKeys({ ...contents, assets });
  }
  const claims = claimEntries(contents, owners);
  if (claims.size === 0) return contents;
  const withKey = (asset: ProjectAsset) => {
    const manifestKey = claims.get(asset);
    return manifestKey === undefined ? asset : { ...asset, manifestKey };
  };
  // Of several files at one path, each look finds the newest that is still free.
  return withEntryKeys({ ...contents, assets: contents.assets.map(withKey) });
}

/** Older projects keep the key of a removed entry, which another file's may have by now. */
function isOfAnotherFile({ manifest, assets }: Contents, key: string, asset: ProjectAsset) {
  const { file, folder } = asObject(ownMember(manifest.assets, key));
  const path = stringOr(file) || stringOr(folder);
  return path !== '' && !liesAt(asset, path) && findUnkeyedFile(assets, path) !== undefined;
}

/** The files without a key that entries without an owner mean, those at the very path first. */
function claimEntries(
  { manifest, assets }: Contents,
  owners: ReadonlyMap<string, ProjectAsset>,
): ReadonlyMap<ProjectAsset, string> {
  const claims = new Map<ProjectAsset, string>();
  const wanted = listAssetEntries(manifest).flatMap(([key, { file, folder }]) => {
    const found = owners.has(key) ? undefined : findProjectFile(manifest, assets, key);
    if (!found || found.manifestKey !== undefined) return [];
    const isExact = liesAt(found, stringOr(file) || stringOr(folder) || key);
    // A shader may bear the name of a picture, and has no entry as a rule.
    return isExact || !isReferenceOnlyKind(found.type) ? [{ key, found, isExact }] : [];
  });
  for (const exact of [true, false]) {
    for (const { key, found, isExact } of wanted) {
      if (isExact === exact && !claims.has(found)) claims.set(found, key);
    }
  }
  return claims;
}
