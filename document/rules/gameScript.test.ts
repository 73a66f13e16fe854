/*
 * Pins which of two scripts runs when the game's path is absent, blank, partial or wrong.
 */
import { expect, test } from 'vitest';
import type { GameBlock } from '../filterManifest';
import { findGameScript } from './gameScript';

test('the script that runs is found as the engine finds it', () => {
  const scripts = [{ path: 'scripts/hud.lua' }, { path: 'scripts/main.lua' }];
  const running = (game?: GameBlock) => findGameScript({ game }, scripts)?.path;
  expect(running()).toBe('scripts/main.lua');
  expect(running({ script: '' })).toBe('scripts/main.lua');
  // No lookup by path finds the bare name, so the match by path ending decides.
  expect(running({ script: 'main.lua' })).toBe('scripts/main.lua');
  // No path ends in "old/hud.lua"; the file name alone decides.
  expect(running({ script: 'old/hud.lua' })).toBe('scripts/hud.lua');
  // A named script that is not found does not fall back to the usual one.
  expect(running({ script: 'scripts/gone.lua' })).toBeUndefined();
});
