import { useProjectStore } from '../../document/store/projectStore';
import { useViewportStore } from '../../scene/viewport/viewportStore';

/** The model or sound that the panels are about. */
export function useSelectedAsset() {
  const id = useViewportStore((view) => view.selectedModelAssetId);
  return useProjectStore(({ project }) =>
    id === null ? undefined : project?.assets.find((asset) => asset.id === id),
  );
}

export function useSelectedModel() {
  const asset = useSelectedAsset();
  return asset?.type === 'model' ? asset : undefined;
}
