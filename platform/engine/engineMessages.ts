import type { BeautyOp, GameEvent } from '../../bridge/engine/kelvraNative';
import type { GameControls } from './drawing/game/gameLink';
import type { MissingParts } from './drawing/notDrawn';
import type { SoundCommand } from './drawing/sounds';
import type { Landmarks } from './tracking/trackingMessages';

/** What the page asks of the drawing worker. */
export type EngineRequest =
  | { readonly kind: 'beauty'; readonly ops: readonly BeautyOp[] }
  | { readonly kind: 'reshape'; readonly asset: unknown }
  | { readonly kind: 'open'; readonly file: Blob }
  | { readonly kind: 'game'; readonly call: GameCall }
  | EnginePicture;

/** The name of a control and what it takes. */
export type GameCall = {
  [Name in keyof GameControls]: readonly [Name, ...Parameters<GameControls[Name]>];
}[keyof GameControls];

export interface EnginePicture {
  readonly kind: 'picture';
  /** Counts the opened packages: the picture is drawn with the one that was newest then. */
  readonly order: number;
  readonly pixels: Uint8Array<ArrayBuffer>;
  readonly width: number;
  readonly height: number;
  readonly isMirrored: boolean;
  readonly isTracked: boolean;
  readonly isBeautySplit: boolean;
  readonly scale: number;
  readonly seconds: number;
}

export type EngineReply =
  /** The package, which can take its time. What it asks for is still to be prepared. */
  | { readonly kind: 'read' }
  | ({ readonly kind: 'opened' } & MissingParts)
  | { readonly kind: 'refused'; readonly reason: string }
  | EngineOutput
  | { readonly kind: 'failed'; readonly reason: string }
  /** The graphics are gone: nothing that was prepared draws any more. */
  | { readonly kind: 'lost' };

export interface EngineOutput extends MissingParts {
  readonly kind: 'drawn';
  readonly order: number;
  readonly pixels: Uint8Array<ArrayBuffer>;
  readonly width: number;
  readonly height: number;
  readonly landmarks: Landmarks | null;
  readonly sounds: readonly SoundCommand[];
  readonly hasGame: boolean;
  readonly gameEvents: readonly GameEvent[];
  readonly trackingMs: number;
  readonly drawingMs: number;
}
