/*
 * Turns each layer operation into a new document and hands it to `commit`, which records the step
 * and composites the result. Pixels live outside the document, so new ones are painted before the
 * commit and old ones are read as a patch before they are cleared or deleted. Clearing and
 * deleting take two calls: the first puts a request into `pending`, the second carries it out.
 */
import type { StoreApi } from 'zustand';
import {
  deleteMaskLayerCanvas,
  getMaskLayerCanvas,
  hasMaskLayerCanvas,
  paintMaskLayer,
} from './layerCanvases';
import {
  canMoveMaskLayer,
  type FaceMaskDocument,
  findMaskLayer,
  maskBaseLayer,
  withMaskArtworkLayer,
  withMaskLayerDuplicate,
  withMaskLayerMoved,
  withMaskLayerPatch,
  withMaskPaintLayer,
  withoutMaskLayer,
} from './maskDocument';
import type { MaskEditor } from './maskEditorState';
import { layerPixelAccess, type MaskHistoryStep } from './maskHistory';
import { baseTextureKey, getCachedMaskImage } from './maskImages';

/** Shows another document, or new pixels of this one, as a step for undo. */
export type CommitMask = (
  label: string,
  next: FaceMaskDocument,
  step?: Omit<MaskHistoryStep, 'label' | 'doc'> & { readonly select?: string | null },
) => void;

interface MaskEdits {
  readonly set: StoreApi<MaskEditor>['setState'];
  readonly get: StoreApi<MaskEditor>['getState'];
  readonly commit: CommitMask;
}

/** The part of the mask editor that changes its layers, each step for undo. */
export function maskLayerActions({ set, get, commit }: MaskEdits) {
  /** The whole layer, for undo. */
  const layerPatch = (layerId: string) => {
    // Four bytes a pixel: at a resolution of 1024 this is 4 MiB, so the history's 64 MiB hold 16
    // such patches. A layer without a canvas gives undefined.
    const { resolution } = get().doc;
    const whole = { x: 0, y: 0, w: resolution, h: resolution };
    return layerPixelAccess(() => resolution).read(layerId, whole) ?? undefined;
  };

  const nameOf = (layerId: string) => findMaskLayer(get().doc, layerId)?.name ?? 'layer';

  return {
    addPaintLayer: (name) => {
      const { doc, id } = withMaskPaintLayer(get().doc, name);
      getMaskLayerCanvas(id, doc.resolution);
      commit('Add a paint layer', doc, { select: id });
      set({ tool: 'brush' });
      return id;
    },

    addArtworkLayer: (assetId, name) => {
      const { doc, id } = withMaskArtworkLayer(get().doc, assetId, name);
      commit(`Add ${name}`, doc, { select: id });
      set({ tool: 'select' });
      return id;
    },

    patchLayer: (layerId, patch, key) => {
      const { doc } = get();
      if (!findMaskLayer(doc, layerId)) return;
      // The layer's id is part of the key, so the same setting changed quickly on two layers stays
      // two steps. Without a key nothing merges.
      const coalesceKey = key && `${layerId}:${key}`;
      const next = withMaskLayerPatch(doc, layerId, patch);
      commit(`Change ${nameOf(layerId)}`, next, { coalesceKey });
    },

    moveLayer: (layerId, step) => {
      const { doc } = get();
      if (!canMoveMaskLayer(doc, layerId, step)) return;
      commit(`Reorder ${nameOf(layerId)}`, withMaskLayerMoved(doc, layerId, step));
    },

    duplicateLayer: (layerId) => {
      const copy = withMaskLayerDuplicate(get().doc, layerId);
      if (!copy) return;
      const { resolution } = copy.doc;
      // A layer without a canvas is duplicated without one. Otherwise the copy is painted before
      // the commit, whose compositing then shows it.
      if (hasMaskLayerCanvas(layerId)) {
        const source = getMaskLayerCanvas(layerId, resolution);
        paintMaskLayer(copy.id, resolution, (context) => context.drawImage(source, 0, 0));
      }
      commit(`Duplicate ${nameOf(layerId)}`, copy.doc, { select: copy.id });
    },

    makeEditableCopyOfBase: () => {
      const base = maskBaseLayer(get().doc);
      if (!base) return;
      const { doc, id } = withMaskPaintLayer(get().doc, `${base.name} copy`);
      const { resolution, layers } = doc;
      paintMaskLayer(id, resolution, (context) => {
        // If the base picture isn't decoded, the layer is still added, but empty.
        const image = getCachedMaskImage(baseTextureKey);
        if (image) context.drawImage(image, 0, 0, resolution, resolution);
      });
      // The new layer comes last and the base first, so base, paint, artwork, copy becomes base,
      // copy, paint, artwork. The copy thus covers the base but none of the other layers.
      const aboveBase = [base, layers.at(-1)!, ...layers.slice(1, -1)];
      commit('Make an editable copy', { ...doc, layers: aboveBase }, { select: id });
    },

    askClear: (layerId) => {
      const layer = findMaskLayer(get().doc, layerId);
      if (layer?.kind !== 'paint') return;
      set({ pending: { kind: 'clear', layerId, layerName: layer.name } });
    },

    askDelete: (layerId) => {
      const layer = findMaskLayer(get().doc, layerId);
      if (!layer || layer.kind === 'base') return;
      set({ pending: { kind: 'delete', layerId, layerName: layer.name } });
    },

    askLeave: () => set({ pending: { kind: 'leave' } }),
    askStill: (isLeaving = false) =>
      set({ pending: { kind: 'still', isLeaving }, hasAskedStill: true }),
    dismissConfirm: () => set({ pending: null }),

    confirmClear: (layerId) => {
      // Ends the stroke before the patch is read, so that undoing the clear brings its paint back
      // too.
      get().strokeEnd();
      set({ pending: null });
      const { doc } = get();
      const { resolution } = doc;
      const patch = layerPatch(layerId);
      if (!patch) return;
      paintMaskLayer(layerId, resolution, (context) =>
        context.clearRect(0, 0, resolution, resolution),
      );
      // The unchanged document together with a patch makes this a step of pixels only.
      commit(`Clear ${nameOf(layerId)}`, doc, { patch });
    },

    confirmDelete: (layerId) => {
      get().strokeEnd();
      set({ pending: null });
      const { doc, activeLayerId } = get();
      const layer = findMaskLayer(doc, layerId);
      if (!layer) return;
      // Document and patch go into one step, so a single undo returns both the layer and its
      // paint.
      const patch = layer.kind === 'paint' ? layerPatch(layerId) : undefined;
      const select = activeLayerId === layerId ? null : activeLayerId;
      commit(`Delete ${layer.name}`, withoutMaskLayer(doc, layerId), { patch, select });
      // Comes after the commit, when the patch already holds the pixels and the document shown no
      // longer has the layer.
      deleteMaskLayerCanvas(layerId);
    },
  } satisfies Partial<MaskEditor>;
}
