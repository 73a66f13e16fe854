/*
 * Multiplies the scale of models that show one given file, both in the manifest's asset entries
 * and in the transforms of the project's own records. The two sides are matched by project path,
 * not by object identity.
 */
import type { FilterManifest } from '../filterManifest';
import type { ProjectAsset, ProjectRecord } from '../projectRecord';
import { listAssetEntries } from './assetKeys';
import { readEntryScale, timesScale, writeEntryScale } from './modelEntries';
import { joinPointer } from './pointer';
import { findProjectFile, projectPath } from './projectFiles';

type Contents = Pick<ProjectRecord, 'manifest' | 'assets'>;

/** All models that show the file, those in the filter and those in the editor's own records. */
export function resizeModels(
  { manifest, assets }: Contents,
  file: ProjectAsset,
  factor: number,
): Contents {
  // Handing back the same two objects lets a caller see that nothing changed.
  if (factor === 1) return { manifest, assets };
  const isShown = (other?: ProjectAsset) => other && projectPath(other) === projectPath(file);
  const resizeEntry = (edited: FilterManifest, [key, entry]: [string, object]) =>
    writeEntryScale(edited, joinPointer('/assets', key), timesScale(readEntryScale(entry), factor));
  // The filter looks files up in the manifest as passed in, while the reduce threads each edit
  // into the next.
  return {
    manifest: listAssetEntries(manifest)
      .filter(
        ([key, { type }]) => type === 'model3d' && isShown(findProjectFile(manifest, assets, key)),
      )
      .reduce(resizeEntry, manifest),
    assets: assets.map((other) =>
      other.transform && isShown(other)
        ? {
            ...other,
            transform: { ...other.transform, scale: timesScale(other.transform.scale, factor) },
          }
        : other,
    ),
  };
}
