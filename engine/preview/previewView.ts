import type { GameEvent } from '../../bridge/engine/kelvraNative';
import { engineFrameHeight, engineFrameWidth } from '../driver/nativePreviewDriver';
import type { FrameSize } from '../useEnginePreview';

export type PreviewPhase = 'checking' | 'absent' | 'idle' | 'starting' | 'running' | 'error';

export interface RebuildStage {
  readonly label: string;
  /** 0 to 1. */
  readonly fraction: number;
}

/** What the preview panel shows. */
export interface PreviewView {
  readonly phase: PreviewPhase;
  /** Until then, the canvas still holds the last picture of the run before. */
  readonly hasPicture: boolean;
  /** Also set while running: a preview without face models works, and says so. */
  readonly error: string;
  /** The engine's renderer, once known. */
  readonly status: string;
  readonly mirror: boolean;
  readonly rebuild: RebuildStage | null;
  /** The engine's frame at the realtime quality. */
  readonly frame: FrameSize;
  /** False when the engine can't warp faces in 2D; null until it was asked. */
  readonly supportsReshape2d: boolean | null;
  /** Counts the canvases: one whose graphics context is lost can't be drawn on again. */
  readonly canvasNumber: number;
  /** Null while the filter runs no game. */
  readonly gameEvents: readonly GameEvent[] | null;
}

export const initialPreviewView: PreviewView = {
  phase: 'checking',
  hasPicture: false,
  error: '',
  status: '',
  mirror: true,
  rebuild: null,
  frame: { width: engineFrameWidth, height: engineFrameHeight },
  supportsReshape2d: null,
  canvasNumber: 1,
  gameEvents: null,
};
