/*
 * Opens filters with small 3D models on a test stage, draws them with made-up face and hand
 * points, and judges the result by where red shows. One red square serves as the model in nearly
 * all tests, so its place, size, tilt or absence tells what the anchors, occlusion, reflection and
 * material rules did. The stage helpers fill in the usual entry and manifest, and each test
 * overrides what it is about.
 */
import { expect, test } from 'vitest';
import type { FilterManifest, ManifestAssetEntry } from '../../../document/filterManifest';
import { buildGlb } from '../../../gltf/testing/buildGlb';
import { frontalFace, openHand, TestStage } from './testing/drawFilter';

/** A glowing red square, two centimetres wide, that faces the camera. */
function redSquare(): Uint8Array {
  // Two triangles of three corners each, without an index list; hence the count of 6 below.
  const corners = [-1, -1, 0, 1, -1, 0, 1, 1, 0, -1, -1, 0, 1, 1, 0, -1, 1, 0];
  const data = new Uint8Array(Float32Array.from(corners).buffer);
  return buildGlb(
    {
      asset: { version: '2.0' },
      scenes: [{ nodes: [0] }],
      nodes: [{ mesh: 0 }],
      meshes: [{ primitives: [{ attributes: { POSITION: 0 }, material: 0 }] }],
      materials: [{ name: 'Glow', emissiveFactor: [1, 0, 0], doubleSided: true }],
      accessors: [
        {
          bufferView: 0,
          componentType: 5126,
          count: 6,
          type: 'VEC3',
          min: [-1, -1, 0],
          max: [1, 1, 0],
        },
      ],
      bufferViews: [{ buffer: 0, byteLength: data.length }],
      buffers: [{ byteLength: data.length }],
    },
    data,
  );
}

const face = frontalFace(0.5, 0.5, 0.5);
/**
 * With every light off, the square shows just its own glow and whatever it reflects, so the colour
 * checks stay exact.
 */
const light = { ambientIntensity: 0, toneMapping: 'none', key: { intensity: 0 } };

const stageWith = (entry: ManifestAssetEntry, more: Partial<FilterManifest> = {}) =>
  stageWithAll([entry], more);

/**
 * Entries become the assets m0, m1 and so on, each laid over the shared defaults. What is passed
 * in `more` replaces whole sections: a test that gives its own metadata must ask for face tracking
 * again.
 */
async function stageWithAll(entries: readonly ManifestAssetEntry[], more: Partial<FilterManifest>) {
  const stage = new TestStage();
  const model = { type: 'model3d', file: 'square.glb', faceAnchor: 'canonical' };
  const assets = Object.fromEntries(entries.map((entry, at) => [`m${at}`, { ...model, ...entry }]));
  await stage.open(
    { metadata: { faceTrackingRequired: true }, lighting: light, ...more, assets },
    { 'square.glb': redSquare() },
  );
  return stage;
}

/**
 * Blue is not looked at. The limit on green also makes a red square that mirrors a green picture
 * count as not red.
 */
const isRed = ([red, green]: readonly number[]) => red! > 200 && green! < 60;

test('a model keeps its place on the head, and goes when the face does', async () => {
  // The picture is thus 36 cm high, and 8 cm to the side are 0.22 of it: the square is expected
  // near 0.72, and near 0.52 once the face has moved to 0.3.
  const stage = await stageWith({ position: [8, 0, 0] });
  stage.draw({ findings: { face } });
  // The test face is 18 cm high on half of the picture.
  expect([0.5, 0.72, 0.9].map((x) => isRed(stage.at(x, 0.5)))).toEqual([false, true, false]);
  stage.draw({ findings: { face: frontalFace(0.3, 0.7, 0.5) } });
  expect([isRed(stage.at(0.72, 0.5)), isRed(stage.at(0.52, 0.7))]).toEqual([false, true]);
  stage.draw();
  expect(isRed(stage.at(0.52, 0.7))).toBe(false);
});

test('a model on the hand goes where its part of the hand goes', async () => {
  const handAnchor = { startLandmark: 0, endLandmark: 9, position: 0.5, scale: 1 };
  const stage = await stageWith({ handAnchor, faceOcclusion: false });
  // A face alone must not bring up a model that hangs on the hand.
  stage.draw({ findings: { face } });
  expect(isRed(stage.at(0.5, 0.5))).toBe(false);
  stage.draw({ findings: { hand: openHand() } });
  expect([0.5, 0.6, 0.7, 0.9].map((y) => isRed(stage.at(0.5, y)))).toEqual([
    false,
    false,
    true,
    false,
  ]);
});

test('a model mirrors the camera’s picture when the filter has it do so', async () => {
  const reflection = { iblEnabled: false, liveReflectEnabled: true, envReflect: 1 };
  // The square's glow has no green, so green in its middle can only come from the camera's
  // picture.
  const picture = { colour: [0, 200, 0], findings: { face } } as const;
  const greenIn = async (more: Partial<FilterManifest>) => {
    const stage = await stageWith({ position: [0, 0, 12] }, more);
    stage.draw(picture);
    expect(stage.renderer.notDrawn).toEqual([]);
    return stage.at(0.5, 0.5)[1]!;
  };
  expect(await greenIn({})).toBeLessThan(20);
  expect(await greenIn({ reflection })).toBeGreaterThan(60);
});

test('two models of one file keep their own looks', async () => {
  const reflection = { iblEnabled: false, liveReflectEnabled: true, envReflect: 1 };
  // Only the first entry asks for reflection. If the two shared materials because they share a
  // file, both would turn out alike.
  const stage = await stageWithAll(
    [{ position: [-4, 0, 12], reflection }, { position: [4, 0, 12] }],
    {},
  );
  stage.draw({ colour: [0, 200, 0], findings: { face } });
  const row = Array.from({ length: 100 }, (_, x) => stage.at(x / 100, 0.5));
  const [left, right] = [row.slice(0, 50), row.slice(50)];
  expect(left.some(isRed)).toBe(false);
  expect(right.some(isRed)).toBe(true);
});

test('a glued model stretches with the skin, others move in one piece', async () => {
  // A copy, since the other tests draw the same face.
  const shouting = face.slice();
  // All points below the mouth go down.
  for (let at = 0; at < 468; at += 1) if (face[at * 3 + 1]! > 0.62) shouting[at * 3 + 1]! += 0.1;
  const heights = [];
  for (const glue of [true, false]) {
    const stage = await stageWith({
      faceAnchor: { preset: 'chin', glue },
      position: [0, 4, 6],
      scale: 4,
      faceOcclusion: false,
    });
    // Counts the red pixels down the middle column of a picture 200 pixels high. The chin drops by
    // 0.1, or 20 pixels: a glued square must grow by a good part of that, a stiff one may move but
    // must keep its height.
    const height = (points: typeof face) => {
      stage.draw({ findings: { face: points }, size: 200 });
      return Array.from({ length: 200 }, (_, y) => stage.at(0.5, y / 200)).filter(isRed).length;
    };
    heights.push(height(shouting) - height(face));
  }
  expect(heights[0]).toBeGreaterThan(8);
  expect(Math.abs(heights[1]!)).toBeLessThan(3);
});

test('a hand before the face hides what the head wears, when the filter asks for it', async () => {
  const seen = [];
  // Each round notes the same place with the hand and without it. Only the filter that asks for
  // hand occlusion may lose the red, and only while the hand is there.
  for (const handOcclusionRequired of [true, false]) {
    const metadata = { faceTrackingRequired: true, handOcclusionRequired };
    const stage = await stageWith({ position: [0, -5, 12], scale: 2 }, { metadata });
    stage.draw({ findings: { face, hand: openHand() } });
    const withHand = isRed(stage.at(0.5, 0.7));
    stage.draw({ findings: { face } });
    seen.push([withHand, isRed(stage.at(0.5, 0.7))]);
  }
  expect(seen).toEqual([
    [false, true],
    [true, true],
  ]);
});

test('a prop of a game rides on the head, and turns as much as it should', async () => {
  const turned = face.slice();
  // The head leans by 45 degrees.
  for (let at = 0; at < turned.length; at += 3) {
    // Turned around the middle of the picture, where the face is centred, so the head leans
    // without moving away.
    const [x, y] = [face[at]! - 0.5, face[at + 1]! - 0.5];
    turned[at] = 0.5 + (x - y) * Math.SQRT1_2;
    turned[at + 1] = 0.5 + (x + y) * Math.SQRT1_2;
  }
  const corners = [];
  for (const followRotation of [true, false]) {
    const headAnchor = { enabled: true, mode: 'drive', followRotation };
    const stage = await stageWith({ gameWorld: true, headAnchor, position: [0, 0, 12], scale: 4 });
    expect(stage.renderer.notDrawn).toEqual([]);
    stage.draw({ findings: { face: turned }, size: 200 });
    const reds = Array.from({ length: 200 * 200 }, (_, at) => at).filter((at) =>
      isRed(stage.at((at % 200) / 200, Math.floor(at / 200) / 200)),
    );
    const columns = reds.map((at) => at % 200);
    const width = Math.max(...columns) - Math.min(...columns) + 1;
    // The width against the side of a square with the same area: 1 when it lies flat, about 1.41
    // when it stands on its corner. This makes the measure independent of the square's size.
    corners.push(width / Math.sqrt(reds.length));
  }
  // A square on its corner is wider than one that lies flat.
  expect(corners[0]).toBeGreaterThan(1.3);
  expect(corners[1]).toBeLessThan(1.1);
});

test('the head hides what lies behind it, unless the model says otherwise', async () => {
  // Four centimetres behind the face's origin, and twice as large.
  const behind = { position: [0, 0, -4], scale: 2 } as const;
  const seen = [];
  for (const faceOcclusion of [true, false]) {
    const stage = await stageWith({ ...behind, faceOcclusion });
    stage.draw({ findings: { face } });
    seen.push(isRed(stage.at(0.5, 0.5)));
  }
  expect(seen).toEqual([false, true]);
});

test('material rules dissolve a model as its trigger says', async () => {
  const dissolve = {
    enabled: true,
    static: false,
    startHidden: true,
    trigger: { binding: 'continuous', signal: 'jawOpen', smoothing: 0 },
  };
  // The pattern has to match the material's name in the model, Glow.
  const stage = await stageWith({
    position: [0, 0, 12],
    material: { 'Gl*': { preset: 'none', dissolve } },
  });
  stage.draw({ findings: { face }, seconds: 1 });
  expect(isRed(stage.at(0.5, 0.5))).toBe(false);
  const shouting = face.slice();
  // Lowers a single point, number 14, by a tenth of the picture. That must be enough for the jaw
  // to count as open and bring the hidden model back.
  shouting[14 * 3 + 1]! += 0.1;
  stage.draw({ findings: { face: shouting }, seconds: 2 });
  expect(isRed(stage.at(0.5, 0.5))).toBe(true);
});

test('a material that is masked stays solid, however faint its rule', async () => {
  const stage = await stageWith({
    position: [0, 0, 12],
    material: { '*': { alphaMode: 'mask', opacity: 0.45 } },
  });
  stage.draw({ findings: { face } });
  expect(isRed(stage.at(0.5, 0.5))).toBe(true);
});

test('a broken model costs only itself', async () => {
  const stage = new TestStage();
  await stage.open(
    { assets: { hat: { type: 'model3d', file: 'hat.glb' } } },
    { 'hat.glb': 'no model' },
  );
  stage.draw({ findings: { face } });
  // The camera's picture still comes through untouched, and the failure is reported once, under a
  // name made from the asset's key.
  expect(stage.at(0.5, 0.5)).toEqual([100, 100, 100]);
  expect(stage.renderer.notDrawn).toEqual([expect.stringMatching(/^Hat \(/)]);
});
