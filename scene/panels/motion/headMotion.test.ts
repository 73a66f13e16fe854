/*
 * Checks the head movement's formulas against themselves and against known points, then how the
 * store moves through a cycle. The velocities are compared with a slope measured between two close
 * poses, so a changed path needs a matching derivative.
 */
import { expect, test } from 'vitest';
import { headMotionPresets, headMotionSample } from './headMotion';
import { useMotionPreviewStore } from './motionPreviewStore';

test.each(headMotionPresets)('$label moves as fast as its velocities say', ({ id }) => {
  // The step is in seconds, so progress grows by step times speed and dividing by step gives
  // change a second. At 0.137 sine and cosine are both non-zero, and the point lies well inside
  // the range that headMotionSample clamps to.
  const [progress, speed, step] = [0.137, 0.8, 1e-6];
  const pose = headMotionSample(id, progress, 12, 0.5, speed);
  const next = headMotionSample(id, progress + step * speed, 12, 0.5, speed);
  for (const axis of [0, 1, 2] as const) {
    const [turn, move] = [next.rotation, next.position].map((end, i) => {
      const start = i === 0 ? pose.rotation : pose.position;
      return (end[axis] - start[axis]) / step;
    });
    expect(turn).toBeCloseTo(pose.angularVelocity[axis], 2);
    expect(move).toBeCloseTo(pose.velocity[axis], 2);
  }
});

test('a shake turns the head fully at a quarter of its cycle', () => {
  // A quarter of the cycle is an angle of 90°, where the sine is 1: yaw is the full amplitude of
  // 12 and the sideways offset the full sway of 0.5.
  const { rotation, position } = headMotionSample('headShake', 0.25, 12, 0.5, 0.8);
  expect([rotation, position]).toEqual([
    [0, 12, 0],
    [0.5, 0, 0],
  ]);
});

test('the cycle wraps and stands still while the simulation is off', () => {
  const { getState } = useMotionPreviewStore;
  getState().setProgress(0.95);
  // Nothing is playing yet, so a whole second changes nothing.
  expect(getState().advance(1)).toBe(0.95);
  getState().togglePlay();
  // At the store's initial speed of 0.8 this time is a tenth of a cycle: 0.95 + 0.1 = 1.05, which
  // wraps to 0.05.
  expect(getState().advance(0.1 / 0.8)).toBeCloseTo(0.05);
  getState().setEnabled(false);
  expect(getState().playing).toBe(false);
});
