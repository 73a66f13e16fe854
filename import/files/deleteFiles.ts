import { stringOr } from '../../base/json';
import { listAssetEntries } from '../../document/manifest/assetKeys';
import { deleteAtPointer, joinPointer } from '../../document/manifest/pointer';
import { isSamePath } from '../../document/manifest/projectFiles';
import type { AssetUser } from '../../document/packageSize/assetUsage';
import type { PackageReportRow } from '../../document/packageSize/reportRows';
import type { ProjectRecord } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import { withoutAsset } from '../../document/store/removeAsset';
import { deleteQuestion } from './fileTexts';

/** The project without the files of a row and their entries, all in one step for undo. */
export function withoutFiles(project: ProjectRecord, row: PackageReportRow): ProjectRecord {
  const removed = row.files.map(({ assetId }) => assetId).reduce(withoutAsset, project);
  const { sequenceFolder } = row;
  if (sequenceFolder === undefined) return removed;
  // The pictures of an opened package's clip have one entry together, which none of them means.
  const manifest = listAssetEntries(removed.manifest)
    .filter(([, { folder }]) => stringOr(folder) && isSamePath(stringOr(folder), sequenceFolder))
    .reduce((left, [key]) => deleteAtPointer(left, joinPointer('/assets', key)), removed.manifest);
  return { ...removed, manifest };
}

/** Asks first; true once the files are gone. */
export function deleteFiles(row: PackageReportRow, users: readonly AssetUser[]): boolean {
  if (!window.confirm(deleteQuestion(row, users))) return false;
  const { project, updateContents } = useProjectStore.getState();
  if (!project) return false;
  updateContents(withoutFiles(project, row));
  return true;
}
