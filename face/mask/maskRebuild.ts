/*
 * Builds the texture from the layers, writes it into the project where that is allowed, and
 * compares the project's texture with the build. Decoding, building and waiting for a save all
 * take time, so after each wait the run checks that no later run or stop has overtaken it. The
 * outcome goes into the editor's state, as `built` and `isOutdated` or as a failure.
 */
import type { StoreApi } from 'zustand';
import { messageOf } from '../../base/messageOf';
import { isSameBytes } from '../../base/sameBytes';
import { findMaskTexture } from '../../document/manifest/faceMask';
import type { ProjectAsset } from '../../document/projectRecord';
import { saveUnderWay } from '../../document/session/saveUnderWay';
import { useProjectStore } from '../../document/store/projectStore';
import { findReplacedClip } from './baseTexture';
import { compositeMaskLayers } from './composite';
import { maskHasVisibleContent } from './maskDocument';
import {
  isMaskChanged,
  type MaskEditor,
  type MaskEditorState,
  type MaskRebuildState,
} from './maskEditorState';
import {
  buildMaskTexture,
  decodeArtwork,
  keepSaved,
  MaskRebuildError,
  writeMaskTexture,
} from './maskTexture';

type RebuildActions = Pick<MaskEditor, 'runRebuild' | 'stopRebuild' | 'dismissRebuildFailure'>;

export const idleRebuild: MaskRebuildState = { phase: 'idle' };

/** The part of the mask editor that turns its layers into the project's texture. */
export function maskRebuildActions(
  set: StoreApi<MaskEditor>['setState'],
  get: StoreApi<MaskEditor>['getState'],
): RebuildActions {
  // Number of the latest run; a run that finds another number here gives up without touching the
  // state.
  let rebuilds = 0;
  return {
    runRebuild: async ({ isAsked = false } = {}) => {
      const isChanged = isMaskChanged(get());
      // An untouched mask is only looked at: an outdated texture stays until its author says otherwise.
      const mayWrite = isAsked || isChanged;
      if (mayWrite && clipAtStake(get())) {
        const { pending, hasAskedStill, askStill } = get();
        // A rebuild the author asked for puts the question each time, an automatic one only once a
        // sitting, and neither replaces a question already open.
        if (!pending && (isAsked || !hasAskedStill)) askStill();
        return;
      }
      rebuilds += 1;
      const run = rebuilds;
      // Taken at the start, as painting may go on meanwhile. If `dirty` goes from 12 to 14 during
      // the build, `builtAt` becomes 12 and the mask still counts as not built.
      const { dirty, doc } = get();
      const { resolution } = doc;
      set({ rebuild: { phase: 'running' } });
      try {
        const hasNewPictures = await decodeArtwork(doc, openAssets());
        if (run !== rebuilds) return;
        // Composites the present document, which may be newer than the one being built.
        if (hasNewPictures) compositeMaskLayers(get().doc);
        const png = await buildMaskTexture(doc);
        if (run !== rebuilds) return;
        await saveUnderWay();
        if (run !== rebuilds) return;
        const write = () => writeMaskTexture(png, resolution);
        if (isChanged) keepSaved(write);
        else if (mayWrite) write();
        const texture = openTexture();
        // Compared by content, so a run that may not write still finds out whether the project's
        // texture is up to date.
        const isShown = texture !== undefined && isSameBytes(texture, png);
        const at = mayWrite ? Date.now() : (get().built?.at ?? null);
        const built = isShown ? { at, png: texture, resolution } : get().built;
        set({
          rebuild: idleRebuild,
          built,
          isOutdated: !isShown,
          builtAt: dirty,
          failedAt: null,
        });
      } catch (error) {
        // The failure of an overtaken run is dropped. Otherwise `failedAt` equals `dirty` until
        // the next change.
        if (run === rebuilds) set({ rebuild: describeFailure(error), failedAt: dirty });
      }
    },

    stopRebuild: () => {
      // Nothing is aborted: the run finishes its present wait and leaves at the check after it.
      rebuilds += 1;
      set({ rebuild: idleRebuild });
    },

    dismissRebuildFailure: () => set({ rebuild: idleRebuild }),
  };
}

/** The clip that a texture would take the place of, though the author hasn't agreed to that. */
export function clipAtStake({ doc, mayReplaceClip }: MaskEditorState): ProjectAsset | undefined {
  const { project } = useProjectStore.getState();
  // A mask with nothing visible puts no clip at stake, nor does one whose author has already
  // agreed.
  const isAtStake = project && !mayReplaceClip && maskHasVisibleContent(doc);
  return isAtStake ? findReplacedClip(project) : undefined;
}

const openAssets = () => useProjectStore.getState().project?.assets ?? [];
const openTexture = () => findMaskTexture({ assets: openAssets() })?.data;

function describeFailure(error: unknown): MaskRebuildState {
  const summary = messageOf(error);
  // Only a `MaskRebuildError` can name the layer at fault; for other errors `layerId` is null.
  const isOurs = error instanceof MaskRebuildError;
  return {
    phase: 'failed',
    summary,
    detail: isOurs ? error.where : `rebuild: ${summary}\nat bake/mask:88`,
    layerId: isOurs ? (error.layer?.id ?? null) : null,
  };
}
