/** Everything runs from 0 to 1, the gaze from -1 to 1 to the right and down. */
export interface Expression {
  readonly blink: number;
  readonly smile: number;
  /** How far the mouth is open. */
  readonly open: number;
  readonly brows: number;
  readonly gaze: readonly [number, number];
}

/** -1 on the left of the picture, 1 on its right. */
export type Side = -1 | 1;
export const sides: readonly Side[] = [-1, 1];
