/*
 * Runs small hand-written manifests through the reading, editing and per-model override functions
 * and compares the complete results, so both the defaults that get filled in and the members left
 * out count.
 */
import { expect, test } from 'vitest';
import {
  readModelReflection,
  readReflection,
  reflectionDefaults,
  setModelReflectionOverride,
  updateReflection,
} from './reflection';

test('image-based lighting is on for a block that does not mention it', () => {
  expect(readReflection({})).toEqual(reflectionDefaults);
  expect(readReflection({ reflection: {} }).iblEnabled).toBe(true);
  expect(readReflection({ reflection: { environment: '', environmentDiffuseFile: 'a' } })).toEqual({
    ...reflectionDefaults,
    iblEnabled: true,
    environmentDiffuseFile: 'a',
  });
});

test('a first edit writes the defaults along', () => {
  expect(updateReflection({}, { envReflect: 0.5 }).reflection).toEqual({
    ...reflectionDefaults,
    envReflect: 0.5,
  });
  // A reflection block is stored already, so the patch alone is merged: x stays and no defaults
  // join it.
  const known = { reflection: { x: 1 } };
  expect(updateReflection(known, { envReflect: 1 }).reflection).toEqual({ x: 1, envReflect: 1 });
});

test("a model's own reflection starts from what it looked like", () => {
  const manifest = { reflection: { envReflect: 0.4 }, assets: { a: { type: 'model3d' } } };
  // Switching on copies the scene's 0.4 into the model's entry. The later scene edit to 1 leaves
  // that copy alone, and switching off removes it again.
  const on = setModelReflectionOverride(manifest, '/assets/a', true);
  expect(on.assets?.a).toHaveProperty('reflection.envReflect', 0.4);
  const changed = updateReflection(on, { envReflect: 1 });
  expect(readModelReflection(changed, '/assets/a').envReflect).toBe(0.4);
  expect(setModelReflectionOverride(on, '/assets/a', false)).toEqual(manifest);
});
