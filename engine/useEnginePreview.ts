import { create } from 'zustand';
import { isSameJson } from '../base/json';
import type { EngineLoopStats } from '../bridge/engine/kelvraNative';
import type { BeautyState } from '../face/beauty/beautyState';
import type { CapturePreview } from './previewCapture';

export interface FrameSize {
  readonly width: number;
  readonly height: number;
}

type Release = () => void;
type ReloadPreview = () => Promise<void>;
type StartPreview = () => Promise<void>;
type StopPreview = () => void;
type ApplyBeauty = (state: BeautyState) => void;
/** Takes the asset's JSON text, "" for none. */
type ApplyReshape2dAsset = (json: string) => void;

export interface EnginePreviewState {
  /** True while `reload` is registered. */
  readonly running: boolean;
  /** Rebuilds the running preview from the current project; fails with the engine's message. */
  readonly reload: ReloadPreview | null;
  readonly start: StartPreview | null;
  readonly stop: StopPreview | null;
  /** Registered while the panel is there; refuses when the preview is not running. */
  readonly capture: CapturePreview | null;
  readonly applyBeauty: ApplyBeauty | null;
  readonly applyReshape2dAsset: ApplyReshape2dAsset | null;
  /** Edits wait: the author paints, and the preview's rebuilds would hold up the strokes. */
  readonly isHeld: boolean;
  /** The floating preview window is open. */
  readonly windowOpen: boolean;
  /** Of the last successful run to a destination, in milliseconds since the epoch; 0 for none. */
  readonly lastRunAt: number;
  /** Size of the source's frames. The preview panel leaves it empty. */
  readonly frameSize: FrameSize | null;
  readonly renderSize: FrameSize | null;
  readonly stats: EngineLoopStats | null;
  /**
   * What the preview engine leaves out of the filter, by the names of the layer stack. Null while
   * nothing runs, and with the engine that phones have, which draws everything.
   */
  readonly notDrawn: readonly string[] | null;
  /** What no engine can draw, for it fails or lacks a file: by name, with the reason. */
  readonly broken: readonly string[];
}

export interface EnginePreviewActions {
  register(reload: ReloadPreview): void;
  unregister(): void;
  registerControls(start: StartPreview, stop: StopPreview): Release;
  registerCapture(capture: CapturePreview): Release;
  registerBeauty(applyBeauty: ApplyBeauty): Release;
  registerReshape2d(applyReshape2dAsset: ApplyReshape2dAsset): Release;
  setRenderSize(width: number, height: number): void;
  setFrameSize(width: number, height: number): void;
  setStats(stats: EngineLoopStats): void;
  setNotDrawn(names: readonly string[] | null, broken?: readonly string[]): void;
  setHeld(isHeld: boolean): void;
  setWindowOpen(isOpen: boolean): void;
  /** `at` is when the run began: what was edited since may have missed it. */
  markRun(at?: number): void;
}

type Slot = 'capture' | 'applyBeauty' | 'applyReshape2dAsset';

/**
 * The only way to the running engine preview, whose panel fills the slots. Look a function up when it
 * is called: every start brings new ones.
 */
export const useEnginePreview = create<EnginePreviewState & EnginePreviewActions>()((set, get) => {
  /** A release leaves a newer registration alone. */
  const fill = <Name extends Slot>(slot: Name, value: EnginePreviewState[Name]): Release => {
    set({ [slot]: value });
    return () => {
      if (get()[slot] === value) set({ [slot]: null });
    };
  };
  const setSize = (name: 'renderSize' | 'frameSize', width: number, height: number) => {
    const { [name]: size } = get();
    if (!(width > 0 && height > 0)) return;
    if (size?.width === width && size.height === height) return;
    set({ [name]: { width, height } });
  };

  return {
    running: false,
    reload: null,
    start: null,
    stop: null,
    capture: null,
    applyBeauty: null,
    applyReshape2dAsset: null,
    isHeld: false,
    windowOpen: false,
    lastRunAt: 0,
    frameSize: null,
    renderSize: null,
    stats: null,
    notDrawn: null,
    broken: [],

    register: (reload) => set({ running: true, reload }),
    unregister: () =>
      set({ running: false, reload: null, stats: null, notDrawn: null, broken: [] }),
    registerControls: (start, stop) => {
      set({ start, stop });
      return () => {
        if (get().start === start) set({ start: null, stop: null });
      };
    },
    registerCapture: (capture) => fill('capture', capture),
    registerBeauty: (applyBeauty) => fill('applyBeauty', applyBeauty),
    registerReshape2d: (applyReshape2dAsset) => fill('applyReshape2dAsset', applyReshape2dAsset),

    setRenderSize: (width, height) => setSize('renderSize', width, height),
    setFrameSize: (width, height) => setSize('frameSize', width, height),
    setStats: (stats) => set({ stats }),
    setNotDrawn: (notDrawn, broken = []) => {
      const known = get();
      // Asked for again and again, it is mostly the same.
      if (!isSameJson([notDrawn, broken], [known.notDrawn, known.broken]))
        set({ notDrawn, broken });
    },
    setHeld: (isHeld) => set({ isHeld }),
    setWindowOpen: (windowOpen) => set({ windowOpen }),
    markRun: (at = Date.now()) => set({ lastRunAt: at }),
  };
});

export const brokenPartsText = (broken: readonly string[]) => `Doesn’t run: ${broken.join(', ')}`;
