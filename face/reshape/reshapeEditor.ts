/*
 * Keeps the working copy of a face warp in a zustand store, together with the tools that edit it.
 * Edits never alter an asset in place: they build a new object and hand it to `change`, which also
 * raises `dirty`. Undo rests on this, because the state before a removal is filed under the very
 * asset object that the removal produced. Nothing here writes to the manifest; whoever finishes
 * the editing reads `asset` from the store.
 */
import { create } from 'zustand';
import { clampFinite } from '../../base/json';
import {
  emptyReshape2dAsset,
  newReshapeFeature,
  type Reshape2dAsset,
  type Reshape2dFeature,
  type Reshape2dStroke,
  type ReshapeBrush,
} from './reshape2dAsset';

export type ReferenceFaceName = 'photo' | 'template';

export interface ReshapeEditorState {
  readonly open: boolean;
  /** The working copy; the manifest gets it when the author is done. */
  readonly asset: Reshape2dAsset;
  readonly activeFeatureId: string | null;
  readonly tool: ReshapeBrush;
  /** In canonical face widths. */
  readonly brushRadius: number;
  readonly brushStrength: number;
  readonly reference: ReferenceFaceName;
  readonly showMesh: boolean;
  readonly showLandmarks: boolean;
  /** Counts what the canvas has to draw anew; tells nothing about saving. */
  readonly dirty: number;
}

export interface ReshapeEditorActions {
  openEditor(asset?: Reshape2dAsset): void;
  closeEditor(): void;
  /** Gives the new feature's id. */
  addFeature(name?: string): string;
  renameFeature(id: string, name: string): void;
  removeFeature(id: string): void;
  setIntensity(id: string, value: number): void;
  setSymmetric(id: string, isSymmetric: boolean): void;
  selectFeature(id: string): void;
  setTool(tool: ReshapeBrush): void;
  setBrushRadius(value: number): void;
  setBrushStrength(value: number): void;
  setShowMesh(isShown: boolean): void;
  setShowLandmarks(isShown: boolean): void;
  setReference(reference: ReferenceFaceName): void;
  /** Goes to the active feature, or to a new one when there is none. */
  addStroke(stroke: Reshape2dStroke): void;
  /** Takes back the active feature's last stroke, or what was cleared or deleted just now. */
  undoStroke(): void;
  clearFeature(id: string): void;
}

/**
 * Limits the brush setting only: 0.02 becomes 0.05 there, while a stroke is kept as given and one
 * read from a manifest may go down to 0.01.
 */
export const minBrushRadius = 0.05;

/** New strokes go to it. */
export function activeReshapeFeature({
  asset: { features },
  activeFeatureId,
}: Pick<ReshapeEditorState, 'asset' | 'activeFeatureId'>): Reshape2dFeature | undefined {
  // An id that is null or matches nothing falls back to the first feature, so the result is
  // undefined only when there are no features.
  return features.find(({ id }) => id === activeFeatureId) ?? features[0];
}

/** What there was before a feature was cleared or deleted, by what there is since. */
const beforeRemoval = new WeakMap<
  Reshape2dAsset,
  Pick<ReshapeEditorState, 'asset' | 'activeFeatureId'>
>();

/**
 * Goes by the identity of the asset object, so an edit after the removal, even a new name, ends
 * this undo.
 */
export const canUndoRemoval = ({ asset }: ReshapeEditorState) => beforeRemoval.has(asset);

export const canUndoStroke = (editor: ReshapeEditorState) =>
  canUndoRemoval(editor) || Boolean(activeReshapeFeature(editor)?.strokes.length);

/** The full-window editor of the face warp: its working copy, and its tools from opening to opening. */
export const useReshape2dEditor = create<ReshapeEditorState & ReshapeEditorActions>()(
  (set, get) => {
    // Leaving out the id keeps the active feature, while null clears it, as only undefined takes
    // the default.
    const change = (
      asset: Reshape2dAsset,
      activeFeatureId: string | null = get().activeFeatureId,
    ) => set({ asset, activeFeatureId, dirty: get().dirty + 1 });

    // An id that matches nothing leaves the features as they are but still makes a new asset
    // object, with the same effect on `dirty` and undo as a real edit.
    const edit = (id: string, patch: (feature: Reshape2dFeature) => Partial<Reshape2dFeature>) => {
      const { asset } = get();
      const features = asset.features.map((feature) =>
        feature.id === id ? { ...feature, ...patch(feature) } : feature,
      );
      change({ ...asset, features });
    };

    // The removal has to set its new asset before it returns: the old state is filed under
    // whatever asset the store holds then. Filed under the old object, it would make undo lead
    // back to itself.
    const remove = (removal: () => void) => {
      const { asset, activeFeatureId } = get();
      removal();
      beforeRemoval.set(get().asset, { asset, activeFeatureId });
    };

    const append = (feature: Reshape2dFeature): string => {
      const { asset } = get();
      change({ ...asset, features: [...asset.features, feature] }, feature.id);
      return feature.id;
    };
    // Goes by the count, so after two features comes Feature 3. Features are told apart by id, not
    // by name.
    const nextName = () => `Feature ${get().asset.features.length + 1}`;

    return {
      open: false,
      asset: emptyReshape2dAsset(),
      activeFeatureId: null,
      tool: 'bloat',
      brushRadius: 0.28,
      brushStrength: 0.5,
      reference: 'photo',
      showMesh: false,
      showLandmarks: false,
      dirty: 0,

      // The asset is taken over without a copy, so until the first edit the store holds the same
      // object that was passed in.
      openEditor: (asset = emptyReshape2dAsset()) =>
        set({
          open: true,
          asset,
          activeFeatureId: asset.features[0]?.id ?? null,
          dirty: get().dirty + 1,
        }),
      // The working copy stays in the store and can still be read after closing.
      closeEditor: () => set({ open: false }),

      addFeature: (name = nextName()) => append(newReshapeFeature(name)),
      renameFeature: (id, name) => edit(id, () => ({ name })),
      removeFeature: (id) =>
        remove(() => {
          const { asset, activeFeatureId } = get();
          const features = asset.features.filter((feature) => feature.id !== id);
          const isActive = id === activeFeatureId;
          // The first of the remaining features takes over from a removed active one; null means
          // that none remain. Removing another feature leaves the choice alone.
          change({ ...asset, features }, isActive ? (features[0]?.id ?? null) : activeFeatureId);
        }),
      setIntensity: (id, value) => edit(id, () => ({ intensity: clampFinite(value, 0, 100) })),
      setSymmetric: (id, symmetric) => edit(id, () => ({ symmetric })),
      // Leaves the asset object alone, so a removal can still be undone after another feature is
      // selected.
      selectFeature: (activeFeatureId) => set({ activeFeatureId }),

      setTool: (tool) => set({ tool }),
      setBrushRadius: (value) => set({ brushRadius: clampFinite(value, minBrushRadius, 1) }),
      setBrushStrength: (value) => set({ brushStrength: clampFinite(value, 0, 1) }),
      setShowMesh: (showMesh) => set({ showMesh }),
      setShowLandmarks: (showLandmarks) => set({ showLandmarks }),
      // The asset stays the same object, but the canvas has to be drawn anew with the other face.
      setReference: (reference) => set({ reference, dirty: get().dirty + 1 }),

      addStroke: (stroke) => {
        const active = activeReshapeFeature(get());
        if (!active) {
          // Feature and stroke arrive in one change, so the store never shows the new feature
          // without its stroke.
          append({ ...newReshapeFeature(nextName()), strokes: [stroke] });
          return;
        }
        // The active feature may be the fallback, whose id the state doesn't hold yet. From here
        // on it is selected by id.
        set({ activeFeatureId: active.id });
        edit(active.id, ({ strokes }) => ({ strokes: [...strokes, stroke] }));
      },
      undoStroke: () => {
        const before = beforeRemoval.get(get().asset);
        // Puts back the earlier asset object itself, not a copy. If that one came from a removal
        // too, its own entry is found by the next undo, so removals in a row are taken back one by
        // one.
        if (before) return change(before.asset, before.activeFeatureId);
        const active = activeReshapeFeature(get());
        // With no stroke to take back, nothing is set and `dirty` stays as it was.
        if (active?.strokes.length) {
          edit(active.id, ({ strokes }) => ({ strokes: strokes.slice(0, -1) }));
        }
      },
      // The feature stays in the list with its id, name and settings, ready for new strokes.
      clearFeature: (id) => remove(() => edit(id, () => ({ strokes: [] }))),
    };
  },
);
