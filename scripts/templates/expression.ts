/** What a face does, each from 0 to 1; the gaze from -1 to 1 to the picture's right. */
export interface Expression {
  readonly smile: number;
  /** How far the mouth is open. */
  readonly open: number;
  readonly blink: number;
  readonly brows: number;
  readonly gaze: number;
}

export const smiling: Expression = { smile: 1, open: 0, blink: 0, brows: 0, gaze: 0 };
