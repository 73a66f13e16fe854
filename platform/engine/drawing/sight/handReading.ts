import type { Landmarks, TrackedHand } from '../../tracking/trackingMessages';

/** What the filter knows of a hand. Its points stay where they were when it is lost. */
export class HandReading {
  isTracked = false;
  readonly points: Landmarks = new Float32Array(21 * 3);
  handedness = 0;
  confidence = 0;

  update(hand: TrackedHand | null): void {
    this.isTracked = hand !== null;
    this.handedness = hand?.handedness ?? 0;
    this.confidence = hand?.confidence ?? 0;
    if (hand) this.points.set(hand.points);
  }
}
