/*
 * Keeps the mask editor's whole state in one store and joins it to the stroke engine, the undo
 * history and the shared layer canvases. Layer edits arrive through `commit`, which ends a running
 * stroke, records what was there before, then shows and composites the new document. A stroke runs
 * from `strokeBegin` through `strokeExtend` to `strokeEnd`, redraws only the rectangles it
 * touched, and becomes a single undo step at its end. Loading begins by unloading, so nothing of
 * the former document's history, stroke or rebuild reaches the next one.
 */
import { create } from 'zustand';
import { useProjectStore } from '../../document/store/projectStore';
import { queryFaceMaskContractSupport } from '../../shader/contract/maskContractSupport';
import { getBrushStamp } from './brushTips';
import type { PixelRect } from './canvas';
import { compositeMaskLayers } from './composite';
import {
  forgetOriginalLayers,
  getMaskLayerCanvas,
  hasMaskLayerCanvas,
  keepOriginalLayers,
  restoreMaskDocBitmaps,
  restoreOriginalLayers,
} from './layerCanvases';
import {
  isBrushTool,
  type MaskBrushSettings,
  maskBrushDefaults,
  maskEraserDefaults,
} from './maskBrush';
import {
  createMaskDocument,
  type FaceMaskDocument,
  findMaskLayer,
  maskPaintLayers,
  withBaseLayer,
  withMaskResolution,
} from './maskDocument';
import type { MaskEditor, MaskEditorState } from './maskEditorState';
import { layerPixelAccess, MaskHistory } from './maskHistory';
import { type CommitMask, maskLayerActions } from './maskLayerActions';
import { idleRebuild, maskRebuildActions } from './maskRebuild';
import { editMaskValues } from './maskValueEdits';
import { StrokeEngine } from './strokeEngine';

const engine = new StrokeEngine();

export const useMaskEditor = create<MaskEditor>()((set, get) => {
  // The resolution is passed as a function because the store has no state yet at this point, and
  // because it changes with the document.
  const history = new MaskHistory(layerPixelAccess(() => get().doc.resolution));
  // What `revertToOpen` goes back to. `isFromOpening` turns false once the resolution has changed,
  // since going back then no longer gives the mask as it was opened.
  let original = { doc: createMaskDocument(), isFromOpening: true };
  // Goes up with every unload, so that a load still waiting can tell that it has been overtaken.
  let loads = 0;

  /** Takes a document or new pixels of the present one, and shows them. */
  const show = (doc: FaceMaskDocument, change: Partial<MaskEditorState> = {}) => {
    // The history's status is spread last, so it must already hold the new step when this is
    // called.
    set({ doc, dirty: get().dirty + 1, ...change, ...history.status() });
    compositeMaskLayers(doc);
  };

  const showStroke = (changed: PixelRect) => {
    set({ dirty: get().dirty + 1, paintedSinceOpen: true });
    compositeMaskLayers(get().doc, changed);
  };

  // The stroke ends first and so becomes its own step, older than this one. Leaving `select` out
  // keeps the active layer, while null deselects it.
  const commit: CommitMask = (label, next, { select, ...step } = {}) => {
    get().strokeEnd();
    const { doc, activeLayerId } = get();
    if (next === doc && !step.patch) return;
    // When only pixels changed, no document is recorded, and undo then writes the patch back under
    // the present document.
    history.record({ label, doc: next === doc ? undefined : doc, ...step });
    show(next, { activeLayerId: select === undefined ? activeLayerId : select });
  };

  // Null means that the mask itself stays as it is, as after undoing a step of `editValues`, so
  // only the undo and redo state is refreshed. A selection that the document no longer contains is
  // dropped.
  const stepTo = (doc: FaceMaskDocument | null) => {
    if (!doc) return set(history.status());
    const { activeLayerId } = get();
    show(doc, { activeLayerId: findMaskLayer(doc, activeLayerId) && activeLayerId });
  };

  return {
    doc: original.doc,
    isReady: false,
    activeLayerId: null,
    tool: 'brush',
    brush: maskBrushDefaults,
    eraser: maskEraserDefaults,
    view: 'both',
    faceGuide: true,
    alsoPaintInPreview: false,
    advancedBrushOpen: true,
    dirty: 0,
    openedAt: 0,
    builtAt: null,
    failedAt: null,
    paintedSinceOpen: false,
    rebuild: idleRebuild,
    built: null,
    isOutdated: false,
    mayReplaceClip: false,
    hasAskedStill: false,
    contractSupport: 'unknown',
    contractDetail: '',
    pending: null,
    canUndo: false,
    canRedo: false,
    undoLabel: null,
    redoLabel: null,

    load: async (given, { pictures, base, isBuilt = true, built = null } = {}) => {
      get().unload();
      // Taken after `unload` has raised the counter. If it stands at 3 here and another load
      // starts during the wait, it becomes 4 and this one stops without showing anything.
      const load = loads;
      const doc = withBaseLayer(given, base);
      await Promise.all([pictures, restoreMaskDocBitmaps(doc)]);
      if (load !== loads) return;
      // Has to follow the wait, when the canvases hold the decoded pixels that `revertToOpen` will
      // want back.
      keepOriginalLayers();
      original = { doc, isFromOpening: true };
      // The same number that `show` will set. With `dirty` at 7, `dirty` and `openedAt` both
      // become 8, so the mask counts as unchanged.
      const dirty = get().dirty + 1;
      show(doc, {
        isReady: true,
        activeLayerId: doc.layers.findLast(({ kind }) => kind !== 'base')?.id ?? null,
        dirty,
        openedAt: dirty,
        builtAt: isBuilt ? dirty : null,
        failedAt: null,
        built,
        isOutdated: false,
        mayReplaceClip: false,
        hasAskedStill: false,
      });
      void get().refreshContract();
    },

    confirmStill: () => {
      set({ mayReplaceClip: true, pending: null });
      // A save before this has kept the clip.
      useProjectStore.getState().setDirty(true);
    },

    // The document and `dirty` stay in the state; `isReady` is what keeps a new stroke from
    // starting on them.
    unload: () => {
      loads += 1;
      history.clear();
      engine.cancel();
      forgetOriginalLayers();
      get().stopRebuild();
      set({
        isReady: false,
        pending: null,
        activeLayerId: null,
        paintedSinceOpen: false,
        ...history.status(),
      });
    },

    refreshContract: async () => {
      const { support, detail } = await queryFaceMaskContractSupport();
      set({ contractSupport: support, contractDetail: detail });
    },

    select: (activeLayerId) => set({ activeLayerId }),
    setTool: (tool) => set({ tool }),
    setView: (view) => set({ view }),
    setFaceGuide: (faceGuide) => set({ faceGuide }),
    setAlsoPaintInPreview: (alsoPaintInPreview) => set({ alsoPaintInPreview }),
    setAdvancedBrushOpen: (advancedBrushOpen) => set({ advancedBrushOpen }),
    setBrush: (patch) => set({ brush: { ...get().brush, ...patch } }),
    setEraser: (patch) => set({ eraser: { ...get().eraser, ...patch } }),

    ...maskRebuildActions(set, get),
    ...maskLayerActions({ set, get, commit }),

    editValues: (label, change, coalesceKey) => {
      get().strokeEnd();
      const revert = editMaskValues(change);
      if (!revert) return;
      // `dirty` isn't raised, because neither the document nor its pixels changed. When quick
      // changes merge, the history keeps the first `revert`, which leads back to before all of
      // them.
      history.record({ label, revert, coalesceKey });
      set(history.status());
    },

    setResolution: (resolution) => {
      get().strokeEnd();
      if (resolution === get().doc.resolution) return;
      const doc = withMaskResolution(get().doc, resolution);
      // Earlier steps hold documents of the old resolution and patches placed by its coordinates,
      // so they can't be replayed at the new one.
      history.clear();
      for (const { id } of maskPaintLayers(doc)) {
        if (hasMaskLayerCanvas(id)) getMaskLayerCanvas(id, resolution);
      }
      keepOriginalLayers();
      // With `openedAt` at 8, this change makes `dirty` 9 and a later revert makes it 10.
      // `openedAt` stays 8, so the mask still counts as changed.
      original = { doc, isFromOpening: false };
      show(doc);
    },

    strokeBegin: (point) => {
      const { doc, tool, activeLayerId, isReady } = get();
      if (!isReady || !isBrushTool(tool) || !activeLayerId || paintObstacle(get())) return;
      get().strokeEnd();
      const settings = settingsInForce(get());
      // The layer is fixed for the whole stroke here. Selecting another one midway doesn't
      // redirect it, as `strokeEnd` asks the engine for its target.
      engine.begin(activeLayerId, doc.resolution, settings, tool === 'eraser');
      const changed = engine.extend(null, point, settings, tool);
      if (changed) showStroke(changed);
    },

    strokeExtend: (from, to) => {
      if (!engine.active) return;
      const changed = engine.extend(from, to, settingsInForce(get()), get().tool);
      if (changed) showStroke(changed);
    },

    // Does nothing without a stroke, so other actions can call it freely before they read or
    // change pixels.
    strokeEnd: () => {
      const { targetLayerId } = engine;
      if (!targetLayerId) return;
      const { doc, dirty } = get();
      const area = engine.bounds();
      if (!area) {
        engine.cancel();
        return;
      }
      // A layer that was never painted has its canvas made here, so that undo can empty it again.
      getMaskLayerCanvas(targetLayerId, doc.resolution);
      // Must be read before the engine commits, or undo would bring back the painted pixels. Only
      // the touched area is kept: 100 by 50 pixels take 20,000 bytes.
      const patch = layerPixelAccess(() => doc.resolution).read(targetLayerId, area) ?? undefined;
      engine.commit();
      history.record({ label: 'Paint', patch });
      set({ dirty: dirty + 1, ...history.status() });
      compositeMaskLayers(doc, area);
    },

    undo: () => {
      // Ignored during a stroke, whose pixels aren't in the history yet.
      if (!engine.active) stepTo(history.undo(get().doc));
    },
    redo: () => {
      if (!engine.active) stepTo(history.redo(get().doc));
    },

    revertToOpen: () => {
      if (!get().isReady) return;
      engine.cancel();
      history.clear();
      // The pixels come back before `stepTo`, which composites them. The history is already empty,
      // so the revert can't be undone.
      restoreOriginalLayers();
      stepTo(original.doc);
      const openedAt = original.isFromOpening ? get().dirty : get().openedAt;
      set({ openedAt, paintedSinceOpen: false, pending: null });
    },
  };
});

/** Why the chosen tool would paint nothing; null when it can. */
export function paintObstacle({ doc, activeLayerId, tool, brush }: MaskEditorState): string | null {
  const layer = findMaskLayer(doc, activeLayerId);
  if (layer?.kind !== 'paint') return 'Choose or add a paint layer first';
  if (!layer.visible) return `${layer.name} is hidden`;
  const hasStamp = tool !== 'stamp' || getBrushStamp(brush.stampId);
  return hasStamp ? null : 'Choose a stamp first';
}

/**
 * The eraser's own settings win, and whatever it doesn't set comes from the brush.
 */
function settingsInForce({ tool, brush, eraser }: MaskEditorState): MaskBrushSettings {
  return tool === 'eraser' ? { ...brush, ...eraser } : brush;
}
