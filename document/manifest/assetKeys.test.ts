/*
 * Pins how a taken key is numbered: an existing suffix is replaced, so head_2 gives head_3.
 */
import { expect, test } from 'vitest';
import { uniqueAssetKey } from './assetKeys';

// Inherited names such as toString count as free.
test.each([
  [['head', 'head_2'], 'head', 'head_3'],
  [['head', 'head_2'], 'head_2', 'head_3'],
  [['head'], 'hat', 'hat'],
  [[], 'toString', 'toString'],
])('with %j taken, %s becomes %s', (taken, key, unique) => {
  const declared = Object.fromEntries(taken.map((name) => [name, {}]));
  expect(uniqueAssetKey(declared, key)).toBe(unique);
});
