/*
 * Checks that `migrateDockLayout` edits a layout in place, reports whether it changed anything,
 * and leaves malformed input alone. The helpers build just the members that the migration reads.
 */
import { expect, test } from 'vitest';
import { migrateDockLayout } from './savedLayout';

const tile = (activeView: string, ...views: string[]) => ({
  type: 'leaf',
  data: { views, activeView },
});
/**
 * The extra inner branch makes the migration go down more than one level.
 */
const layoutOf = (...tiles: unknown[]) => ({
  panels: { assets: {}, faceMaskEditor: {} },
  grid: { root: { type: 'branch', data: [{ type: 'branch', data: tiles }] } },
});
const tilesLeft = (layout: ReturnType<typeof layoutOf>) =>
  layout.grid.root.data.flatMap(({ data }) => data);

test('an older layout loses the mask panel only, with the tile that held nothing else', () => {
  const layout = layoutOf(
    tile('faceMaskEditor', 'faceMaskEditor', 'assets'),
    tile('faceMaskEditor', 'faceMaskEditor'),
    { type: 'leaf', data: {} },
  );
  expect(migrateDockLayout(layout)).toBe(true);
  expect(layout.panels).toEqual({ assets: {} });
  expect(tilesLeft(layout)).toEqual([tile('assets', 'assets'), { type: 'leaf', data: {} }]);
  expect(migrateDockLayout(layout)).toBe(false);

  // The inner branch empties and is dropped with its tile, while the root stays as an empty
  // branch.
  const alone = layoutOf(tile('faceMaskEditor', 'faceMaskEditor'));
  migrateDockLayout(alone);
  expect(alone.grid.root).toEqual({ type: 'branch', data: [] });
});

test.each([null, 'text', [], {}, { grid: 7 }, { panels: null, grid: { root: { data: 'x' } } }])(
  'a damaged layout is left alone: %j',
  (layout) => expect(migrateDockLayout(layout)).toBe(false),
);
