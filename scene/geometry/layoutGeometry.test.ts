/*
 * Checks where media layers without a transform are placed, on the face and in the frame, and that
 * the face box narrows as the frame widens.
 */
import { expect, test } from 'vitest';
import { layoutFaceBox, mediaLayerRect } from './layoutGeometry';

test('face and frame media have a place without a transform', () => {
  const box = layoutFaceBox(1);
  // Only the width is divided by the aspect, so doubling the aspect halves it.
  expect(layoutFaceBox(2).width).toBeCloseTo(box.width / 2);
  const onFace = mediaLayerRect({ id: 'a', type: 'media', attachment: 'face' }, box);
  expect(onFace).toMatchObject({ cx: 0.5, w: box.width });
  expect(onFace.cy).toBeCloseTo(box.y + box.height / 2);
  const inFrame = mediaLayerRect({ id: 'b', type: 'media' }, box);
  expect(inFrame).toEqual({ cx: 0.5, cy: 0.5, w: 0.4, h: 0.225 });
});
