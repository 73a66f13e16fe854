/** What the drawing worker and its trackers tell each other. */

export type TrackerName = 'face' | 'person' | 'hand';

/** A picture to look at: RGBA, top row first. */
export interface TrackedPicture {
  readonly pixels: Uint8ClampedArray<ArrayBuffer>;
  readonly width: number;
  readonly height: number;
}

/** Points in fractions of the picture from its top left corner; depth at the scale of x. */
export type Landmarks = Float32Array<ArrayBuffer>;

export interface TrackedHand {
  /** 21 points of three numbers. */
  readonly points: Landmarks;
  readonly handedness: number;
  readonly confidence: number;
}

/** One byte a pixel, top row first: 255 on the person. */
export interface PersonMask {
  readonly pixels: Uint8Array<ArrayBuffer>;
  readonly width: number;
  readonly height: number;
}

export interface TrackerFindings {
  /** 478 points of three numbers. */
  readonly face: Landmarks;
  readonly person: PersonMask;
  readonly hand: TrackedHand;
}

export type TrackerReply<Name extends TrackerName = TrackerName> =
  | { readonly kind: 'ready' }
  | { readonly kind: 'found'; readonly finding: TrackerFindings[Name] | null; readonly ms: number }
  | { readonly kind: 'failed'; readonly reason: string };
