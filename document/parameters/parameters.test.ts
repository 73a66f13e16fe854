/*
 * Checks how parameters are listed, normalised, edited, declared from their uses and described,
 * and how typed colours are read. The tests share one declaration and one manifest and pass them
 * straight to the functions, so those must not write into their arguments. Where an edit should
 * have no effect, toBe asks for the same object and not just an equal one.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../filterManifest';
import { describeParameter } from './describeParameter';
import {
  addParameter,
  declareParameterFromUse,
  removeParameter,
  updateParameter,
} from './editParameters';
import { indexParameterUses } from './indexParameterUses';
import { normaliseParameter } from './normaliseParameter';
import {
  findParameterDecl,
  listParameterDecls,
  type ParameterDeclaration,
  uniqueParameterName,
} from './parameterDeclaration';
import { hexToRgb, rgbToHex } from './rgbHex';

/**
 * It has neither a default nor a display name, so adding it to the metadata fills in 0 and
 * "Value".
 */
const value: ParameterDeclaration = { name: 'value', type: 'float', min: 0, max: 1, step: 0.01 };
/**
 * The null and the nameless entry are there to be skipped, and "value" is declared in both homes
 * to test lookups across them.
 */
const manifest: FilterManifest = {
  metadata: { parameters: [null, value, { type: 'int' }], other: 1 },
  parameters: [
    { name: 'value', type: 'bool' },
    { name: 'old', type: 'float' },
  ],
};

test('declarations of both homes are listed, with places among the usable entries', () => {
  // The null goes before the entries are numbered, which gives "value" index 0; the nameless int
  // is numbered first and dropped afterwards.
  expect(listParameterDecls(manifest).map(({ decl, pointer }) => [decl.name, pointer])).toEqual([
    ['value', '/metadata/parameters/0'],
    ['value', '/parameters/0'],
    ['old', '/parameters/1'],
  ]);
  expect(uniqueParameterName(manifest)).toBe('value2');
});

test.each<[string, Partial<ParameterDeclaration>, Partial<ParameterDeclaration>]>([
  [
    'a reversed range',
    { type: 'float', min: 5, max: 1, default: 9 },
    { min: 1, max: 5, default: 5 },
  ],
  [
    'a whole number',
    { type: 'int', min: 0.4, max: 9.5, default: 2.6 },
    { min: 0, max: 10, default: 3 },
  ],
  ['a half below zero', { type: 'int', default: -2.5 }, { default: -2 }],
  ['half a range', { type: 'float', min: 1 }, { default: 0 }],
  ['a short vector', { type: 'vec4', default: [0.5, 'x'], min: 0 }, { default: [0.5, 1, 1, 1] }],
  ['a switch', { type: 'bool', default: 1, step: 2, layerId: 'a' }, { default: true }],
  ['a text', { type: 'string', default: 4 }, { default: '' }],
])('%s is put right', (_, given, expected) => {
  const declaration = { name: 'myValue', type: '', ...given };
  // toEqual also fails on members left over, so the rows prove removals too: the switch must lose
  // its step and layerId, and half a range its min.
  expect(normaliseParameter(declaration, 'metadata')).toEqual({
    name: 'myValue',
    type: given.type,
    displayName: 'My Value',
    ...expected,
  });
});

test('a beauty effect declares in the older form', () => {
  // The undefined max makes the range fall back to 0 and 1, while the default and the step are
  // dropped in this home.
  const beauty = addParameter({ type: 'beauty_effect' }, { ...value, default: 1, max: undefined });
  const drives = { name: 'value', displayName: 'Value', min: 0, max: 1 };
  expect(beauty.parameters).toEqual([{ ...drives, type: 'float', property: 'opacity' }]);
  // The stored property is still opacity, which belongs to float; it has to be removed before
  // tintColor can take its place.
  expect(updateParameter(beauty, 'value', { type: 'color' }).parameters).toEqual([
    { ...drives, type: 'color', property: 'tintColor' },
  ]);
});

test('a patch keeps the name and what nobody knows', () => {
  const start = addParameter({}, { ...value, vendor: 'x' });
  // The name in the patch is ignored. The new type takes away min, max and step and brings its own
  // default, while the unknown vendor member survives.
  const edited = updateParameter(start, 'value', { name: 'other', type: 'vec3' });
  expect(findParameterDecl(edited, 'value')?.decl).toEqual({
    name: 'value',
    type: 'vec3',
    displayName: 'Value',
    default: [1, 1, 1],
    vendor: 'x',
  });
});

test('edits that change nothing give the very same manifest', () => {
  const stored = addParameter({}, value);
  // The stored declaration is already normalised and its max is 1, so the patched one gives the
  // same JSON text.
  expect(updateParameter(stored, 'value', { max: 1 })).toBe(stored);
  expect(updateParameter(stored, 'nobody', { max: 1 })).toBe(stored);
  expect(removeParameter(stored, 'nobody')).toBe(stored);
  expect(addParameter(stored, value)).toBe(stored);
  // "old" is declared only in the legacy list, yet it blocks the name for the metadata home, where
  // this one would go.
  expect(addParameter(manifest, { name: 'old', type: 'int' })).toBe(manifest);
  expect(addParameter(stored, { name: '2fast', type: 'int' })).toBe(stored);
  // Removing the last declaration takes the list away but leaves the metadata object that adding
  // it created.
  expect(removeParameter(stored, 'value')).toEqual({ metadata: {} });
});

test('a use suggests its declaration', () => {
  // A reference in a text may start with a digit, but a declared name may not, so 2x is found as a
  // use and still can't be declared.
  const used: FilterManifest = {
    layers: [{ id: 'a', type: 'text', text: '$PARAM(playerName) $PARAM(2x)' }],
    chain: { passes: [{ id: 'p', uniforms: [{ name: 'glow', type: 'float' }] }] },
  };
  const index = indexParameterUses(used);
  // Each call starts again from the same manifest, so one declaration can't affect the next.
  const declare = (name: string) =>
    findParameterDecl(declareParameterFromUse(used, name, index), name)?.decl;
  expect(declare('playerName')).toMatchObject({ type: 'string', displayName: 'Player Name' });
  expect(declare('glow')).toMatchObject({ type: 'float', min: 0, max: 1, step: 0.01 });
  expect(declareParameterFromUse(used, '2x', index)).toBe(used);
});

// The vec3 row depends on rounding: 0.5333 × 255 is about 135.99, which becomes 136, or 88 in hex.
// The vec2 row expects the floating-point tail of 0.1 + 0.2 to vanish and a third to stop after
// six decimals.
test.each<[Partial<ParameterDeclaration>, string]>([
  [{ type: 'float', min: 0, max: 1, step: 0.01, default: 0.25 }, '0 – 1 · step 0.01 · starts 0.25'],
  [{ type: 'int', default: 'x' }, 'starts 0'],
  [{ type: 'string', default: 'Hi', min: 0, max: 1 }, 'starts “Hi”'],
  [{ type: 'vec3', default: [1, 0.5333, 0] }, 'starts #FF8800'],
  [{ type: 'vec2', default: [0.1 + 0.2, 1 / 3] }, 'starts 0.3, 0.333333'],
  [{ type: 'color' }, 'set by the app'],
])('%o reads "%s"', (declaration, text) => {
  expect(describeParameter({ name: 'x', type: '', ...declaration })).toBe(text);
});

// Short input is expected to work: three digits are doubled, two fill just the red channel, and
// text that isn't a colour gives black.
test.each([
  ['#f80', '#FF8800'],
  ['ff', '#FF0000'],
  ['zz', '#000000'],
  ['-1', '#000000'],
])('the typed colour "%s" means %s', (typed, colour) => {
  expect(rgbToHex(hexToRgb(typed))).toBe(colour);
});
