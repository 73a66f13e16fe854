import { create } from 'zustand';

export type AppSurface = 'home' | 'editor';

interface AppSurfaceState {
  /** Null until the app root first shows. */
  readonly surface: AppSurface | null;
  setSurface(surface: AppSurface): void;
}

/** Tells code outside the app root which surface shows. Setting it moves nothing. */
export const AppSurfaceStore = create<AppSurfaceState>()((set) => ({
  surface: null,
  setSurface: (surface) => set({ surface }),
}));
