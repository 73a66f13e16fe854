import { stringOr } from '../../base/json';
import { withoutSound } from '../manifest/audio';
import { deleteAtPointer, joinPointer, setAtPointer } from '../manifest/pointer';
import { findAssetEntryKey, findReferencedFile, projectPath } from '../manifest/projectFiles';
import type { ProjectAsset, ProjectRecord } from '../projectRecord';

/** Without the asset and its entry, and with nothing that would play its sound or run its script. */
export function withoutAsset(project: ProjectRecord, asset: ProjectAsset): ProjectRecord {
  const { manifest } = project;
  const assets = project.assets.filter((other) => other !== asset);
  // A file that was imported twice still ships, and its entry serves the asset that is left.
  const twins = assets.filter((other) => projectPath(other) === projectPath(asset));
  const key = asset.manifestKey ?? findAssetEntryKey(manifest.assets, asset, project.assets);
  const isKept = twins.some((twin) => findAssetEntryKey(manifest.assets, twin) === key);
  const undeclared =
    key === undefined || isKept
      ? manifest
      : withoutSound(deleteAtPointer(manifest, joinPointer('/assets', key)), key);
  const wasMainScript =
    asset.type === 'script' &&
    twins.length === 0 &&
    findReferencedFile(project.assets, stringOr(manifest.game?.script), 'script') === asset;
  return {
    ...project,
    assets,
    manifest: wasMainScript ? setAtPointer(undeclared, '/game/script', '') : undeclared,
  };
}
