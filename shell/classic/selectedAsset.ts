import { chooseAssetKey } from '../../document/manifest/assetEntries';
import { useProjectStore } from '../../document/store/projectStore';
import { useViewportStore } from '../../scene/viewport/viewportStore';

/** The model or sound that the panels are about. */
export function useSelectedAsset() {
  const id = useViewportStore((view) => view.selectedModelAssetId);
  return useProjectStore(({ project }) => {
    const asset = project?.assets.find((other) => other.id === id);
    if (!project || asset?.type !== 'model') return asset;
    // Older projects may have a model twice, with one entry: both mean the record that owns it.
    const key = chooseAssetKey(project.manifest, asset);
    return project.assets.find(({ manifestKey }) => manifestKey === key) ?? asset;
  });
}

export function useSelectedModel() {
  const asset = useSelectedAsset();
  return asset?.type === 'model' ? asset : undefined;
}
