/*
 * Checks on real canvas pixels that drawing through the warp grid leaves no seams, and that it
 * changes the eyes far more than their surroundings. `warp` builds the grid for an asset, draws
 * the image through it and returns the pixels, which are compared with a known colour or with the
 * unwarped photo.
 */
import { expect, test } from 'vitest';
import { drawWarpGrid } from './drawWarpGrid';
import { loadPicture, reshapeContext } from './editor/reshapePicture';
import { referenceFaces, reshapeCanvasSize as side } from './faces/referenceFaces';
import { buildReshapeWarpGrid } from './landmarkWarp';
import type { Reshape2dStroke } from './reshape2dAsset';

const assetOf = (strokes: Reshape2dStroke[]) => ({
  version: 1 as const,
  enabled: true,
  features: [{ id: 'a', name: 'A', intensity: 100, symmetric: true, strokes }],
});
const [u, v] = referenceFaces.photo.pixelToUv([290, 362]);
/**
 * The stroke lies on one eye; `symmetric` has to carry it to the other, which the photo test
 * measures too.
 */
const biggerEyes = assetOf([{ brush: 'bloat', centre: { u, v }, radius: 0.28, strength: 1 }]);

function warp(image: OffscreenCanvas, asset: ReturnType<typeof assetOf>) {
  const paint = reshapeContext();
  drawWarpGrid(paint, image, buildReshapeWarpGrid(asset, referenceFaces.photo.fit, 48, 48));
  return paint.getImageData(0, 0, side, side).data;
}

test('a plain colour stays plain up to the edge: no triangle and no gap shows', () => {
  const paint = reshapeContext();
  paint.fillStyle = '#e0b090';
  paint.fillRect(0, 0, side, side);
  // Strong enough to draw everything below the face upwards.
  const dir = { u: 0, v: -0.03 };
  const chin = { brush: 'drag', centre: { u, v: 0.9 }, radius: 0.6, strength: 1, dir } as const;
  const pixels = warp(paint.canvas, assetOf([...biggerEyes.features[0]!.strokes, chin]));
  let faults = 0;
  for (let y = 0; y < side; y += 1) {
    for (let x = 0; x < side; x += 1) {
      const at = (y * side + x) * 4;
      // The fill colour #e0b090 in decimal, fully opaque. Rounding may shift a channel by two
      // levels; a transparent gap fails on alpha.
      const isPlain = [224, 176, 144, 255].every(
        (level, i) => Math.abs(pixels[at + i]! - level) < 3,
      );
      if (!isPlain) faults += 1;
    }
  }
  expect(faults).toBe(0);
});

test('eyes grow on the photo, while hat and background stay', async () => {
  const { image } = await loadPicture(referenceFaces.photo);
  const before = image.getContext('2d')!.getImageData(0, 0, side, side).data;
  const after = warp(image, biggerEyes);
  const changeAround = (x: number, y: number) => {
    let sum = 0;
    for (let dy = -20; dy < 20; dy += 1) {
      for (let dx = -20; dx < 20; dx += 1) {
        // Four bytes a pixel, of which only the first, red, is compared.
        const at = ((y + dy) * side + x + dx) * 4;
        sum += Math.abs(after[at]! - before[at]!);
      }
    }
    // The square holds 40 × 40 samples.
    return sum / 1600;
  };
  const [left, right] = [changeAround(290, 362), changeAround(462, 356)];
  const still = Math.max(changeAround(370, 90), changeAround(690, 400), changeAround(60, 560));
  // Takes the eye that changed less and the still spot that changed most, so one strongly changed
  // eye can't make up for the other.
  expect(Math.min(left, right)).toBeGreaterThan(2 * still);
});
