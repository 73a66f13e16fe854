import { create } from 'zustand';
import type { Vec3 } from '../../../base/json';

interface LightsEditorState {
  /** The lights' handles and their panel are shown. */
  readonly visible: boolean;
  readonly panelOpen: boolean;
  readonly selectedId: string;
  /** Where lights stand while their handles are dragged; the filter learns of it at the end. */
  readonly preview: Readonly<Record<string, Vec3>>;
  setVisible(visible: boolean): void;
  setPanelOpen(panelOpen: boolean): void;
  select(id: string): void;
  setPreview(id: string, direction?: Vec3): void;
}

export const useLightsEditorStore = create<LightsEditorState>()((set) => ({
  visible: false,
  panelOpen: false,
  selectedId: 'key',
  preview: {},
  setVisible: (visible) => set({ visible }),
  setPanelOpen: (panelOpen) => set({ panelOpen }),
  select: (selectedId) => set({ selectedId }),
  setPreview: (id, direction) =>
    set(({ preview: { [id]: _, ...others } }) => ({
      preview: direction ? { ...others, [id]: direction } : others,
    })),
}));
