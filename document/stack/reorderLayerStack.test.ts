/*
 * Checks which moves in the stack are refused, with what words, and what an accepted move writes
 * into the manifest. Rows are picked by id from a freshly built stack and handed to
 * reorderLayerStack as the moving row and its target. A refused move has to return the very same
 * object, hence toBe. The manifest called filter serves several tests, so a move that changed it
 * in place would spoil the later ones.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../filterManifest';
import { buildLayerStack } from './layerStack';
import { reorderLayerStack } from './reorderLayerStack';
import { canReorder, reorderBlockReason } from './reorderRules';

/**
 * Gives each kind of order its own difficulty: models tied on renderOrder 5, three passes without
 * an order, artwork with distinct zOrders, and texts scattered between other layers.
 */
const filter = {
  type: 'beauty_effect',
  metadata: { studioGroups: { g: { kind: 'text' } }, hair: { mode: 'disappear' } },
  assets: {
    a: { type: 'model3d', file: 'a.glb', renderOrder: 5 },
    b: { type: 'model3d', file: 'b.glb', renderOrder: 5 },
  },
  layers: [
    { id: 'sky', type: 'media', stage: 'before3D' },
    { id: 't1', type: 'text' },
    { id: 'lips', zOrder: 10 },
    { id: 'eyes', zOrder: 30 },
    { id: 't2', type: 'text' },
    { id: 'frame', type: 'media' },
    { id: 't3', type: 'text' },
    { id: 'inside', type: 'text', studioParent: 'g' },
  ],
  chain: {
    passes: [
      { id: 'a', shader: 's' },
      { id: 'b', shader: 's' },
      { id: 'c', shader: 's' },
      { id: 'top', shader: 's', after3D: true, order: 7 },
    ],
  },
} as unknown as FilterManifest;

function rowOf(manifest: FilterManifest, id: string) {
  // The assertion relies on ids that exist; a mistyped one gives undefined and fails when its
  // fields are read.
  return buildLayerStack(manifest).find((row) => row.id === id)!;
}

function move(manifest: FilterManifest, moving: string, target: string) {
  return reorderLayerStack(manifest, rowOf(manifest, moving), rowOf(manifest, target));
}

// An undefined reason covers two cases: a move that is allowed, and a row dropped onto itself,
// where there is nothing to explain.
test.each([
  ['layer:t1', 'layer:t1', undefined],
  ['layer:t1', 'layer:t2', undefined],
  ['layer:t1', 'camera', 'The camera is always the bottom.'],
  ['camera', 'meta:hair', 'The camera is always the bottom.'],
  [
    'layer:frame',
    'layer:sky',
    'The engine draws on the camera picture at a fixed point in the pipeline.',
  ],
  ['layer:inside', 'layer:t1', 'An object stays inside the layer that holds it.'],
  ['layer:t1', 'layer:inside', 'A layer cannot move inside another layer.'],
  [
    'pass:top',
    'layer:frame',
    'These are different stages; the engine fixes the order between them.',
  ],
])('moving %s onto %s', (moving, target, reason) => {
  const rows = [rowOf(filter, moving), rowOf(filter, target)] as const;
  expect(reorderBlockReason(...rows)).toBe(reason);
  // A row dropped onto itself has no block reason but is still no move, so the id comparison is
  // needed.
  expect(canReorder(...rows)).toBe(moving !== target && reason === undefined);
  if (moving === target || reason) expect(reorderLayerStack(filter, ...rows)).toBe(filter);
});

test('passes without orders get consecutive ones', () => {
  // The stack shows c, b, a from the top. Moving c to the bottom makes it run first, so c, a, b
  // are numbered 0, 1, 2. "top" belongs to the other phase and keeps 7.
  const { chain } = move(filter, 'pass:c', 'pass:a');
  expect(chain?.passes?.map(({ id, order }) => [id, order])).toEqual([
    ['a', 1],
    ['b', 2],
    ['c', 0],
    ['top', 7],
  ]);
});

test('distinct orders are only traded', () => {
  const passes = [10, 20, 30].map((order) => ({ id: `p${order}`, shader: 's', order }));
  // Shown from the top the passes are p30, p20, p10. With p10 moved up, the values 30, 20, 10 go
  // to p10, p30, p20 and no new number is needed.
  const { chain } = move({ chain: { passes } }, 'pass:p10', 'pass:p30');
  expect(chain?.passes?.map(({ order }) => order)).toEqual([30, 10, 20]);
  expect(move(filter, 'layer:lips', 'layer:eyes').layers?.map(({ zOrder }) => zOrder)).toEqual([
    undefined,
    undefined,
    30,
    10,
    ...Array(4),
  ]);
});

test('models count down from the highest', () => {
  // Two equal values can't express an order. The top one keeps 5 and the next gets 4.
  const { assets } = move(filter, 'asset:b', 'asset:a');
  expect([assets?.b?.renderOrder, assets?.a?.renderOrder]).toEqual([5, 4]);
});

test('texts trade their places in the list and leave the others theirs', () => {
  // Texts hold places 1, 4 and 6 of the list. Moving t3 to the bottom gives t3, t1, t2 in list
  // order, and these fill the same three places.
  const moved = move(filter, 'layer:t3', 'layer:t1');
  expect(moved.layers?.map(({ id }) => id)).toEqual([
    'sky',
    't3',
    'lips',
    'eyes',
    't1',
    'frame',
    't2',
    'inside',
  ]);
  // Same object, not just equal content: members outside the move are not copied.
  expect(moved.chain).toBe(filter.chain);
});

test('a move that the ids could not show is not made', () => {
  // After the swap the upper twin would again be called "a" and the lower "a#1". The rebuilt ids
  // then differ from the planned order, so the move is dropped.
  const twins = { layers: [1, 2].map((size) => ({ id: 'a', type: 'text', fontSize: size })) };
  const manifest = twins as FilterManifest;
  expect(move(manifest, 'layer:a', 'layer:a#1')).toBe(manifest);
});

test('texts without ids keep the ones they were shown by', () => {
  const texts = { layers: ['a', 'b'].map((text) => ({ type: 'text', text })) };
  // "layer_0" comes from the position and would pass to the other text after the swap, so the move
  // writes the ids into the layers.
  const moved = move(texts as unknown as FilterManifest, 'layer:layer_0', 'layer:layer_1');
  expect(moved.layers).toEqual([
    { id: 'layer_1', type: 'text', text: 'b' },
    { id: 'layer_0', type: 'text', text: 'a' },
  ]);
});
