import { expect, test } from 'vitest';
import { clampFinite, finiteOr, vec3Or } from './json';
import { fileBaseName } from './paths';

test('ill-typed values read as the default', () => {
  expect(finiteOr('1', 7)).toBe(7);
  expect(finiteOr(Number.NaN, 7)).toBe(7);
  expect(vec3Or([1, 2], undefined)).toBeUndefined();
  expect(vec3Or([1, '2', 3], undefined)).toBeUndefined();
  expect(vec3Or([1, 2, 3], undefined)).toEqual([1, 2, 3]);
  expect([clampFinite(Number.NaN, 0, 2), clampFinite(5, 0, 2)]).toEqual([0, 2]);
});

test.each([
  ['assets/a.png', 'a.png'],
  ['C:\\x\\a.png', 'a.png'],
  ['a.png', 'a.png'],
])('the base name of %s is %s', (path, name) => {
  expect(fileBaseName(path)).toBe(name);
});
