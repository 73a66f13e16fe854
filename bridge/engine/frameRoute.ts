import type { CoreFunctions, FrameSize } from './engineLibrary';
import type { EngineLoopOptions, EngineRoute } from './kelvraNative';
import type { StageTimes } from './loopStats';
import type { SourceElement, SourceGeometry } from './sourceGeometry';

/** One way of bringing pictures from the source through the engine to the canvas. */
export interface FrameRoute {
  readonly path: EngineRoute;
  /**
   * Brings one picture on its way; gives true when one was painted. Without `toCanvas` the engine
   * presents by itself, and nothing is read back. Throws when the engine can't render.
   */
  draw(picture: SourcePicture, times: StageTimes, toCanvas: boolean): boolean;
  /** Grabbed from the source, but not painted yet. */
  readonly picturesUnderWay: number;
  clear(): void;
  dispose(): void;
}

export interface SourcePicture extends SourceGeometry {
  readonly source: SourceElement;
  readonly sourceSize: FrameSize;
  /** Seconds. */
  readonly mediaTime: number;
}

export interface LoopFrame extends Pick<EngineLoopOptions, 'mirror' | 'infer'> {
  readonly width: number;
  readonly height: number;
}

/** Why a running loop has painted nothing yet. */
export interface NoFrameCounters {
  notReady: number;
  noFrame: number;
  noOutput: number;
  lastQueued: number;
  lastGot: number;
}

export function renderFailure(core: CoreFunctions): Error {
  return new Error(core.kelvra_last_error() || 'native render failed');
}

/** A picture without tracking is better than none. */
export function ignoreFailure(work: () => unknown): void {
  try {
    work();
  } catch {
    // The frame is drawn all the same.
  }
}
