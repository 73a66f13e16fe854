import { beforeEach, expect, test, vi } from 'vitest';
import { addRecentProject, loadRecentProjects, removeRecentProject } from './recentProjects';
import { shortenPath } from './shortenPath';

const stored = new Map<string, string>();

beforeEach(() => {
  stored.clear();
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
});

test('recent projects: newest first, one entry a path, ten at most', () => {
  // The eleventh entry pushes out `/p1`. Adding `/p5` again moves it to the front under its new
  // name, still ten in all, and removing `/p11` leaves nine.
  for (let n = 1; n <= 11; n++) addRecentProject(`/p${n}`, `P${n}`, n);
  addRecentProject('/p5', 'Renamed', 12);
  removeRecentProject('/p11');
  const names = loadRecentProjects().map(({ name }) => name);
  expect(names).toEqual(['Renamed', 'P10', 'P9', 'P8', 'P7', 'P6', 'P4', 'P3', 'P2']);
});

// Covers broken JSON, values that aren't arrays, and an array whose items all fail the entry
// check.
test.each(['{not json', '{"a":1}', 'null', '[1,null,{"path":3}]'])(
  '%s reads as no projects',
  (text) => {
    stored.set('kelvra-studio-recent-projects', text);
    expect(loadRecentProjects()).toEqual([]);
  },
);

test.each([
  ['C:\\work\\filters\\a.kelvraproj', '…/filters/a.kelvraproj'],
  ['/home/ann/a.kelvraproj', '…/ann/a.kelvraproj'],
  ['ann/a.kelvraproj', 'ann/a.kelvraproj'],
])('%s is shortened to %s', (path, short) => {
  expect(shortenPath(path)).toBe(short);
});
