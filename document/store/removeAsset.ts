import { stringOr } from '../../base/json';
import { withoutSound } from '../manifest/audio';
import { deleteAtPointer, joinPointer, setAtPointer } from '../manifest/pointer';
import { findAssetEntryKey, findReferencedFile, projectPath } from '../manifest/projectFiles';
import type { ProjectRecord } from '../projectRecord';

/** Without the asset and its entry, and with nothing that would play its sound or run its script. */
export function withoutAsset(project: ProjectRecord, id: string): ProjectRecord {
  const { manifest } = project;
  const asset = project.assets.find((other) => other.id === id);
  if (!asset) return project;
  const others = project.assets.filter((other) => other !== asset);
  const key = findAssetEntryKey(manifest.assets, asset);
  const twins = others.filter((other) => projectPath(other) === projectPath(asset));
  // Of a file that an older project has twice, the entry serves the one that is left. A model's entry
  // is an object that is to go.
  const heir =
    key === undefined || asset.type === 'model'
      ? undefined
      : twins.find((twin) => findAssetEntryKey(manifest.assets, twin) === undefined);
  const assets = others.map((other) => (other === heir ? { ...heir, manifestKey: key } : other));
  const undeclared =
    key === undefined || heir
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
