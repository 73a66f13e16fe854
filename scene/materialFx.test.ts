/*
 * Pins down how material rules are matched, ranked and edited. The first tests feed plain target
 * lists and rule maps to the matching functions. The later ones chain the dissolve setters,
 * passing each returned rule on to the next call, and read the result back through readDissolve.
 */
import { expect, test } from 'vitest';
import { asObject } from '../base/json';
import {
  defaultMaterialFx,
  findMaterialConflicts,
  patchRule,
  readDissolve,
  setDissolveMode,
  setDissolveStatic,
  winningTarget,
  withRule,
} from './materialFx';

// A star works as a wildcard only at the start or end of a target. In "**_FX" the first star is
// the wildcard and the second is literal, so a name must end in "*_FX": "A*_FX" does, "A_FX" does
// not. Among patterns the later one wins, even when an earlier one is narrower.
test.each([
  { targets: ['*', 'Glass', 'G*'], material: 'Glass', winner: 'Glass' },
  { targets: ['G*', '*'], material: 'Glass', winner: '*' },
  { targets: ['*', 'G*'], material: 'Glass', winner: 'G*' },
  { targets: ['Gl*ss'], material: 'Glass', winner: undefined },
  { targets: ['Gl*ss'], material: 'Gl*ss', winner: 'Gl*ss' },
  { targets: ['**_FX'], material: 'A*_FX', winner: '**_FX' },
  { targets: ['**_FX'], material: 'A_FX', winner: undefined },
])('of $targets, $winner counts for $material', ({ targets, material, winner }) => {
  expect(winningTarget(targets, material)).toBe(winner);
});

test('only materials that several rules claim are in conflict', () => {
  const rules = { '*': {}, Glass: {} };
  expect(findMaterialConflicts(rules, ['Glass', 'Metal'])).toEqual([
    { material: 'Glass', targets: ['*', 'Glass'], winner: 'Glass' },
  ]);
});

test('rules keep their order and own names, and the last one takes the map along', () => {
  const rules = withRule({ b: {}, constructor: {} }, 'b', { opacity: 1 });
  expect(Object.keys(rules!)).toEqual(['b', 'constructor']);
  expect(withRule({ b: {} }, 'b', null)).toBeUndefined();
});

test('holding a dissolve and driving it by the face exclude each other', () => {
  const driven = setDissolveStatic(defaultMaterialFx(), false);
  expect(readDissolve(driven)).toMatchObject({ isStatic: false, isDriven: true });
  const held = setDissolveStatic(driven, true);
  expect(readDissolve(held)).toMatchObject({ isStatic: true, isDriven: false });
  expect(readDissolve(setDissolveStatic(held, false)).trigger?.binding).toBe('continuous');
});

test('a stored rule that lacks fields counts otherwise than a new one', () => {
  expect(readDissolve({ dissolve: { trigger: { binding: 'event' } } }).isStatic).toBe(false);
  expect(readDissolve({}).isStatic).toBe(true);
  // A missing noise mix reads as 1, which is above the 0.9 limit, so it is lowered just as 0.95
  // is, while exactly 0.9 stays.
  const wiped = (noiseMix?: number) =>
    asObject(setDissolveMode({ dissolve: { noiseMix } }, 'planar').dissolve).noiseMix;
  expect([wiped(), wiped(0.9), wiped(0.95)]).toEqual([0.3, 0.9, 0.3]);
  expect(patchRule({ preset: 'ghost' }, { opacity: 0.5 })).toEqual({
    preset: 'ghost',
    opacity: 0.5,
  });
});
