/*
 * Checks that removeUnusedTrigger drops a named trigger only when no clip, layer or shader pass
 * starts on it.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../../document/filterManifest';
import { removeUnusedTrigger } from './namedTriggers';

/**
 * Layers and passes hold their triggers in the same shape, so one object serves both.
 */
const use = { triggers: [{ when: 'wink' }] };
/**
 * Nothing refers to "other", so it can go in every case.
 */
const manifestWith = (users: object) =>
  ({ triggers: { wink: {}, other: {} }, ...users }) as unknown as FilterManifest;

test.each([
  ['a clip', { assets: { hat: { animation: { when: 'wink' } } } }],
  ['a layer', { layers: [{}, use] }],
  ['a shader pass', { chain: { passes: [use] } }],
])('%s keeps the trigger that it starts on', (_, users) => {
  const manifest = manifestWith(users);
  expect(removeUnusedTrigger(manifest, 'wink')).toBe(manifest);
  expect(removeUnusedTrigger(manifest, 'other').triggers).toEqual({ wink: {} });
});

// "0" is an own key of the array, so a lookup that took the list for a record would find it and
// delete the entry.
test('a list of triggers, which has no names, stays whole', () => {
  const manifest = manifestWith({ triggers: [{ uniform: 'u_open' }] });
  expect(removeUnusedTrigger(manifest, '0')).toBe(manifest);
});
