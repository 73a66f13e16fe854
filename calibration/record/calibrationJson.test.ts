/*
 * Checks both directions between an object's placement and its calibration: what is written from a
 * placed object, and what a matrix read back does to one. Bad input must return false and leave
 * the object as it was. The last table covers the names of exported files.
 */
import { Group, Matrix4, Object3D } from 'three';
import { expect, test } from 'vitest';
import {
  applyCalibration,
  footCalibrationFromObject,
  wristCalibrationFromObject,
} from './calibrationJson';
import { calibrationFileName } from './exportCalibration';

const identity = [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1];

test('a placement is written column by column, with the numbers that build it again', () => {
  const shoe = new Object3D();
  shoe.position.set(0.0000004, -0.0000004, 0.1234567);
  shoe.rotation.set(0, 0, Math.PI / 2);
  shoe.scale.set(2, 3, 4);
  const foot = footCalibrationFromObject(shoe, 'Runner.glb');
  // The quarter turn about Z takes X to Y and Y to -X, so the scales 2 and 3 land in the first two
  // columns as 2 and -3. The tiny offsets round to a plain 0, as toEqual tells 0 from -0.
  expect(foot.matrix).toEqual([0, 2, 0, 0, -3, 0, 0, 0, 0, 0, 4, 0, 0, 0, 0.123457, 1]);
  expect(foot.trs).toEqual({
    translationMetres: [0, 0, 0.12346],
    rotationEulerDegrees: [0, 0, 90],
    scale: [2, 3, 4],
  });
  expect(Object.keys(foot)).toEqual([
    'matrix',
    'trs',
    'footFrame',
    'matrixConvention',
    'units',
    'shoeAsset',
  ]);
  const wrist = wristCalibrationFromObject(shoe, '');
  // The wrist's numbers aren't rounded, so the same offsets survive here. An empty asset name
  // leaves its member out.
  expect(wrist.matrix.slice(12)).toEqual([0.0000004, -0.0000004, 0.1234567, 1]);
  expect(wrist).not.toHaveProperty('watchAsset');
});

test('a quarter turn about Y puts the whole rest of the turn into X', () => {
  const shoe = new Object3D();
  shoe.rotation.set(0.3, Math.PI / 2, 0.2);
  const [x, y, z] = footCalibrationFromObject(shoe).trs.rotationEulerDegrees;
  // With Y at 90 degrees, X and Z turn about the same line, so only their sum is known: 0.3 + 0.2
  // radians, about 28.648 degrees, given to X.
  expect([y, z]).toEqual([90, 0]);
  expect(x).toBeCloseTo(((0.3 + 0.2) * 180) / Math.PI, 3);
});

test('a mirrored placement stays mirrored, and a sheared one loses its shear', () => {
  const shoe = new Group();
  // Its determinant is negative, which decomposing expresses as a negative x scale.
  const mirrored = [-2, 0, 0, 0, 0, 2, 0, 0, 0, 0, 2, 0, 1, 2, 3, 1];
  expect(applyCalibration(shoe, { matrix: mirrored })).toBe(true);
  expect(footCalibrationFromObject(shoe)).toMatchObject({
    matrix: mirrored,
    trs: { scale: [-2, 2, 2], translationMetres: [1, 2, 3] },
  });

  // The second column leans by 0.5 towards X. Position, rotation and scale can't hold that, so the
  // columns written back stand at right angles.
  const sheared = [1, 0, 0, 0, 0.5, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1];
  expect(applyCalibration(shoe, { matrix: sheared })).toBe(true);
  const [a, b, c] = [0, 4, 8].map((column) => {
    const { elements } = new Matrix4().fromArray(footCalibrationFromObject(shoe).matrix);
    return elements.slice(column, column + 3);
  }) as [number[], number[], number[]];
  const dot = (p: number[], q: number[]) => p.reduce((sum, value, i) => sum + value * q[i]!, 0);
  for (const product of [dot(a, b), dot(b, c), dot(a, c)]) expect(product).toBeCloseTo(0, 5);
});

test('what places nothing is refused, and the placement stays', () => {
  const shoe = new Group();
  shoe.position.x = 5;
  // The string has length 16 but is no array, 1e999 parses to Infinity, and in the last matrix the
  // second column is twice the first, which leaves no volume.
  const refused: unknown[] = [
    null,
    [],
    {},
    { matrix: '1'.repeat(16) },
    { matrix: identity.slice(1) },
    { matrix: [...identity, 0] },
    { matrix: identity.with(3, '1' as never) },
    JSON.parse(`{"matrix":[1e999,${identity.slice(1)}]}`),
    { matrix: Array(16).fill(0) },
    { matrix: identity.with(10, 0) },
    { matrix: [1, 2, 3, 0, 2, 4, 6, 0, 0, 0, 1, 0, 0, 0, 0, 1] },
  ];
  for (const file of refused) expect(applyCalibration(shoe, file)).toBe(false);
  expect(shoe.position.x).toBe(5);
  // A model in micrometres is small, but not flat.
  const tiny = identity.map((value, i) => (i < 12 ? value * 1e-6 : value));
  expect(applyCalibration(shoe, { matrix: tiny })).toBe(true);
});

// The ending needs a character after its dot, so "odd." keeps its name, while ".glb" is all ending
// and falls back.
test.each([
  ['Runner.left.glb', 'Runner.left'],
  ['boot.GLB', 'boot'],
  ['shoe', 'shoe'],
  ['odd.', 'odd.'],
  ['.glb', 'watch'],
  ['', 'watch'],
])('the calibration of "%s" is named "%s"', (asset, name) => {
  expect(calibrationFileName(asset, 'watch')).toBe(`${name}.calibration.json`);
});
