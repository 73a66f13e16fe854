import { create } from 'zustand';
import { compositeMaskLayers, forgetMaskComposite } from './composite';
import { resetLayerCanvases } from './layerCanvases';
import { createMaskDocument, type FaceMaskDocument } from './maskDocument';
import { forgetMaskImages } from './maskImages';

/** The open project's face mask. Its editor works on a copy, but paints into the same canvases. */
interface FaceMaskState {
  /** The full-window editor is showing. */
  readonly open: boolean;
  /** Open the editor as soon as a project with a mask is open. */
  readonly restorePending: boolean;
  readonly doc: FaceMaskDocument;
  /** The texture that shows `doc`: undefined when there is none yet, null when it is outdated. */
  readonly texture: Uint8Array | null | undefined;

  setRestorePending(isPending: boolean): void;
  openEditor(): void;
  closeEditor(): void;
  setDoc(doc: FaceMaskDocument): void;
  setTexture(texture: Uint8Array | null): void;
  reset(): void;
}

export const useFaceMaskStore = create<FaceMaskState>()((set) => ({
  open: false,
  restorePending: false,
  doc: createMaskDocument(),
  texture: undefined,

  setRestorePending: (restorePending) => set({ restorePending }),
  openEditor: () => set({ open: true, restorePending: false }),
  closeEditor: () => set({ open: false }),
  setDoc: (doc) => {
    set({ doc });
    compositeMaskLayers(doc);
  },
  setTexture: (texture) => set({ texture }),
  reset: () => {
    resetMaskCanvases();
    set({ open: false, restorePending: false, doc: createMaskDocument(), texture: undefined });
  },
}));

/** Tips and stamps stay: they belong to the author's tools, not to a project. */
function resetMaskCanvases(): void {
  resetLayerCanvases();
  forgetMaskImages();
  forgetMaskComposite();
}
