import { create } from 'zustand';
import { forgetMaskComposite } from './composite';
import { resetLayerCanvases } from './layerCanvases';
import { forgetMaskImages } from './maskImages';

/** Whether the open project's face mask is being edited. The project itself holds its document. */
interface FaceMaskState {
  /** The full-window editor is showing. */
  readonly open: boolean;
  /** Open the editor as soon as a project with a mask is open. */
  readonly restorePending: boolean;

  setRestorePending(isPending: boolean): void;
  openEditor(): void;
  closeEditor(): void;
  reset(): void;
}

export const useFaceMaskStore = create<FaceMaskState>()((set) => ({
  open: false,
  restorePending: false,

  setRestorePending: (restorePending) => set({ restorePending }),
  openEditor: () => set({ open: true, restorePending: false }),
  closeEditor: () => {
    resetMaskCanvases();
    set({ open: false });
  },
  reset: () => {
    resetMaskCanvases();
    set({ open: false, restorePending: false });
  },
}));

/**
 * The next sitting begins with what the project holds then, which undo may have changed. Tips and
 * stamps stay: they belong to the author's tools, not to a project.
 */
function resetMaskCanvases(): void {
  resetLayerCanvases();
  forgetMaskImages();
  forgetMaskComposite();
}
