/*
 * Checks the functions that derive one mask document from another, and the reader that takes a
 * document from a file. No canvas is needed, because these functions handle only the list of
 * layers and never pixels.
 */
import { expect, test } from 'vitest';
import {
  canMoveMaskLayer,
  createMaskDocument,
  readMaskDoc,
  withBaseLayer,
  withMaskLayerDuplicate,
  withMaskLayerMoved,
  withMaskPaintLayer,
} from './maskDocument';

const names = ({ layers }: ReturnType<typeof createMaskDocument>) => layers.map(({ name }) => name);

test('the base stays at the bottom while other layers move and are copied', () => {
  const first = withMaskPaintLayer(withBaseLayer(createMaskDocument(), { textureFile: 'old.png' }));
  const { doc, id: top } = withMaskPaintLayer(first.doc);
  expect(names(doc)).toEqual(['Base texture', 'Paint 1', 'Paint 2']);
  // With the base at index 0, `first` at 1 and `top` at 2, only `first` going up has a free place.
  // Going down it would land on the base, `top` would leave the list, and an unknown id has index
  // -1.
  const moves = [
    ['base', 1],
    [first.id, -1],
    [first.id, 1],
    [top, 1],
    ['gone', -1],
  ] as const;
  expect(moves.map(([id, step]) => canMoveMaskLayer(doc, id, step))).toEqual([
    false,
    false,
    true,
    false,
    false,
  ]);
  expect(names(withMaskLayerMoved(doc, top, -1))).toEqual(['Base texture', 'Paint 2', 'Paint 1']);
  expect(withMaskLayerDuplicate(doc, 'base')).toBeNull();
  const copied = withMaskLayerDuplicate(doc, first.id)!.doc;
  expect(names(copied)).toEqual(['Base texture', 'Paint 1', 'Paint 1 copy', 'Paint 2']);
  expect(names(withBaseLayer(copied, undefined))).not.toContain('Base texture');
});

test('a file is read as far as it holds a mask, and damaged parts take their defaults', () => {
  const { doc } = withMaskPaintLayer({ ...createMaskDocument(), resolution: 512 });
  expect(readMaskDoc(doc)).toEqual(doc);
  const { id } = doc.layers[0]!;
  // The null and the layer without a kind are dropped. In the middle one the text '1' becomes
  // opacity 1, 'x' becomes 'normal' and the absent `visible` becomes true, which gives exactly the
  // layer of `doc`.
  const layers = [null, { id, kind: 'paint', name: 'Paint 1', opacity: '1', blend: 'x' }, { id }];
  expect(readMaskDoc({ ...doc, layers })).toEqual(doc);
  expect(readMaskDoc({ ...doc, resolution: 1e9 })?.resolution).toBe(4096);
  for (const other of [null, { ...doc, version: 2 }, { ...doc, resolution: '512' }, []]) {
    expect(readMaskDoc(other)).toBeUndefined();
  }
});
