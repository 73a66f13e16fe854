import { stringOr } from '../../base/json';
import { endsWithPath, withoutAssetsFolder } from '../../base/paths';
import type { FilterManifest } from '../filterManifest';
import { findAssetEntryKey, listAssetEntries } from '../manifest/assetKeys';
import { deleteAtPointer, joinPointer, setAtPointer } from '../manifest/pointer';
import type { ProjectAsset, ProjectRecord } from '../projectRecord';

/** Whether a path in the manifest means the asset that is being removed. */
type Means = (path: unknown) => boolean;

/** The project without the asset, its manifest entry and, for a script, the game's pointer to it. */
export function withoutAsset(project: ProjectRecord, asset: ProjectAsset): ProjectRecord {
  const assets = project.assets.filter((other) => other !== asset);
  const otherPaths = new Set(assets.map(packagePath));
  const isExact: Means = (path) => withoutAssetsFolder(stringOr(path)) === packagePath(asset);
  // Whole segments are compared, and other files' paths spared: a.png must not take banana.png along.
  const isNamed: Means = (path) =>
    endsWithPath(stringOr(path), asset.name) &&
    !otherPaths.has(withoutAssetsFolder(stringOr(path)));

  const { manifest } = project;
  const key = asset.manifestKey ?? entryKeyOf(manifest, isExact) ?? entryKeyOf(manifest, isNamed);
  // A file that was imported twice still ships, and its entry serves the asset that is left.
  const twins = assets.filter((other) => packagePath(other) === packagePath(asset));
  const isKept = twins.some((twin) => findAssetEntryKey(manifest.assets, twin) === key);
  const undeclared =
    key === undefined || isKept ? manifest : deleteAtPointer(manifest, joinPointer('/assets', key));
  const script = manifest.game?.script;
  const wasMainScript =
    asset.type === 'script' && twins.length === 0 && (isExact(script) || isNamed(script));
  return {
    ...project,
    assets,
    manifest: wasMainScript ? setAtPointer(undeclared, '/game/script', '') : undeclared,
  };
}

function entryKeyOf(manifest: FilterManifest, means: Means): string | undefined {
  return listAssetEntries(manifest).find(
    ([, entry]) => means(entry.file) || means(entry.folder),
  )?.[0];
}

function packagePath({ originalPath, name }: ProjectAsset): string {
  return withoutAssetsFolder(originalPath || name);
}
