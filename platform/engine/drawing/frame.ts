import type { Composite } from './composite';
import type { Surface } from './gl/surface';
import type { FaceReading } from './sight/faceReading';
import type { HandReading } from './sight/handReading';
import type { FaceSignals } from './signals/faceSignals';

/** One picture on its way through the filter, with all that is known of it. */
export interface Frame {
  readonly composite: Composite;
  /** The person as the camera sees them, before the filter's own layers. */
  readonly camera: Surface;
  /** Since the filter began. */
  readonly seconds: number;
  /** Since the picture before. */
  readonly step: number;
  /** What the filter is meant to be drawn at; the composite can be smaller. */
  readonly outputSize: { readonly width: number; readonly height: number };
  readonly face: FaceReading;
  readonly signals: FaceSignals;
  readonly hand: HandReading;
  readonly cutouts: Cutouts;
  readonly past: PastFrame;
}

/** Textures whose red is 1 on what they cut out; null until there is one. */
export interface Cutouts {
  readonly person: WebGLTexture | null;
  readonly hair: WebGLTexture | null;
  /** Red grows from the camera on over face and head, and is 1 beside them. */
  readonly depth: WebGLTexture | null;
}

/** The camera's picture and person mask of some frames ago; null until there are enough. */
export interface PastFrame {
  readonly picture: WebGLTexture | null;
  readonly person: WebGLTexture | null;
  readonly delay: number;
}

/** A part of the filter that draws on every picture. */
export interface Stage {
  draw(frame: Frame): void;
  dispose?(): void;
}

/** Why something of the filter is missing from the picture. */
export interface DrawingGap {
  /** Where in the manifest it stands. */
  readonly pointer: string;
  readonly reason: string;
  /** The filter itself is to blame: it fails or lacks a file here as on a phone. */
  readonly isBroken?: boolean;
}
