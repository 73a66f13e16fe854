/*
 * Runs the signal readers on landmarks of sample faces, from the packed bytes through the head
 * pose to the values read. Faces are compared with each other rather than with exact levels, so
 * the measures may be tuned a little without breaking the tests.
 */
import { expect, test } from 'vitest';
import { findHeadPose } from '../sight/headPose';
import { FaceSignals } from './faceSignals';
import sampleFaces from './testing/sampleFaces.json';

/** Landmarks as they were found in frames of the sample clip, in 20,000ths of a picture of 360 × 640. */
function signalsOf(face: keyof typeof sampleFaces): FaceSignals {
  const bytes = Buffer.from(sampleFaces[face], 'base64');
  // Two bytes make one signed number: 10,000 becomes 0.5.
  const points = Float32Array.from({ length: 1434 }, (_, at) => bytes.readInt16LE(at * 2) / 20_000);
  const signals = new FaceSignals();
  signals.update(findHeadPose(points, 360, 640));
  return signals;
}

const faces = Object.keys(sampleFaces) as (keyof typeof sampleFaces)[];

test.each([
  ['blinkLeft', 'blinking'],
  ['eyeBlinkRight', 'blinking'],
  ['mouthSmileLeft', 'smiling'],
  ['jawOpen', 'mouth open, brows up'],
  ['browInnerUp', 'mouth open, brows up'],
] as const)('%s is strongest on the face that is %s', (signal, expected) => {
  const values = faces.map((face) => [face, signalsOf(face).read(signal)] as const);
  const [strongest, next] = values.sort(([, one], [, other]) => other - one);
  expect(strongest![0]).toBe(expected);
  // The margin keeps a near tie from passing: a strongest face at 0.8 needs the next one under
  // 0.7.
  expect(strongest![1] - next![1]).toBeGreaterThan(0.1);
});

test('signals that no phone feeds read their constant, and a lost face reads nothing', () => {
  const signals = signalsOf('blinking');
  expect(['headYaw', 'faceScale', 'cheekPuff'].map((name) => signals.read(name))).toEqual([
    0.5, 0, 0,
  ]);
  // Without a face, `blinkLeft` falls back to 0, while the other two tell that it is gone.
  signals.update(null);
  expect(['blinkLeft', 'faceLost', 'faceFound'].map((name) => signals.read(name))).toEqual([
    0, 1, 0,
  ]);
});
