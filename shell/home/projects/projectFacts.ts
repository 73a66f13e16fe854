import type { FilterManifest } from '../../../document/filterManifest';
import { formatBytes } from '../../../document/packageSize/formatBytes';
import { packageTotals } from '../../../document/packageSize/packageTotals';
import type { ProjectAsset } from '../../../document/projectRecord';
import { buildCheckedPackage } from '../../../document/rules/checkedPackage';
import { countTopLevelRows } from '../../../document/stack/countTopLevelRows';
import { buildLayerStack } from '../../../document/stack/layerStack';
import { type ProjectContents, projectContents } from '../../../document/stack/projectContents';
import { type TargetsVerdict, targetsVerdict } from './targetsVerdict';

/** What the home screen says about a project. */
export interface ProjectFacts {
  /** Of the package that the project would export, before compression. */
  readonly bytes: number;
  readonly size: string;
  readonly layerCount: number;
  readonly contents: ProjectContents;
  readonly targets: TargetsVerdict;
  readonly entryCount: number;
}

export function projectFacts(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): ProjectFacts {
  const checked = buildCheckedPackage(manifest, assets);
  const { totalBytes, entryCount } = packageTotals(checked.contents);
  const rows = buildLayerStack(manifest, assets);
  return {
    bytes: totalBytes,
    size: formatBytes(totalBytes),
    layerCount: countTopLevelRows(rows),
    contents: projectContents(rows),
    targets: targetsVerdict(checked),
    entryCount,
  };
}
