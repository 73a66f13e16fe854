/*
 * Checks the path from a received take through the store's playback to the weights of the morphs.
 * The tests share one store, and a fresh clip is set before each of them.
 */
import { beforeEach, expect, test } from 'vitest';
import { mapBlendshapeWeights, readMorphBindings } from '../../rig/morphBindings';
import { readBlendshapeTake } from './blendshapeClip';
import { useBlendshapeClipStore } from './blendshapeClipStore';

const names = ['jawOpen', 'eyeBlinkLeft'];
/**
 * The middle frame has no second score, which counts as 0. The first frame starts at 0.5, so time
 * 0 lies before it.
 */
const frames = [
  { t: 0.5, v: [0.2, 1] },
  { t: 1.5, v: [0.6] },
  { t: 2.5, v: [1, 0] },
];
const { getState, setState } = useBlendshapeClipStore;

// Resets time, playing, scores and ranges, but leaves pins, drive mode and weights as they were.
beforeEach(() => getState().setClip({ names, frames, duration: 2.5 }));

test('scores lie between the frames around the time', () => {
  expect(getState().scores).toEqual({ jawOpen: 0.2, eyeBlinkLeft: 1 });
  // Halfway between 0.5 and 1.5: jawOpen goes from 0.2 to 0.6 and gives 0.4, eyeBlinkLeft from 1
  // to 0 gives 0.5.
  getState().seek(1);
  expect(getState().scores.jawOpen).toBeCloseTo(0.4);
  expect(getState().scores.eyeBlinkLeft).toBeCloseTo(0.5);
  getState().seek(99);
  expect([getState().currentTime, getState().scores.jawOpen]).toEqual([2.5, 1]);
  expect(getState().ranges).toEqual({
    jawOpen: { min: 0.2, max: 1 },
    eyeBlinkLeft: { min: 0, max: 1 },
  });
});

test('what a device sends is read as a take, however damaged', () => {
  // Only the third frame has both a finite time and a list of scores; its unreadable score becomes
  // 0.
  const damaged = [null, { t: 'soon', v: [] }, { t: 0.5, v: ['much', 1] }, { t: 1 }];
  expect(readBlendshapeTake({ names: ['jawOpen', {}], frames: damaged })).toEqual({
    names: ['jawOpen', ''],
    frames: [{ t: 0.5, v: [0, 1] }],
    duration: 0.5,
  });
  for (const none of [null, { names, frames: [{}] }, { frames }]) {
    expect(readBlendshapeTake(none)).toBeUndefined();
  }
});

test('a take starts over at its end, dropping what went beyond', () => {
  // Not playing yet, so this tick does nothing.
  getState().tick(1);
  expect(getState().currentTime).toBe(0);
  getState().setPlaying(true);
  getState().tick(2);
  // 2 + 2 passes the end at 2.5, so the time becomes 0, not 1.5.
  getState().tick(2);
  expect([getState().currentTime, getState().playing]).toEqual([0, true]);
});

test('equal weights leave the published ones untouched', () => {
  setState({ resolvedWeights: {} });
  getState().publishResolvedWeights({ Smile: 0.5 });
  const kept = getState().resolvedWeights;
  // Off by 0.0005, under the tolerance of 0.001.
  getState().publishResolvedWeights({ Smile: 0.5005 });
  expect(getState().resolvedWeights).toBe(kept);
  getState().publishResolvedWeights({ Smile: 0.5, Jaw: 0 });
  expect(getState().resolvedWeights).toEqual({ Smile: 0.5, Jaw: 0 });
});

test('morphs follow their bindings, else the score of their own name', () => {
  const scores = { mouthSmileLeft: 0.8, mouthSmileRight: 0.4, jawOpen: 0.7, neutral: 1 };
  const bindings = readMorphBindings({
    Smile: [
      { source: 'mouthSmileLeft', weight: 0.5 },
      { source: 'mouthSmileRight', weight: 0.5 },
    ],
    Wide: [{ source: 'jaw_open', weight: 2 }, 7],
    Idle: ['tongueOut'],
    JawOpen: 'no list',
  });
  // Smile gets the larger product, 0.4, not the sum; Wide is capped from 1.4 to 1.
  const morphs = ['Smile', 'Wide', 'Idle', 'Jaw_Open', 'Neutral', 'constructor'];
  expect(mapBlendshapeWeights(morphs, scores, bindings)).toEqual([0.4, 1, 0, 0.7, 0, 0]);
});
