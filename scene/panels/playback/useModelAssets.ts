/*
 * Returns the same array until the project's assets change, so effects and memos can depend on it;
 * without a project it is empty.
 */
import { useMemo } from 'react';
import type { ProjectAsset } from '../../../document/projectRecord';
import { useProjectStore } from '../../../document/store/projectStore';

export function useModelAssets(): readonly ProjectAsset[] {
  const assets = useProjectStore(({ project }) => project?.assets);
  return useMemo(() => assets?.filter(({ type }) => type === 'model') ?? [], [assets]);
}
