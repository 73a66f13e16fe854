/*
 * Draws a plain skin-coloured picture with a known face through the renderer and reads single
 * pixels back. Beauty settings arrive either in the manifest, through `stageWith`, or as live ops
 * through `applyBeauty`, and a test compares places that should change with places that should
 * not. Places are fractions of the picture, with y growing downwards. Where nothing is painted,
 * the pixel has to equal the skin colour exactly.
 */
import { expect, test } from 'vitest';
import type { JsonObject } from '../../../base/json';
import { CANONICAL_FACE_UVS } from '../../../scene/geometry/canonicalFaceMesh';
import { frontalFace, pictureFile, TestStage } from './testing/drawFilter';

/**
 * Holds three numbers for each landmark, x and y first, so landmark n starts at n * 3.
 */
const face = frontalFace(0.5, 0.5, 0.8);
const skin = [200, 150, 130] as const;
const picture = { size: 200, colour: skin, findings: { face } };
/** Of the test face, in fractions of the picture. */
const [lowerLip, cheek, outside] = [
  [0.5, 0.72],
  [0.36, 0.5],
  [0.02, 0.5],
] as const;

async function stageWith(metadata: JsonObject) {
  const stage = new TestStage();
  await stage.open({ metadata: { faceTrackingRequired: true, ...metadata } });
  return stage;
}

test('makeup colours its own part of the face, live and without a rebuild', async () => {
  const stage = await stageWith({ beauty: { lipstick: { style: 0, color: 0, intensity: 1 } } });
  stage.draw(picture);
  const [red, green] = stage.at(...lowerLip);
  expect(red! - green!).toBeGreaterThan(80);
  expect([stage.at(...cheek), stage.at(...outside)]).toEqual([skin, skin]);

  // Intensity 0 on layer 0 takes the lipstick off again, and layer 2 puts blush on the cheeks,
  // both on the stage that is already open.
  stage.renderer.applyBeauty([
    { t: 'makeup', layer: 0, style: 0, r: 0, g: 0, b: 0, i: 0 },
    { t: 'makeup', layer: 2, style: 0, r: 0.2, g: 0.2, b: 1, i: 1 },
  ]);
  stage.draw(picture);
  expect(stage.at(...lowerLip)).toEqual(skin);
  expect(stage.at(...cheek)[2]).toBeGreaterThan(skin[2] + 10);
  // Without a face BeautyStage.draw returns at once, so the blush must vanish although it is still
  // set.
  stage.draw({ ...picture, findings: {} });
  expect(stage.at(...cheek)).toEqual(skin);
});

test('foundation fades out towards the hairline', async () => {
  const stage = await stageWith({ beauty: { foundation: { coverage: 1, rgb: [0.2, 0.2, 1] } } });
  stage.draw(picture);
  // Samples lie 0.02 below landmarks 205, 9 and 10. The shader fades the tone from nothing at the
  // height of landmark 10 to full at landmark 8, so the sample near 10 should stay close to bare
  // skin while the one near 9 is clearly bluer.
  const [cheekBlue, browBlue, foreheadBlue] = [205, 9, 10].map(
    (point) => stage.at(face[point * 3]!, face[point * 3 + 1]! + 0.02)[2]!,
  );
  expect(cheekBlue).toBeGreaterThan(skin[2] + 20);
  expect(browBlue).toBeGreaterThan(foreheadBlue! + 20);
  expect(Math.abs(foreheadBlue! - skin[2])).toBeLessThan(8);
});

test('a split look leaves the right half of the picture bare', async () => {
  const stage = await stageWith({});
  stage.renderer.applyBeauty([{ t: 'makeup', layer: 2, style: 0, r: 0.2, g: 0.2, b: 1, i: 1 }]);
  const [left, right] = [cheek, [1 - cheek[0], cheek[1]]] as const;
  // Tells for the left and the right cheek, at x 0.36 and 0.64, whether the pixel is still exactly
  // the skin colour.
  const isBare = (isBeautySplit: boolean) => {
    stage.draw({ ...picture, isBeautySplit });
    return [left, right].map((place) => `${stage.at(...place)}` === `${skin}`);
  };
  expect([isBare(false), isBare(true)]).toEqual([
    [false, false],
    [false, true],
  ]);
});

const [eyeU, eyeV] = CANONICAL_FACE_UVS[263]!;
const brushed = (u: number) => {
  // The stroke is centred on landmark 263, the one at whose height the test looks for the bar.
  const stroke = { brush: 'drag', centre: { u: eyeU, v: eyeV }, radius: 0.5, dir: { u, v: 0 } };
  return { features: [{ id: 'eye', name: 'Eye', symmetric: false, strokes: [stroke] }] };
};

test.each([
  ['a reshape value', { beauty: { reshape: { eyeSpacing: 1 } } }],
  ['a brushed warp', { faceReshape2d: brushed(0.03) }],
])('%s moves the skin around what it names', async (_, metadata) => {
  const stage = await stageWith(metadata);
  // A black bar through the eye that lies to the right.
  const bar = (face[263 * 3]! + face[362 * 3]!) / 2;
  stage.draw({
    ...picture,
    // The bar is 0.02 wide, about four of the 200 pixels, and begins some 0.01 to the left of
    // `bar`.
    colour: (x) => (Math.abs(x - bar) < 0.01 ? [0, 0, 0] : [255, 255, 255]),
  });
  // Finds the first of the darkest pixels in a row, which is the bar's left edge and not its
  // middle.
  const barAt = (y: number) => {
    const reds = Array.from({ length: 200 }, (_, x) => stage.at(x / 200, y)[0]!);
    return reds.indexOf(Math.min(...reds)) / 200;
  };
  // An unmoved bar would read about bar - 0.01, so this asks for a shift of roughly three pixels.
  // In the row near the bottom that same reading lies within the 0.015 allowed, so there the bar
  // must have stayed.
  expect(barAt(face[263 * 3 + 1]!)).toBeGreaterThan(bar + 0.005);
  expect(Math.abs(barAt(0.975) - bar)).toBeLessThan(0.015);
});

test.each([
  ['normal', [128, 128, 128]],
  ['multiply', [100, 75, 65]],
  ['Soft_Light', [200, 150, 130]],
])('artwork lies on the skin, as a mask or a layer, blended as "%s"', async (blendMode, colour) => {
  const files = { 'art.png': await pictureFile('rgb(128 128 128)') };
  const mask = { enabled: true, textureFile: 'art.png', blendMode };
  // The same artwork comes once as a face mask and once as a layer of a beauty effect, and both
  // have to give the same colour.
  const manifests = [
    { metadata: { faceMask: mask }, assets: { art: { type: 'texture', file: 'art.png' } } },
    { type: 'beauty_effect', layers: [{ id: 'art', texture: 'art.png', blendMode }] },
  ];
  for (const manifest of manifests) {
    const stage = new TestStage();
    await stage.open(manifest as object, files);
    expect(stage.renderer.notDrawn).toEqual([]);
    stage.draw(picture);
    // Multiplying by grey 128 takes the skin's 200 to 200 * 128 / 255, about 100, and 150 and 130
    // to 75 and 65. Soft light with middle grey leaves the skin nearly as it was. The tolerance
    // covers rounding.
    const difference = stage.at(...cheek).map((level, at) => Math.abs(level - colour[at]!));
    expect(Math.max(...difference)).toBeLessThan(3);
    expect(stage.at(...outside)).toEqual(skin);
  }
});

test('the shader of a mask reads its artwork as one picture, and white without any', async () => {
  const fragmentShader = `uniform sampler2D uTexture;
varying vec2 vUv;
void main() { gl_FragColor = texture2D(uTexture, vUv); }`;
  const assets = {
    art: { type: 'texture', file: 'art.png' },
    steps: { type: 'sequence', folder: 'steps', fps: 1, frameCount: 2, loop: true },
  };
  const files = {
    'art.png': await pictureFile('#0000ff'),
    'assets/steps/frame000001.png': await pictureFile('#ff0000'),
    'assets/steps/frame000002.png': await pictureFile('#00ff00'),
  };
  const seen = [];
  for (const textureFile of [undefined, 'art.png', 'steps']) {
    const stage = new TestStage();
    const faceMask = { enabled: true, shaderMode: 'shader', fragmentShader, textureFile };
    await stage.open({ assets, metadata: { faceMask } }, files);
    stage.draw(picture);
    // At one frame a second, 1.5 seconds falls in the second picture of the sequence, the green
    // one. The mask without a texture and the one with a still picture must not change with time.
    stage.draw({ ...picture, seconds: 1.5 });
    seen.push(stage.at(...cheek));
  }
  expect(seen).toEqual([
    [255, 255, 255],
    [0, 0, 255],
    [0, 255, 0],
  ]);
});
