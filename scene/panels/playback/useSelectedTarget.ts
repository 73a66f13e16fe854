/*
 * Carries the viewport's selection over to the playback store. A selected model without clips, or
 * a cleared selection, leaves the former target as it is.
 */
import { useEffect } from 'react';
import { useProjectStore } from '../../../document/store/projectStore';
import { listAnimationNames } from '../../../gltf/readGltf';
import { useViewportStore } from '../../viewport/viewportStore';
import { useAnimationPlaybackStore } from './playbackStore';

/** Selecting a model that has clips makes it the one that plays. */
export function useSelectedTarget(): void {
  const selectedId = useViewportStore((view) => view.selectedModelAssetId);
  // Picks out the bytes alone, so other changes to the project don't run the effect and read the
  // model again.
  const selectedData = useProjectStore(({ project }) => dataOf(project?.assets, selectedId));

  useEffect(() => {
    if (!selectedData || selectedId === null) return;
    const { selectedAnimationModelId, setSelectedAnimationModelId } =
      useAnimationPlaybackStore.getState();
    const hasClips = listAnimationNames(selectedData).value.length > 0;
    // Setting the same target again would pause and rewind it.
    if (hasClips && selectedAnimationModelId !== selectedId)
      setSelectedAnimationModelId(selectedId);
  }, [selectedId, selectedData]);
}

const dataOf = (
  assets: readonly { readonly id: string; readonly data?: Uint8Array }[] | undefined,
  wanted: string | null,
) => assets?.find(({ id }) => id === wanted)?.data;
