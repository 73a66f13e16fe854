import { finiteOr, ownMember } from '../../base/json';
import { fileBaseName } from '../../base/paths';
import type { ManifestAssetEntry } from '../filterManifest';
import { chooseAssetKey } from '../manifest/assetEntries';
import { uniqueAssetKey } from '../manifest/assetKeys';
import { isReferenceOnlyKind } from '../package/assetKind';
import { numberedPath, packageAssetPath } from '../package/packagePath';
import type { ProjectAsset, ProjectRecord } from '../projectRecord';

/** How far along x a copy lands, so that it does not hide in its original. */
const copyOffset = 2;

/**
 * The project with a copy of the asset and of its manifest entry; both share the file's bytes. Only
 * scripts, shaders and environments become files of their own: no entry tells their copies apart.
 */
export function withDuplicate(
  project: ProjectRecord,
  asset: ProjectAsset,
): { project: ProjectRecord; id: string } {
  if (isReferenceOnlyKind(asset.type)) return withFileCopy(project, asset);
  const entries = project.manifest.assets ?? {};
  // Older projects may have a file twice, with one entry for both.
  const sourceKey = chooseAssetKey(project.manifest, asset);
  const copyKey = uniqueAssetKey(entries, sourceKey);
  const number = /_(\d+)$/.exec(copyKey)?.[1];
  const copy: ProjectAsset = {
    ...asset,
    id: freeCopyId(project, asset),
    manifestKey: copyKey,
    name: number ? `${nameWithoutNumber(asset.name)} (${number})` : asset.name,
    autoRecenter: false,
    ...(asset.transform && { transform: besides(asset.transform) }),
  };
  const entry = ownMember(entries, sourceKey);
  return {
    id: copy.id,
    project: {
      ...project,
      assets: [...project.assets, copy],
      manifest: {
        ...project.manifest,
        assets: entry ? { ...entries, [copyKey]: entryBesides(entry) } : entries,
      },
    },
  };
}

/** The copy of a copy is numbered after the original. What an author calls "Crown v1.5" has no extension. */
export function nameWithoutNumber(name: string): string {
  return name.replace(/\.[a-z]\w{1,3}$/i, '').replace(/ \(\d+\)$/, '');
}

function withFileCopy(project: ProjectRecord, asset: ProjectAsset) {
  const taken = new Set(project.assets.map((other) => packageAssetPath(other).toLowerCase()));
  const original = packageAssetPath(asset).replace(/_\d+(?=\.[^./]*$)/, '');
  const originalPath = numberedPath(original, (path) => taken.has(path.toLowerCase()));
  const name = fileBaseName(originalPath);
  const copy = { ...asset, id: freeCopyId(project, asset), name, originalPath };
  return { id: copy.id, project: { ...project, assets: [...project.assets, copy] } };
}

/** The id carries the time; two copies in one millisecond still get ids of their own. */
function freeCopyId(project: ProjectRecord, asset: ProjectAsset): string {
  const taken = new Set(project.assets.map(({ id }) => id));
  let time = Date.now();
  const id = () => `${asset.id}-copy-${time.toString(36)}`;
  while (taken.has(id())) time += 1;
  return id();
}

function besides(transform: NonNullable<ProjectAsset['transform']>) {
  const [x, y, z] = transform.position;
  return { ...transform, position: [x + copyOffset, y, z] as const };
}

function entryBesides(entry: unknown): ManifestAssetEntry {
  const copy = structuredClone(entry) as ManifestAssetEntry;
  if (!Array.isArray(copy.position)) return copy;
  const [x, y, z] = (copy.position as unknown[]).map((value) => finiteOr(value, 0));
  return { ...copy, position: [(x ?? 0) + copyOffset, y ?? 0, z ?? 0] };
}
