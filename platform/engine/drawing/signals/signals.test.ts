/*
 * Feeds made-up signals to a `TriggerDrive` and checks its value over time. Most cases go through
 * `play`, which keeps one drive across all parts of a case, so holds, rests and toggles carry over
 * from part to part. The last test makes its own drives, because it needs far longer steps.
 */
import { expect, test } from 'vitest';
import type { FaceSignals } from './faceSignals';
import { TriggerDrive } from './triggerDrive';

/** Plays a face, one step of 20 ms after the other, and gives the drive's value at the end of each part. */
function play(
  trigger: object,
  ...parts: readonly (readonly [ms: number, signals: Readonly<Record<string, number>>])[]
): number[] {
  // With no attack or release time the value jumps to its target in one step. The case's own
  // settings come last and can override this.
  const drive = new TriggerDrive({ binding: 'event', attackMs: 0, releaseMs: 0, ...trigger });
  return parts.map(([ms, values]) => {
    // A signal that a part doesn't list reads 0, so an empty part is a face at rest.
    const signals = { read: (name: string) => values[name] ?? 0 } as FaceSignals;
    for (let at = 0; at < ms; at += 20) drive.update(signals, 0.02);
    // Rounding hides the error of summed steps. With a delay of 100 ms and an attack of 400 ms,
    // the gesture completes at 20 ms and the move begins at 120 ms; ten steps of 0.05 then give
    // 0.5 at 300 ms.
    return Math.round(drive.value * 100) / 100;
  });
}

const shut = { blinkLeft: 1, blinkRight: 1 };
const open = {};
/**
 * The open eye's 0.1 must stay under the off threshold, or the wink would count as a blink.
 */
const leftWink = { blinkLeft: 0.9, blinkRight: 0.1 };

// In the case with a rest of 1000 ms, the first hold fires at 120 ms. The 60 ms blink is too short
// for the hold of 100 ms, and the last one completes at 1160 ms, 1040 ms after the first, so it
// toggles back to 0.
test.each([
  [
    'a natural blink is no long one',
    { gesture: 'longBlink' },
    [
      [140, shut],
      [600, open],
    ],
    [0, 0],
  ],
  [
    'a long blink toggles',
    { gesture: 'longBlink' },
    [
      [500, shut],
      [900, open],
      [500, shut],
    ],
    [1, 1, 0],
  ],
  [
    'it fires once however long it is held, and rests afterwards',
    { gesture: 'longBlink', holdMs: 100, refractoryMs: 1000 },
    [
      [900, shut],
      [40, open],
      [60, shut],
      [40, open],
      [140, shut],
    ],
    [1, 1, 1, 1, 0],
  ],
  [
    'a wink is one eye alone',
    { gesture: 'wink', holdMs: 0 },
    [
      [200, shut],
      [200, open],
      [40, leftWink],
    ],
    [0, 0, 1],
  ],
  [
    'and the right one is another',
    { gesture: 'wink', holdMs: 0, eye: 'right' },
    [[200, leftWink]],
    [0],
  ],
  [
    'two quick blinks count, two slow ones do not',
    { gesture: 'doubleBlink' },
    [
      [100, shut],
      [900, open],
      [100, shut],
      [200, open],
      [100, shut],
      [20, open],
    ],
    [0, 0, 0, 0, 0, 1],
  ],
  [
    'momentary lasts as long as the gesture',
    { gesture: 'raw', signal: 'jawOpen', mode: 'momentary', holdMs: 0 },
    [
      [100, { jawOpen: 0.7 }],
      [100, { jawOpen: 0.5 }],
      [100, { jawOpen: 0.2 }],
    ],
    [1, 1, 0],
  ],
  [
    'ping-pong comes back by itself',
    { gesture: 'raw', signal: 'jawOpen', mode: 'pingPong', holdMs: 200 },
    [
      [100, { jawOpen: 1 }],
      [300, open],
    ],
    [1, 0],
  ],
  [
    'one shot stays, and a transition takes its time',
    { gesture: 'raw', signal: 'jawOpen', mode: 'oneshot', holdMs: 0, delayMs: 100, attackMs: 400 },
    [
      [100, { jawOpen: 1 }],
      [200, open],
      [600, { jawOpen: 1 }],
    ],
    [0, 0.5, 1],
  ],
  [
    'a continuous binding scrubs through its range',
    { binding: 'continuous', signal: 'jawOpen', smoothing: 0 },
    [
      [20, { jawOpen: 0.15 }],
      [20, { jawOpen: 0.475 }],
      [20, { jawOpen: 0.9 }],
    ],
    [0, 0.5, 1],
  ],
] as const)('%s', (_, trigger, parts, expected) => {
  expect(play(trigger, ...parts)).toEqual(expected);
});

test('a hold counts by the time that has passed, however few pictures show it', () => {
  const values = [1, 2].map((picturesShut) => {
    const drive = new TriggerDrive({ binding: 'event', gesture: 'longBlink', attackMs: 0 });
    for (let picture = 0; picture < 4; picture += 1) {
      // Pictures are 300 ms apart. Shut in one picture, the eyes count as closed for 150 ms while
      // on, which is too short; shut in two, they reach 450 ms and the gesture fires.
      const isShut = picture > 0 && picture <= picturesShut;
      drive.update({ read: () => (isShut ? 1 : 0) } as unknown as FaceSignals, 0.3);
    }
    return drive.value;
  });
  expect(values).toEqual([0, 1]);
});
