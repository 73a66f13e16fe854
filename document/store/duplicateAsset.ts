import { finiteOr, ownMember } from '../../base/json';
import { withoutExtension } from '../../base/paths';
import type { ManifestAssetEntry } from '../filterManifest';
import { findAssetEntryKey, uniqueAssetKey } from '../manifest/assetKeys';
import type { ProjectAsset, ProjectRecord } from '../projectRecord';

/** How far along x a copy lands, so that it does not hide in its original. */
const copyOffset = 2;

/** The project with a copy of the asset and of its manifest entry; both share the file's bytes. */
export function withDuplicate(
  project: ProjectRecord,
  asset: ProjectAsset,
): { project: ProjectRecord; id: string } {
  const entries = project.manifest.assets ?? {};
  const sourceKey = findAssetEntryKey(entries, asset);
  const copyKey = uniqueAssetKey(entries, sourceKey ?? withoutExtension(asset.name));
  const number = /_(\d+)$/.exec(copyKey)?.[1];
  const copy: ProjectAsset = {
    ...asset,
    id: freeCopyId(project, asset),
    manifestKey: copyKey,
    name: number ? `${withoutExtension(asset.name)} (${number})` : asset.name,
    autoRecenter: false,
    ...(asset.transform && { transform: besides(asset.transform) }),
  };
  const source =
    sourceKey !== undefined && asset.manifestKey === undefined
      ? { ...asset, manifestKey: sourceKey }
      : asset;
  const entry = sourceKey === undefined ? undefined : ownMember(entries, sourceKey);
  return {
    id: copy.id,
    project: {
      ...project,
      assets: [...project.assets.map((other) => (other === asset ? source : other)), copy],
      manifest: {
        ...project.manifest,
        assets: entry ? { ...entries, [copyKey]: entryBesides(entry) } : entries,
      },
    },
  };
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
