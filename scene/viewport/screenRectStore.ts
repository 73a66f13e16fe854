import { create } from 'zustand';

/** In CSS px, from the top left corner of the viewport. */
export interface ScreenRect {
  readonly x: number;
  readonly y: number;
  readonly width: number;
  readonly height: number;
  readonly visible: boolean;
}

interface ScreenRectState {
  /** The selected model; none while it can't be seen. */
  readonly rect: ScreenRect | null;
  /** Where the reference face stands. */
  readonly faceRect: ScreenRect | null;
  setRect(rect: ScreenRect | null): void;
  setFaceRect(rect: ScreenRect | null): void;
}

const ifVisible = (rect: ScreenRect | null) => (rect?.visible ? rect : null);

export const useScreenRectStore = create<ScreenRectState>()((set) => ({
  rect: null,
  faceRect: null,
  setRect: (rect) => set({ rect: ifVisible(rect) }),
  setFaceRect: (rect) => set({ faceRect: ifVisible(rect) }),
}));
