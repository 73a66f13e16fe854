/*
 * Pins down how pointers are read and how an edited document shares its parts with the one it came
 * from. The tests use one fixture, which no edit may change in place. Identity checks with toBe
 * matter as much as values, since untouched parts, and a wholly unchanged document, must come back
 * as the same objects.
 */
import { expect, test } from 'vitest';
import {
  deleteAtPointer,
  getAtPointer,
  joinPointer,
  mergeAtPointer,
  parsePointer,
  setAtPointer,
} from './pointer';

const manifest = {
  name: 'a',
  nothing: null,
  assets: { 'a/b~c': { type: 'texture' }, '~1': 1 },
  chain: { passes: [{ id: 'p' }, { id: 'q', after3D: true }] },
};

test('segments survive escaping', () => {
  const pointer = joinPointer('/assets', 'a/b~c');
  expect(pointer).toBe('/assets/a~1b~0c');
  expect(getAtPointer(manifest, pointer)).toBe(manifest.assets['a/b~c']);
  // '~1' is escaped to '~01'. Undoing '~1' before '~0' gives the name back; the other order would
  // turn it into a slash. The number 3 returns as text.
  expect(parsePointer(joinPointer('', '~1', 3))).toEqual(['~1', '3']);
});

test('an edit copies only the path to the changed place', () => {
  const edited = mergeAtPointer(manifest, '/chain/passes/0', { name: 'x' });
  expect(edited.chain.passes).toEqual([{ id: 'p', name: 'x' }, manifest.chain.passes[1]]);
  expect(edited.chain.passes[1]).toBe(manifest.chain.passes[1]);
  expect(edited.assets).toBe(manifest.assets);
  expect(manifest.chain.passes[0]).toEqual({ id: 'p' });
});

test('merging creates the missing objects and undefined removes', () => {
  const lit = mergeAtPointer(manifest, '/lighting/fill', { intensity: 0 });
  expect(Object.entries(lit).at(-1)).toEqual(['lighting', { fill: { intensity: 0 } }]);
  const behind = mergeAtPointer(manifest, '/chain/passes/1', { after3D: undefined });
  // Keys are compared because toEqual would overlook a member left behind with the value
  // undefined.
  expect(Object.keys(behind.chain.passes[1]!)).toEqual(['id']);
  expect(setAtPointer(manifest, '/nothing/deep', 1).nothing).toEqual({ deep: 1 });
});

test('deleting moves the following elements up', () => {
  expect(deleteAtPointer(manifest, '/chain/passes/0').chain.passes).toEqual([
    { id: 'q', after3D: true },
  ]);
});

// The segment "-" isn't made of digits, so it addresses no element and the list stays as it is.
test.each([
  ['the same text', setAtPointer(manifest, '/name', 'a')],
  ['the same null', setAtPointer(manifest, '/nothing', null)],
  ['an index past the end', setAtPointer(manifest, '/chain/passes/5', {})],
  ['the index "-"', mergeAtPointer(manifest, '/chain/passes/-/inputs', { a: 1 })],
  ['deleting under a missing parent', deleteAtPointer(manifest, '/metadata/hair/shader')],
  ['deleting under a text', deleteAtPointer(manifest, '/name/x')],
  ['deleting what only the prototype has', deleteAtPointer(manifest, '/assets/constructor')],
  ['deleting the document', deleteAtPointer(manifest, '')],
])('%s gives back the very same document', (_, result) => {
  expect(result).toBe(manifest);
});

test('an entry may be called like a built-in member', () => {
  expect(getAtPointer(manifest, '/assets/toString')).toBeUndefined();
  // The computed key in update stores '__proto__' as a member of its own instead of setting the
  // prototype.
  const edited = setAtPointer(manifest, '/assets/__proto__', { type: 'font' });
  expect(getAtPointer(edited, '/assets/__proto__')).toEqual({ type: 'font' });
  expect(getAtPointer(edited, '/assets/type')).toBeUndefined();
});
