/*
 * Checks how many strokes a gesture makes of a pointer's path, and that photo and template agree
 * on texture coordinates. The gesture cases need no canvas: draw plays a list of points, the first
 * being the press, through a ReshapeGesture and collects what it reports.
 */
import { expect, test } from 'vitest';
import type { Vec2 } from '../../../document/filterManifest';
import { referenceFaces } from '../faces/referenceFaces';
import type { Reshape2dStroke, ReshapeBrush } from '../reshape2dAsset';
import { ReshapeGesture } from './reshapeGesture';

function draw(tool: ReshapeBrush, brushRadius: number, moves: Vec2[]): Reshape2dStroke[] {
  const strokes: Reshape2dStroke[] = [];
  const brush = { tool, brushRadius, brushStrength: 0.5 };
  const [start, ...rest] = moves;
  const gesture = new ReshapeGesture(referenceFaces.template, brush, start!, (stroke) =>
    strokes.push(stroke),
  );
  for (const to of rest) gesture.move(to);
  gesture.end();
  return strokes;
}

/** One pixel at a time. */
const across = (length: number) =>
  Array.from({ length: length + 1 }, (_, i): Vec2 => [300 + i, 400]);

// Twelve pixels with the smallest gap of six give dabs at 0, 6 and 12. Three pixels fall short of
// a push's gap of four, so end() makes the single push.
test.each<[string, ReshapeBrush, number, Vec2[], number]>([
  ['a press dabs once', 'bloat', 0.28, across(0), 1],
  ['a trail has a dab every half radius', 'shrink', 0.28, across(70), 3],
  ['however small the brush, dabs keep apart', 'bloat', 0.05, across(12), 3],
  ['a press with the drag brush pushes nothing', 'drag', 0.28, across(0), 0],
  ['a short drag is one push', 'drag', 0.28, across(3), 1],
  ['a long one is a chain with its rest', 'drag', 0.28, across(70), 3],
])('%s', (_name, tool, radius, moves, count) => {
  const strokes = draw(tool, radius, moves);
  expect(strokes).toHaveLength(count);
  // Pushes join end to start, so their sum is the whole way however many there are: 70 pixels give
  // 70 / 768 / 0.97, about 0.094.
  const pushed = strokes.reduce((sum, { dir }) => sum + (dir?.u ?? 0), 0);
  if (tool === 'drag') expect(pushed).toBeCloseTo((moves.length - 1) / 768 / 0.97);
});

test('a place on the photo is the same place of every face', () => {
  const { fit, pixelToUv } = referenceFaces.photo;
  const { fit: template } = referenceFaces.template;
  for (const landmark of [1, 33, 61, 152, 263, 454]) {
    const [x, y] = template.uvToPx(pixelToUv(fit.landmarks[landmark]!));
    expect(
      Math.hypot(x - template.landmarks[landmark]![0], y - template.landmarks[landmark]![1]),
    ).toBeLessThan(1);
  }
  // Past the chin, strokes go on downwards and don't jump back into the face.
  const [chinX, chinY] = fit.landmarks[152]!;
  const steps = [0, 3, 30].map((down) => pixelToUv([chinX, chinY + down])[1]);
  expect(steps[1]! - steps[0]!).toBeCloseTo(0.01, 2);
  // The other 27 pixels must go on adding to v, not stick at the chin's value.
  expect(steps[2]! - steps[1]!).toBeGreaterThan(0.03);
});
