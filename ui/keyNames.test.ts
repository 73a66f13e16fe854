/*
 * Checks keyNames on both kinds of platform by replacing the global navigator.
 */
import { expect, test, vi } from 'vitest';
import { keyNames } from './keyNames';

test('keys are named as they stand on the author’s keyboard', () => {
  const texts = ['⌘S', '⌥↑', '⌫', 'F2', 'Save (⌘S)', 'hold ⌘ to reshape'];
  vi.stubGlobal('navigator', { platform: 'MacIntel' });
  expect(texts.map(keyNames)).toEqual(texts);
  vi.stubGlobal('navigator', { platform: 'Win32' });
  // A bracket or space after a sign isn't taken as its key: "(⌘S)" keeps its bracket, and a lone ⌘
  // becomes "Ctrl" without a plus.
  expect(texts.map(keyNames)).toEqual([
    'Ctrl+S',
    'Alt+↑',
    'Del',
    'F2',
    'Save (Ctrl+S)',
    'hold Ctrl to reshape',
  ]);
  vi.unstubAllGlobals();
});
