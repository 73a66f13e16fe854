/*
 * Checks the arithmetic of drags and of automatic proportions without a page. A drag is made in
 * two steps: the start and the layer give a function, which then takes the current layer and a
 * pointer and returns the changed layer. The canvas is 1000 px square with its origin at zero, so
 * 100 px are 0.1 of the frame.
 */
import { expect, test } from 'vitest';
import type { MediaLayer, TextLayer, Vec2 } from '../../../document/filterManifest';
import type { ProjectAsset } from '../../../document/projectRecord';
import { layoutFaceBox, mediaTransform } from '../../../scene/geometry/layoutGeometry';
import {
  type Corner,
  type LayerDrag,
  moveMedia,
  moveText,
  resizeMedia,
  resizeText,
  rotateMedia,
  turnMedia,
} from './dragLayer';
import { fitMediaAspect } from './fitMediaAspect';

const pointerAt = (clientX: number, clientY: number, metaKey = false) => ({
  clientX,
  clientY,
  metaKey,
  ctrlKey: false,
});
const start = {
  canvas: { left: 0, top: 0, width: 1000, height: 1000 },
  pointer: pointerAt(500, 500),
};
const photo: MediaLayer = {
  id: 'photo',
  type: 'media',
  transform: { position: [0.5, 0.5], size: [0.4, 0.2] },
};
const title: TextLayer = { id: 'title', type: 'text', position: [0.5, 0.5], fontSize: 40 };

interface Resizing {
  readonly corner: Corner;
  readonly by: Vec2;
  readonly fit?: MediaLayer['fit'];
  readonly held?: boolean;
  readonly size: Vec2;
}

/**
 * Normally the side that changes more in proportion leads and the other follows: by [100, 10] the
 * width grows from 0.4 to 0.5, a factor of 1.25, and takes the height from 0.2 to 0.25. Holding
 * the key frees the sides, and for a stretched layer the two ways are swapped. The last row shows
 * the smallest side, 0.02.
 */
const resizings: readonly Resizing[] = [
  { corner: 'br', by: [100, 10], size: [0.5, 0.25] },
  { corner: 'br', by: [10, 100], size: [0.6, 0.3] },
  { corner: 'tl', by: [100, 10], size: [0.3, 0.15] },
  { corner: 'tr', by: [100, -50], held: true, size: [0.5, 0.25] },
  { corner: 'tr', by: [100, 50], held: true, size: [0.5, 0.15] },
  { corner: 'bl', by: [100, 100], fit: 'stretch', size: [0.3, 0.3] },
  { corner: 'bl', by: [100, 10], fit: 'stretch', held: true, size: [0.3, 0.15] },
  { corner: 'br', by: [-900, -900], held: true, size: [0.02, 0.02] },
];

test.each(resizings)('$corner by $by ($fit, key held: $held) gives $size', (resizing) => {
  const { corner, by, fit, held, size } = resizing;
  const layer = { ...photo, fit };
  const pointer = pointerAt(500 + by[0], 500 + by[1], held);
  const resized = resizeMedia(start, layer, corner)(layer, pointer) as MediaLayer;
  const after = mediaTransform(resized);
  expect(after.size[0]).toBeCloseTo(size[0], 3);
  expect(after.size[1]).toBeCloseTo(size[1], 3);
  // Resizing a layer without a fit gives it "contain", which marks it as sized by hand.
  expect(resized.fit).toBe(fit ?? 'contain');
  // The opposite corner has not moved.
  const away = [corner.endsWith('l') ? 1 : -1, corner.startsWith('t') ? 1 : -1] as const;
  // The photo reaches 0.2 to each side of its centre and 0.1 up and down. Gripped at "br", its top
  // left corner must stay at 0.3 and 0.4.
  expect(after.position[0] + (away[0] * after.size[0]) / 2).toBeCloseTo(0.5 + away[0] * 0.2, 3);
  expect(after.position[1] + (away[1] * after.size[1]) / 2).toBeCloseTo(0.5 + away[1] * 0.1, 3);
});

test('a layer without a width is resized freely instead of to no number', () => {
  // Growth in proportion would divide by the width of zero. Each side takes the pointer's 0.1 on
  // its own instead: 0 becomes 0.1 and 0.2 becomes 0.3.
  const flat = { ...photo, transform: { position: [0.5, 0.5], size: [0, 0.2] } } as const;
  const resized = resizeMedia(start, flat, 'br')(flat, pointerAt(600, 600)) as MediaLayer;
  expect(resized.transform?.size).toEqual([0.1, 0.3]);
});

test('moving and turning follow the pointer, in face units for a layer on the face', () => {
  // Without a transform the layer starts at zero in face units. Multiplying by the face box brings
  // the result back to the frame, where 100 px must be 0.1.
  const onFace: MediaLayer = { id: 'mask', type: 'media', attachment: 'face' };
  const faceBox = layoutFaceBox(1);
  const moved = moveMedia(start, onFace)(onFace, pointerAt(600, 600)) as MediaLayer;
  const [x, y] = mediaTransform(moved).position;
  expect([x * faceBox.width, y * faceBox.height]).toEqual([
    expect.closeTo(0.1),
    expect.closeTo(0.1),
  ]);

  const turn = rotateMedia(start);
  const angle = (x: number, y: number) =>
    (turn(photo, pointerAt(x, y)) as MediaLayer).transform?.rotation;
  // The handle points from the layer's centre at (500, 500) to the pointer: straight above is 0
  // and to the right is 90, so angles grow clockwise.
  expect([angle(500, 100), angle(900, 500)]).toEqual([0, 90]);
});

test('texts stay in the frame, and their size within what can be read', () => {
  const drag = (change: LayerDrag, x: number, y: number) =>
    change(title, pointerAt(x, y)) as TextLayer;
  // Across, 0.5 + 1.5 is held at 1. Upwards, 100 px add 0.1, as y counts from the bottom.
  expect(drag(moveText(start, title), 2000, 400).position).toEqual([1, 0.6]);
  const resize = resizeText(start, title, 1080);
  // Pixels of the canvas are scaled to the output: 50 px down are 54 of 1080, and 40 + 54 = 94.
  // The other two pulls would give 472 and -500 and stop at the limits of 432 and 8.
  expect([900, 0, 550].map((y) => drag(resize, 500, y).fontSize)).toEqual([432, 8, 94]);
  // A drag begun on a text gives nothing for a layer of another type.
  expect(moveText(start, title)(photo, start.pointer)).toBeUndefined();
});

test('a picture takes its own proportions once, however wide it is', () => {
  const faceBox = layoutFaceBox(9 / 16);
  const picture = (width: number, height: number): ProjectAsset => ({
    id: 'p',
    type: 'texture',
    name: 'p.png',
    metadata: { width, height },
  });
  const layer = (size: Vec2): MediaLayer => ({ id: 'p', type: 'media', transform: { size } });
  const sizeFor = (size: Vec2, asset = picture(1000, 500)) =>
    fitMediaAspect(layer(size), asset, faceBox, 9 / 16);

  const fitted = sizeFor([0.4, 0.225])!;
  expect(fitted).toEqual([0.4, expect.closeTo(0.1125)]);
  // A size that already fits gives undefined, which keeps a fit from setting off the next one.
  expect(sizeFor(fitted)).toBeUndefined();
  expect(sizeFor([0.4, 0.1], picture(100_000, 10))).toEqual([0.4, 0.02]);
  // The same holds at the smallest height, although 0.02 is not the picture's true proportion;
  // otherwise a very wide picture would be fitted again and again.
  expect(sizeFor([0.4, 0.02], picture(100_000, 10))).toBeUndefined();
  // A full square is wrong for a 2:1 picture, but the fit shows that the author chose it.
  expect(fitMediaAspect({ ...layer([1, 1]), fit: 'contain' }, picture(2, 1), faceBox, 1)).toBe(
    undefined,
  );
});

test('a picture gripped anywhere turns by as much as the pointer', () => {
  const tilted = { ...photo, transform: { ...photo.transform, rotation: 350 } };
  // The grip is straight above the centre, at angle 0, while the layer already stands at 350.
  const turn = turnMedia({ ...start, pointer: pointerAt(500, 400) }, tilted);
  const angle = (x: number, y: number) =>
    mediaTransform(turn(tilted, pointerAt(x, y)) as MediaLayer).rotation;
  // The turn of the pointer is added to the old angle and wrapped at 360: 350 + 90 gives 80, and
  // 350 - 90 gives 260. Without a move the angle stays, so the picture does not jump when gripped.
  expect([angle(500, 400), angle(600, 500), angle(400, 500)]).toEqual([350, 80, 260]);
});
