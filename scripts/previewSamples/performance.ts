import type { Expression } from '../templates/expression';
import type { HeadPose } from '../templates/portrait';

interface Performance {
  readonly pose: HeadPose;
  readonly expression: Expression;
}

export const framesPerSecond = 30;
export const frameCount = 8 * framesPerSecond;

/**
 * From when to when the eyes are shut; the first time for longer, as some filters wait for that, and
 * a slow computer's preview sees few pictures of it. They are open again at 2 s, where a short clip's
 * poster is taken.
 */
const blinks = [
  [0.8, 1.65],
  [3.3, 3.3],
  [5.2, 5.2],
  [7.3, 7.3],
] as const;
/** Short enough for the other blinks not to count as long. */
const lidSeconds = 0.1;

/** What the face does at a frame; the end joins the start. */
export function poseAt(frame: number): Performance {
  const seconds = frame / framesPerSecond;
  const turn = (frame / frameCount) * Math.PI * 2;
  return {
    pose: {
      turn: 15 * Math.sin(turn) + 2 * Math.sin(turn * 3),
      nod: 4 * Math.sin(turn * 2 + 0.8),
      tilt: 3.5 * Math.sin(turn - 0.5),
    },
    expression: {
      blink: Math.max(
        ...blinks.map(([from, to]) =>
          bump(seconds, Math.min(Math.max(seconds, from), to), lidSeconds),
        ),
      ),
      smile: 0.45 + 0.55 * bump(seconds, 2.6, 1.7),
      open:
        0.55 * bump(seconds, 5.9, 0.45) +
        0.35 * bump(seconds, 5, 0.32) +
        0.25 * bump(seconds, 2.7, 1.2),
      brows: bump(seconds, 5.6, 0.9),
      gaze: -0.5 * Math.sin(turn),
    },
  };
}

export const photo: Performance = {
  pose: { turn: -5, nod: 1, tilt: -2 },
  expression: { blink: 0, smile: 1, open: 0.2, brows: 0.2, gaze: 0.1 },
};

/** Rises to 1 at `peak` and is 0 again `reach` seconds to both sides of it. */
function bump(seconds: number, peak: number, reach: number): number {
  const distance = Math.abs(seconds - peak) / reach;
  return distance >= 1 ? 0 : 0.5 + 0.5 * Math.cos(distance * Math.PI);
}
