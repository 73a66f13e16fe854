/*
 * Checks the geometry of the flat view: zooming about a point, and finding and gripping turned
 * artwork.
 */
import { expect, test } from 'vitest';
import { createMaskDocument, withMaskArtworkLayer, withMaskLayerPatch } from '../mask/maskDocument';
import { artworkAt, artworkHandles, gripAt, toScreen, toTexture, zoomAbout } from './uvFrame';

const frame = { width: 1000, height: 800, scale: 1, tx: 0, ty: 0 };
const banner = { width: 400, height: 200 };

test('zooming keeps the point under the pointer and stops at its limits', () => {
  const pointer = { x: 123, y: 456 };
  const before = toTexture(frame, pointer);
  const near = zoomAbout(frame, pointer, 3);
  const after = toScreen(near, before);
  expect([after.x, after.y]).toEqual([expect.closeTo(123), expect.closeTo(456)]);
  // From scale 3 the factors ask for 3000 and 0.003, which the limits cut to 12 and 0.25.
  expect(zoomAbout(near, pointer, 1000).scale).toBe(12);
  expect(zoomAbout(near, pointer, 0.001).scale).toBe(0.25);
});

test('turned artwork is gripped where it is drawn', () => {
  const added = withMaskArtworkLayer(createMaskDocument(), 'a', 'Banner');
  const doc = withMaskLayerPatch(added.doc, added.id, { rotation: 90, x: 0.4 });
  // The banner is twice as wide as it is high, so after a quarter turn it reaches further along v
  // than along u. The point below it hits, while the nearer one at its side misses.
  const layer = artworkAt(doc, () => banner, { u: 0.4, v: 0.74 })!;
  expect(layer.id).toBe(added.id);
  expect(artworkAt(doc, () => banner, { u: 0.6, v: 0.5 })).toBeUndefined();

  const { corners, rotation, centre } = artworkHandles(frame, layer, banner);
  // A quarter turn clockwise leads the top to the right.
  expect(rotation.x).toBeGreaterThan(centre.x);
  expect(rotation.y).toBeCloseTo(centre.y);
  // In order: a corner, the rotation handle, the middle and a spot outside the texture.
  const grips = [corners[2]!, rotation, centre, { x: 5, y: 5 }];
  expect(grips.map((point) => gripAt(frame, layer, banner, point))).toEqual([
    'scale',
    'rotate',
    'move',
    null,
  ]);
});
