/*
 * Checks the camera arithmetic with plain numbers and a three.js camera, without a canvas. The
 * expected figures depend on the reference face's box and on the framing constants.
 */
import { Box3, PerspectiveCamera, Vector3 } from 'three';
import { expect, test } from 'vitest';
import { axisViewCamera, faceFitCamera, lightsCamera, sceneFitCamera } from './faceFraming';

const rounded = (numbers: readonly number[]) => numbers.map((value) => Number(value.toFixed(3)));

test('the face fills its share of a wide and of a narrow view', () => {
  // At aspect 1 the height decides: 33.126 less the centre's 2.575 is 30.551. At 0.5 the width
  // does, with 53.565.
  expect(rounded(faceFitCamera(50, 1).position)).toEqual([0, -0.571, 33.126]);
  expect(rounded(faceFitCamera(50, 0.5).position)).toEqual([0, -0.571, 56.14]);
});

test('models that stand out of the face are framed with it; others leave the view to the face', () => {
  const box = (min: [number, number, number], max: [number, number, number]) =>
    new Box3(new Vector3(...min), new Vector3(...max));
  // An empty box has infinite bounds, so it must be caught before any arithmetic.
  expect(sceneFitCamera(new Box3(), 50, 1)).toEqual(faceFitCamera(50, 1));
  expect(sceneFitCamera(box([-1, 0, 7], [1, 4, 9]), 50, 1)).toEqual(faceFitCamera(50, 1));

  const outsized = [box([-8, 6, -8], [8, 25, 8]), box([-30, -2, 0], [-10, 3, 5])];
  for (const [index, models] of outsized.entries()) {
    for (const aspect of [0.6, 2]) {
      const { position, target } = sceneFitCamera(models, 50, aspect);
      const camera = new PerspectiveCamera(50, aspect);
      camera.position.set(...position);
      camera.lookAt(...target);
      // project() reads the inverse world matrix, which is stale until this call.
      camera.updateMatrixWorld();
      // The last point lies at the lower edge of the face.
      for (const corner of [models.min, models.max, new Vector3(0, -9.4, 4.3)]) {
        const { x, y } = corner.clone().project(camera);
        // The view's edge is at 1, so this demands a margin.
        expect(Math.max(Math.abs(x), Math.abs(y)), `${index} ${aspect}`).toBeLessThan(0.95);
      }
    }
  }
});

test('views along an axis leave room above the head, but not from above', () => {
  const { position, target } = axisViewCamera('front', 1);
  expect(rounded(position)).toEqual([0, 5.082, 182.414]);
  expect(rounded(target)).toEqual([0, 5.082, 2.575]);
  // No lift here: -0.571 + 179.839 = 179.268.
  expect(rounded(axisViewCamera('top', 1).position)).toEqual([0, 179.268, 2.575]);
});

test('the camera steps back for the lights, and never comes nearer for them', () => {
  const beside = { position: [30, 0, 0], target: [0, 0, 0] } as const;
  // The half angle is 25°, and 24 / sin 25° = 56.789.
  expect(rounded(lightsCamera(50, 2, beside).position)).toEqual([56.789, 0, 0]);
  const far = { ...beside, position: [90, 0, 0] } as const;
  expect(lightsCamera(50, 2, far).position).toEqual([90, 0, 0]);
});
