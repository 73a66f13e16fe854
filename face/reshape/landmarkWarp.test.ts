/*
 * Checks the way from strokes to a warped grid: how brushes displace landmarks, how an image's
 * grid follows them, and when a face gives no fit. The detected face is the canonical one given a
 * quarter turn and scaled to 0.8 of the image, so expected pixels can be worked out by hand.
 */
import { expect, test } from 'vitest';
import type { Vec2 } from '../../document/filterManifest';
import { CANONICAL_FACE_UVS } from '../../scene/geometry/canonicalFaceMesh';
import {
  buildReshapeWarpGrid,
  canonicalFaceWidth,
  fitDetectedLandmarks,
  mlsWarpPoint,
  reshapeControlPoints,
} from './landmarkWarp';
import { type Reshape2dStroke, reshapeBrushes } from './reshape2dAsset';

const size = 400;
/** The canonical face, lying on its side in the image. */
const detected = CANONICAL_FACE_UVS.flatMap(([u, v]) => [0.9 - v * 0.8, 0.1 + u * 0.8]);

const assetOf = (strokes: Reshape2dStroke[], symmetric = false, intensity = 100) => ({
  version: 1 as const,
  enabled: true,
  features: [{ id: 'a', name: 'A', intensity, symmetric, strokes }],
});
const noseTip = { u: CANONICAL_FACE_UVS[4]![0], v: CANONICAL_FACE_UVS[4]![1] };

/** How far the warp moves the landmark next to a stroke, in texture space. */
function movesOf(...asset: Parameters<typeof assetOf>) {
  const { src, dst } = reshapeControlPoints(assetOf(...asset));
  return (point: Vec2): Vec2 => {
    // Exact comparison works because moved landmarks enter src with their canonical coordinates
    // unchanged. A landmark that isn't there hasn't moved.
    const at = src.findIndex(([u, v]) => u === point[0] && v === point[1]);
    return at < 0 ? [0, 0] : [dst[at]![0] - src[at]![0], dst[at]![1] - src[at]![1]];
  };
}

test('brushes push landmarks out, in, and along; what adds nothing moves nothing', () => {
  const beside = CANONICAL_FACE_UVS[275]!;
  const centre = noseTip;
  const away = [beside[0] - centre.u, beside[1] - centre.v] as const;
  const dir = { u: 0.02, v: 0 };
  // Each brush gets the same dir, which bloat and shrink ignore.
  const [bloat, shrink, drag] = reshapeBrushes.map((brush) =>
    movesOf([{ brush, centre, radius: 0.8, strength: 0.5, dir }])(beside),
  );
  // A positive dot product means away from the stroke's centre.
  expect(bloat![0] * away[0] + bloat![1] * away[1]).toBeGreaterThan(0);
  expect(shrink).toEqual(bloat!.map((value) => expect.closeTo(-value, 10)));
  expect(drag![0]).toBeGreaterThan(0.01);
  expect(drag![1]).toBeCloseTo(0);

  // In turn: no strength, a drag without a direction, no intensity, and a centre too far off to
  // reach a landmark.
  const still = [
    assetOf([{ brush: 'bloat', centre, radius: 0.5, strength: 0 }]),
    assetOf([{ brush: 'drag', centre, radius: 0.5, strength: 1 }]),
    assetOf(
      [{ brush: 'drag', centre: { u: 0.5, v: 0.5 }, radius: 0.5, strength: 1, dir }],
      true,
      0,
    ),
    assetOf([{ brush: 'bloat', centre: { u: 5, v: 5 }, radius: 0.5, strength: 1 }]),
  ];
  // Empty, not just unmoved: the fixed points are left out too, and the grid builder then skips
  // the warp.
  for (const asset of still) expect(reshapeControlPoints(asset).src).toEqual([]);
});

test('the warp follows the face as it lies in the image and leaves the edges alone', () => {
  const fit = fitDetectedLandmarks(detected, 478, size, size)!;
  expect(fit.faceWidthPx).toBeCloseTo(canonicalFaceWidth * 0.8 * size);
  expect(fit.uvToPx([noseTip.u, noseTip.v])[0]).toBeCloseTo((0.9 - noseTip.v * 0.8) * size, 0);
  const drag = { brush: 'drag', centre: noseTip, radius: 0.6, strength: 1 } as const;
  const asset = assetOf([{ ...drag, dir: { u: 0.02, v: 0 } }]);
  const { srcXY, dstXY } = buildReshapeWarpGrid(asset, fit, 20, 20);
  const [noseX, noseY] = [(0.9 - noseTip.v * 0.8) * 20, (0.1 + noseTip.u * 0.8) * 20];
  const shiftAt = (x: number, y: number) => {
    // Twenty cells have 21 knots a row, with x and y for each: knot (3, 2) starts at (2 * 21 + 3)
    // * 2 = 90.
    const at = (Math.round(y) * 21 + Math.round(x)) * 2;
    return [dstXY[at]! - srcXY[at]!, dstXY[at + 1]! - srcXY[at + 1]!];
  };
  // To the face's right is down in this image.
  const [right, down] = shiftAt(noseX, noseY);
  // The stroke pushes along u, which runs down the image here, so the shift shows in y and hardly
  // in x.
  expect(down).toBeGreaterThan(5);
  expect(Math.abs(right!)).toBeLessThan(down! / 4);
  expect(Math.hypot(...shiftAt(0, 0))).toBeLessThan(down! / 4);
});

test('points that only turn and grow carry everything between them along', () => {
  const src: Vec2[] = [
    [0, 0],
    [1, 0],
    [0, 1],
  ];
  // A quarter turn, doubled and shifted by 3: (0.3, 0.6) goes to (3 - 1.2, 0.6) = (1.8, 0.6).
  const turned = ([x, y]: Vec2): Vec2 => [3 - 2 * y, 2 * x];
  const [x, y] = mlsWarpPoint([0.3, 0.6], src, src.map(turned), 0.001);
  expect([x, y]).toEqual([expect.closeTo(1.8), expect.closeTo(0.6)]);
});

test('an incomplete face, or one too small, gives no fit', () => {
  expect(fitDetectedLandmarks(detected, 467, size, size)).toBeUndefined();
  expect(fitDetectedLandmarks([Number.NaN, ...detected.slice(1)], 468, size, size)).toBeUndefined();
  // On an image of 2 by 2 pixels the eyes are no more than a pixel apart, which is too small.
  expect(fitDetectedLandmarks(detected, 468, 2, 2)).toBeUndefined();
});
