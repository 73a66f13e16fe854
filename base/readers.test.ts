/*
 * Checks the small readers that turn untyped or foreign input into something usable: JSON values,
 * paths and errors of the file system.
 */
import { expect, test } from 'vitest';
import { fileFailure } from './fileFailure';
import { clampFinite, finiteOr, stringOr, vec3Or } from './json';
import { fileBaseName } from './paths';

test('ill-typed values read as the default', () => {
  expect(finiteOr('1', 7)).toBe(7);
  expect(finiteOr(Number.NaN, 7)).toBe(7);
  // An `undefined` that is passed explicitly comes back as it is; only leaving it out gives the
  // empty string.
  expect([stringOr(1), stringOr(1, undefined), stringOr(1, null)]).toEqual(['', undefined, null]);
  expect(vec3Or([1, 2], undefined)).toBeUndefined();
  expect(vec3Or([1, '2', 3], undefined)).toBeUndefined();
  expect(vec3Or([1, 2, 3], undefined)).toEqual([1, 2, 3]);
  // NaN has no nearest bound and lands on the lower one, 0.
  expect([clampFinite(Number.NaN, 0, 2), clampFinite(5, 0, 2)]).toEqual([0, 2]);
});

test.each([
  ['assets/a.png', 'a.png'],
  ['C:\\x\\a.png', 'a.png'],
  ['a.png', 'a.png'],
])('the base name of %s is %s', (path, name) => {
  expect(fileBaseName(path)).toBe(name);
});

test('a failure of the file system is said in words, any other as it is', () => {
  const denied = new Error("EACCES: permission denied, open '/mnt/hat.kelvraproj'");
  expect(fileFailure(denied)).toBe('You may not open or change it: /mnt/hat.kelvraproj');
  // A code without wording of its own keeps its text.
  expect(fileFailure(new Error("EPIPE: broken pipe, write '/a'"))).toContain('EPIPE');
  expect(fileFailure('Not a project')).toBe('Not a project');
});
