/*
 * Draws filters on a test stage and reads single places of the result, to check that a hand
 * surface and hair effects colour their own part and leave the rest alone. The hair tests use a
 * painted head and a person mask made from the same function, so the two agree.
 */
import { expect, test } from 'vitest';
import { frontalFace, openHand, pictureFile, TestStage } from './testing/drawFilter';

const grey = [100, 100, 100] as const;
const skin = [230, 190, 170] as const;
const brown = [90, 50, 30] as const;

test('the hand surface covers palm and fingers, and nothing else', async () => {
  const stage = new TestStage();
  const handSurface = { textureFile: 'ink.png', tintColor: '#ffff00' };
  const assets = { ink: { type: 'texture', file: 'ink.png' } };
  await stage.open({ metadata: { handSurface }, assets }, { 'ink.png': await pictureFile('red') });
  stage.draw({ findings: { hand: openHand() } });
  const red = [255, 0, 0];
  const [palm, fingertip] = [stage.at(0.5, 0.65), stage.at(0.4, 0.22)];
  expect([palm, fingertip]).toEqual([red, red]);
  expect([stage.at(0.1, 0.3), stage.at(0.9, 0.9)]).toEqual([grey, grey]);
  stage.draw();
  expect(stage.at(0.5, 0.65)).toEqual(grey);
});

/** Brown hair around and beside the face, skin below it, and a wall behind. */
const paint = (x: number, y: number) => {
  // Outside the head's circle there is only neck or wall. The constants themselves are returned,
  // because the mask below tells the wall by identity, not by its numbers.
  if (Math.hypot(x - 0.5, y - 0.45) > 0.3) return y > 0.6 && Math.abs(x - 0.5) < 0.1 ? skin : grey;
  return Math.hypot(x - 0.5, (y - 0.5) * 0.8) < 0.18 ? skin : brown;
};
/**
 * The mask is 255 on hair and skin, 0 on the wall, judged at the centre of each of its pixels.
 */
const person = {
  pixels: new Uint8Array(64 * 64).map((_, at) =>
    paint(((at % 64) + 0.5) / 64, (Math.floor(at / 64) + 0.5) / 64) === grey ? 0 : 255,
  ),
  width: 64,
  height: 64,
};

test.each([
  ['dyed', { mode: 'color', color: [0, 0, 1, 1], intensity: 1 }],
  ['covered', { mode: 'disappear', fillSource: 'color', fillColor: [0, 0, 1, 1] }],
])('hair is %s, but not the face, the neck or the wall', async (_, hair) => {
  const stage = new TestStage();
  await stage.open({ metadata: { hairSegmentationRequired: true, hair } });
  expect(stage.renderer.notDrawn.join()).toContain('hair');
  stage.draw({ colour: paint, findings: { face: frontalFace(0.5, 0.5, 0.4), person } });
  const [crown, side] = [stage.at(0.5, 0.2), stage.at(0.26, 0.5)];
  // Brown has 60 less blue than red, so a lead of 80 cannot come from undyed hair.
  for (const [red, , blue] of [crown, side]) expect(blue! - red!).toBeGreaterThan(80);
  const others = [stage.at(0.5, 0.5), stage.at(0.5, 0.85), stage.at(0.05, 0.5)];
  expect(others).toEqual([skin, skin, grey]);
});
