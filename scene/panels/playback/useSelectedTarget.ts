import { useEffect } from 'react';
import { useProjectStore } from '../../../document/store/projectStore';
import { listAnimationNames } from '../../../gltf/readGltf';
import { useViewportStore } from '../../viewport/viewportStore';
import { useAnimationPlaybackStore } from './playbackStore';

/** Selecting a model that has clips makes it the one that plays; removing it ends that. */
export function useSelectedTarget(): void {
  const selectedId = useViewportStore((view) => view.selectedModelAssetId);
  const targetId = useAnimationPlaybackStore((playback) => playback.selectedAnimationModelId);
  const selectedData = useProjectStore(({ project }) => dataOf(project?.assets, selectedId));
  const isTargetGone = useProjectStore(
    ({ project }) => targetId !== null && !project?.assets.some(({ id }) => id === targetId),
  );
  const { setSelectedAnimationModelId } = useAnimationPlaybackStore.getState();

  useEffect(() => {
    if (isTargetGone) setSelectedAnimationModelId(null);
  }, [isTargetGone, setSelectedAnimationModelId]);

  useEffect(() => {
    if (!selectedData || selectedId === null) return;
    const { selectedAnimationModelId } = useAnimationPlaybackStore.getState();
    const hasClips = listAnimationNames(selectedData).value.length > 0;
    if (hasClips && selectedAnimationModelId !== selectedId)
      setSelectedAnimationModelId(selectedId);
  }, [selectedId, selectedData, setSelectedAnimationModelId]);
}

const dataOf = (
  assets: readonly { readonly id: string; readonly data?: Uint8Array }[] | undefined,
  wanted: string | null,
) => assets?.find(({ id }) => id === wanted)?.data;
