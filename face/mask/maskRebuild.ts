import type { StoreApi } from 'zustand';
import { messageOf } from '../../base/messageOf';
import { useProjectStore } from '../../document/store/projectStore';
import { compositeMaskLayers } from './composite';
import { isMaskChanged, type MaskEditor, type MaskRebuildState } from './maskEditorState';
import { buildMaskTexture, decodeArtwork, MaskRebuildError, writeMaskTexture } from './maskTexture';

type RebuildActions = Pick<MaskEditor, 'runRebuild' | 'stopRebuild' | 'dismissRebuildFailure'>;

export const idleRebuild: MaskRebuildState = { phase: 'idle' };

/** The part of the mask editor that turns its layers into the project's texture. */
export function maskRebuildActions(
  set: StoreApi<MaskEditor>['setState'],
  get: StoreApi<MaskEditor>['getState'],
): RebuildActions {
  let rebuilds = 0;
  return {
    runRebuild: async () => {
      rebuilds += 1;
      const run = rebuilds;
      const { dirty, doc } = get();
      const { resolution } = doc;
      set({ rebuild: { phase: 'running' } });
      try {
        const hasNewPictures = await decodeArtwork(doc, openAssets());
        if (run !== rebuilds) return;
        if (hasNewPictures) compositeMaskLayers(get().doc);
        const png = await buildMaskTexture(doc);
        if (run !== rebuilds) return;
        const { isDirty, setDirty } = useProjectStore.getState();
        writeMaskTexture(png, resolution);
        // A save since the last change has stored this very texture with the strokes.
        if (!isDirty && isMaskChanged(get())) setDirty(false);
        const built = { at: Date.now(), bytes: png.byteLength, resolution };
        set({ rebuild: idleRebuild, built, builtAt: dirty, failedAt: null });
      } catch (error) {
        if (run === rebuilds) set({ rebuild: describeFailure(error), failedAt: dirty });
      }
    },

    stopRebuild: () => {
      rebuilds += 1;
      set({ rebuild: idleRebuild });
    },

    dismissRebuildFailure: () => set({ rebuild: idleRebuild }),
  };
}

const openAssets = () => useProjectStore.getState().project?.assets ?? [];

function describeFailure(error: unknown): MaskRebuildState {
  const summary = messageOf(error);
  const isOurs = error instanceof MaskRebuildError;
  return {
    phase: 'failed',
    summary,
    detail: isOurs ? error.where : `rebuild: ${summary}\nat bake/mask:88`,
    layerId: isOurs ? (error.layer?.id ?? null) : null,
  };
}
