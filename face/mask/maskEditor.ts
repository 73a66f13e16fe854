import { create } from 'zustand';
import { messageOf } from '../../base/messageOf';
import { useProjectStore } from '../../document/store/projectStore';
import {
  type MaskContractSupport,
  queryFaceMaskContractSupport,
} from '../../shader/contract/maskContractSupport';
import type { MaskValue } from '../../shader/contract/maskValues';
import { getBrushStamp } from './brushTips';
import type { PixelRect } from './canvas';
import { compositeMaskLayers } from './composite';
import {
  deleteMaskLayerCanvas,
  forgetOriginalLayers,
  getMaskLayerCanvas,
  hasMaskLayerCanvas,
  keepOriginalLayers,
  paintMaskLayer,
  restoreMaskDocBitmaps,
  restoreOriginalLayers,
} from './layerCanvases';
import {
  isBrushTool,
  type MaskBrushSettings,
  type MaskEraserSettings,
  type MaskTool,
  maskBrushDefaults,
  maskEraserDefaults,
} from './maskBrush';
import {
  canMoveMaskLayer,
  createMaskDocument,
  type FaceMaskDocument,
  findMaskLayer,
  type MaskBaseTexture,
  type MaskLayerPatch,
  type MaskLayerStep,
  maskBaseLayer,
  maskPaintLayers,
  withBaseLayer,
  withMaskArtworkLayer,
  withMaskLayerDuplicate,
  withMaskLayerMoved,
  withMaskLayerPatch,
  withMaskPaintLayer,
  withMaskResolution,
  withoutMaskLayer,
} from './maskDocument';
import { layerPixelAccess, MaskHistory, type MaskHistoryStep } from './maskHistory';
import { baseTextureKey, getCachedMaskImage } from './maskImages';
import { buildMaskTexture, decodeArtwork, MaskRebuildError, writeMaskTexture } from './maskTexture';
import { type MaskPoint, StrokeEngine } from './strokeEngine';

export type MaskView = 'both' | 'face' | 'uv';

export type MaskRebuildState =
  | { readonly phase: 'idle' | 'running' }
  | {
      readonly phase: 'failed';
      readonly summary: string;
      readonly detail: string;
      /** The layer at fault. */
      readonly layerId: string | null;
    };

/** The last texture built. */
export interface MaskBuildInfo {
  /** Unknown for one that came with the project. */
  readonly at: number | null;
  readonly bytes: number;
  readonly resolution: number;
}

export type MaskConfirmRequest =
  | { readonly kind: 'clear' | 'delete'; readonly layerId: string; readonly layerName: string }
  | { readonly kind: 'leave' };

export interface MaskLoadOptions {
  /** Pictures under way, without which the mask would be shown incomplete. */
  readonly pictures?: Promise<unknown>;
  readonly base?: MaskBaseTexture;
  /** The project's texture already shows this document. */
  readonly isBuilt?: boolean;
  readonly built?: MaskBuildInfo | null;
}

/** The working copy of the mask editor. Strokes change the shared layer canvases at once. */
interface MaskEditorState {
  readonly doc: FaceMaskDocument;
  /** False while the pixels of a document are being decoded: nothing may be painted yet. */
  readonly isReady: boolean;
  readonly activeLayerId: string | null;
  readonly tool: MaskTool;
  readonly brush: MaskBrushSettings;
  readonly eraser: MaskEraserSettings;
  readonly view: MaskView;
  readonly faceGuide: boolean;
  readonly alsoPaintInPreview: boolean;
  readonly advancedBrushOpen: boolean;
  /** Goes up with every change of the document or its pixels. */
  readonly dirty: number;
  /** What `dirty` was when the mask was as on opening, as in the built texture, at the last failure. */
  readonly openedAt: number;
  readonly builtAt: number | null;
  readonly failedAt: number | null;
  readonly paintedSinceOpen: boolean;
  readonly rebuild: MaskRebuildState;
  readonly built: MaskBuildInfo | null;
  readonly contractSupport: MaskContractSupport;
  readonly contractDetail: string;
  readonly pending: MaskConfirmRequest | null;
  readonly canUndo: boolean;
  readonly canRedo: boolean;
  readonly undoLabel: string | null;
  readonly redoLabel: string | null;
}

interface MaskEditorActions {
  load(doc: FaceMaskDocument, options?: MaskLoadOptions): Promise<void>;
  /** Lets go of the document, with all that is under way. */
  unload(): void;
  refreshContract(): Promise<void>;
  select(layerId: string | null): void;
  setTool(tool: MaskTool): void;
  setView(view: MaskView): void;
  setFaceGuide(isShown: boolean): void;
  setAlsoPaintInPreview(isWanted: boolean): void;
  setAdvancedBrushOpen(isOpen: boolean): void;
  setBrush(patch: Partial<MaskBrushSettings>): void;
  setEraser(patch: Partial<MaskEraserSettings>): void;

  addPaintLayer(name?: string): string;
  addArtworkLayer(assetId: string, name: string): string;
  /** Changes under one key that follow each other quickly are one undo step. */
  patchLayer(layerId: string, patch: MaskLayerPatch, key?: string): void;
  moveLayer(layerId: string, step: MaskLayerStep): void;
  duplicateLayer(layerId: string): void;
  makeEditableCopyOfBase(): void;
  /** Can't be undone. */
  setResolution(resolution: number): void;
  addValue(value: MaskValue): void;
  removeValue(valueId: string): void;

  askClear(layerId: string): void;
  askDelete(layerId: string): void;
  askLeave(): void;
  dismissConfirm(): void;
  confirmClear(layerId: string): void;
  confirmDelete(layerId: string): void;

  strokeBegin(point: MaskPoint): void;
  strokeExtend(from: MaskPoint, to: MaskPoint): void;
  strokeEnd(): void;

  undo(): void;
  redo(): void;
  /** Document and pixels as they were on opening, or after the texture's size last changed. */
  revertToOpen(): void;

  /** Puts the texture into the project, unless something stops or overtakes the build. */
  runRebuild(): Promise<void>;
  stopRebuild(): void;
  dismissRebuildFailure(): void;
}

const idle: MaskRebuildState = { phase: 'idle' };

const engine = new StrokeEngine();

export const useMaskEditor = create<MaskEditorState & MaskEditorActions>()((set, get) => {
  const history = new MaskHistory(layerPixelAccess(() => get().doc.resolution));
  let original = { doc: createMaskDocument(), isFromOpening: true };
  let loads = 0;
  let rebuilds = 0;

  /** Takes a document or new pixels of the present one, and shows them. */
  const show = (doc: FaceMaskDocument, change: Partial<MaskEditorState> = {}) => {
    set({ doc, dirty: get().dirty + 1, ...change, ...history.status() });
    compositeMaskLayers(doc);
  };

  const showStroke = (changed: PixelRect) => {
    set({ dirty: get().dirty + 1, paintedSinceOpen: true });
    compositeMaskLayers(get().doc, changed);
  };

  const commit = (
    label: string,
    next: FaceMaskDocument,
    { select, ...step }: Omit<MaskHistoryStep, 'label' | 'doc'> & { select?: string | null } = {},
  ) => {
    get().strokeEnd();
    const { doc, activeLayerId } = get();
    if (next === doc && !step.patch) return;
    history.record({ label, doc: next === doc ? undefined : doc, ...step });
    show(next, { activeLayerId: select === undefined ? activeLayerId : select });
  };

  const stepTo = (doc: FaceMaskDocument | null) => {
    if (!doc) return;
    const { activeLayerId } = get();
    show(doc, { activeLayerId: findMaskLayer(doc, activeLayerId) && activeLayerId });
  };

  /** The whole layer, for undo. */
  const layerPatch = (layerId: string) => {
    const { resolution } = get().doc;
    const whole = { x: 0, y: 0, w: resolution, h: resolution };
    return layerPixelAccess(() => resolution).read(layerId, whole) ?? undefined;
  };

  const nameOf = (layerId: string) => findMaskLayer(get().doc, layerId)?.name ?? 'layer';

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
    rebuild: idle,
    built: null,
    contractSupport: 'unknown',
    contractDetail: '',
    pending: null,
    canUndo: false,
    canRedo: false,
    undoLabel: null,
    redoLabel: null,

    load: async (given, { pictures, base, isBuilt = true, built = null } = {}) => {
      get().unload();
      const load = loads;
      const doc = withBaseLayer(given, base);
      await Promise.all([pictures, restoreMaskDocBitmaps(doc)]);
      if (load !== loads) return;
      keepOriginalLayers();
      original = { doc, isFromOpening: true };
      const dirty = get().dirty + 1;
      show(doc, {
        isReady: true,
        activeLayerId: doc.layers.findLast(({ kind }) => kind !== 'base')?.id ?? null,
        dirty,
        openedAt: dirty,
        builtAt: isBuilt ? dirty : null,
        failedAt: null,
        built: get().built ?? built,
      });
      void get().refreshContract();
    },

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
        const image = getCachedMaskImage(baseTextureKey);
        if (image) context.drawImage(image, 0, 0, resolution, resolution);
      });
      const aboveBase = [base, layers.at(-1)!, ...layers.slice(1, -1)];
      commit('Make an editable copy', { ...doc, layers: aboveBase }, { select: id });
    },

    setResolution: (resolution) => {
      get().strokeEnd();
      if (resolution === get().doc.resolution) return;
      const doc = withMaskResolution(get().doc, resolution);
      history.clear();
      for (const { id } of maskPaintLayers(doc)) {
        if (hasMaskLayerCanvas(id)) getMaskLayerCanvas(id, resolution);
      }
      keepOriginalLayers();
      original = { doc, isFromOpening: false };
      show(doc);
    },

    addValue: (value) => {
      const { doc } = get();
      commit(`Add ${value.displayName}`, { ...doc, values: [...(doc.values ?? []), value] });
    },

    removeValue: (valueId) => {
      const { doc } = get();
      const removed = doc.values?.find(({ id }) => id === valueId);
      if (!removed) return;
      const values = doc.values?.filter((value) => value !== removed);
      commit(`Remove ${removed.displayName}`, { ...doc, values });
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
    dismissConfirm: () => set({ pending: null }),

    confirmClear: (layerId) => {
      get().strokeEnd();
      set({ pending: null });
      const { doc } = get();
      const { resolution } = doc;
      const patch = layerPatch(layerId);
      if (!patch) return;
      paintMaskLayer(layerId, resolution, (context) =>
        context.clearRect(0, 0, resolution, resolution),
      );
      commit(`Clear ${nameOf(layerId)}`, doc, { patch });
    },

    confirmDelete: (layerId) => {
      get().strokeEnd();
      set({ pending: null });
      const { doc, activeLayerId } = get();
      const layer = findMaskLayer(doc, layerId);
      if (!layer) return;
      const patch = layer.kind === 'paint' ? layerPatch(layerId) : undefined;
      const select = activeLayerId === layerId ? null : activeLayerId;
      commit(`Delete ${layer.name}`, withoutMaskLayer(doc, layerId), { patch, select });
      deleteMaskLayerCanvas(layerId);
    },

    strokeBegin: (point) => {
      const { doc, tool, activeLayerId, brush, isReady } = get();
      const layer = findMaskLayer(doc, activeLayerId);
      const canPaint = isReady && isBrushTool(tool) && layer?.kind === 'paint' && layer.visible;
      if (!canPaint || (tool === 'stamp' && !getBrushStamp(brush.stampId))) return;
      get().strokeEnd();
      const settings = settingsInForce(get());
      engine.begin(layer.id, doc.resolution, settings, tool === 'eraser');
      const changed = engine.extend(null, point, settings, tool);
      if (changed) showStroke(changed);
    },

    strokeExtend: (from, to) => {
      if (!engine.active) return;
      const changed = engine.extend(from, to, settingsInForce(get()), get().tool);
      if (changed) showStroke(changed);
    },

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
      const patch = layerPixelAccess(() => doc.resolution).read(targetLayerId, area) ?? undefined;
      engine.commit();
      history.record({ label: 'Paint', patch });
      set({ dirty: dirty + 1, ...history.status() });
      compositeMaskLayers(doc, area);
    },

    undo: () => {
      if (!engine.active) stepTo(history.undo(get().doc));
    },
    redo: () => {
      if (!engine.active) stepTo(history.redo(get().doc));
    },

    revertToOpen: () => {
      if (!get().isReady) return;
      engine.cancel();
      history.clear();
      restoreOriginalLayers();
      stepTo(original.doc);
      const openedAt = original.isFromOpening ? get().dirty : get().openedAt;
      set({ openedAt, paintedSinceOpen: false, pending: null });
    },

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
        set({ rebuild: idle, built, builtAt: dirty, failedAt: null });
      } catch (error) {
        if (run === rebuilds) set({ rebuild: describeFailure(error), failedAt: dirty });
      }
    },

    stopRebuild: () => {
      rebuilds += 1;
      set({ rebuild: idle });
    },

    dismissRebuildFailure: () => set({ rebuild: idle }),
  };
});

/** The mask differs from how it was on opening. */
export const isMaskChanged = ({ isReady, dirty, openedAt }: MaskEditorState) =>
  isReady && dirty !== openedAt;

const openAssets = () => useProjectStore.getState().project?.assets ?? [];

function settingsInForce({ tool, brush, eraser }: MaskEditorState): MaskBrushSettings {
  return tool === 'eraser' ? { ...brush, ...eraser } : brush;
}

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
