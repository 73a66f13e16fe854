/*
 * Tells a component whether an asset is shown in the open project, answering false when there is
 * none.
 */
import { isAssetShown } from '../manifest/assetVisibility';
import type { ProjectAsset } from '../projectRecord';
import { useProjectStore } from './projectStore';

export const useAssetShown = (asset: ProjectAsset): boolean =>
  useProjectStore(({ project }) => project !== null && isAssetShown(project, asset));
