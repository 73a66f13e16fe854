import { expect, test } from 'vitest';
import { axisViewCamera, faceFitCamera, lightsCamera } from './faceFraming';

const rounded = (numbers: readonly number[]) => numbers.map((value) => Number(value.toFixed(3)));

test('the face fills its share of a wide and of a narrow view', () => {
  expect(rounded(faceFitCamera(50, 1).position)).toEqual([0, -0.571, 33.126]);
  expect(rounded(faceFitCamera(50, 0.5).position)).toEqual([0, -0.571, 56.14]);
});

test('views along an axis leave room above the head, but not from above', () => {
  const { position, target } = axisViewCamera('front', 1);
  expect(rounded(position)).toEqual([0, 5.082, 182.414]);
  expect(rounded(target)).toEqual([0, 5.082, 2.575]);
  expect(rounded(axisViewCamera('top', 1).position)).toEqual([0, 179.268, 2.575]);
});

test('the camera steps back for the lights, and never comes nearer for them', () => {
  const beside = { position: [30, 0, 0], target: [0, 0, 0] } as const;
  expect(rounded(lightsCamera(50, 2, beside).position)).toEqual([56.789, 0, 0]);
  const far = { ...beside, position: [90, 0, 0] } as const;
  expect(lightsCamera(50, 2, far).position).toEqual([90, 0, 0]);
});
