/*
 * Draws small filters on a test stage and checks them by the colours found at single points and by
 * the lists of what could not be drawn. Points are given as shares of the picture, and colours as
 * bytes. A test opens its stage, draws once or more and then reads. Draws on one stage build on
 * each other, since the clock, the feedback picture and the last known face carry over, so the
 * order of the draws within a test matters.
 */
import { expect, test } from 'vitest';
import type { ChainPass, FilterManifest } from '../../../document/filterManifest';
import { frontalFace, pictureFile, shaderOf, TestStage } from './testing/drawFilter';

/**
 * What a point shows where the filter leaves the stage's default picture alone.
 */
const grey = [100, 100, 100];
const video = { type: 'video', uniformName: 'inputImageTexture' } as const;

/**
 * The extra fields are spread last, so a pass that names its own inputs replaces the video input
 * instead of adding to it.
 */
const pass = (id: string, shader: string, more: Partial<ChainPass> = {}): ChainPass => ({
  id,
  shader,
  inputs: [video],
  ...more,
});

async function stageWith(manifest: Partial<FilterManifest>, files = {}) {
  const stage = new TestStage();
  await stage.open(manifest, files);
  return stage;
}

// Each pass halves what it finds and adds its own colour, so the result gives the order away. Blue
// (0, 0, 1) becomes (0, 0.5, 0.5) and then (0.5, 0.25, 0.25), which is 128, 64, 64. The backdrop
// comes first despite its order of 9, and the pass after 3D comes last despite its -5.
test('passes run in their order, the backdrop first and those after 3D last', async () => {
  const add = (value: string) => shaderOf(`fragColor = vec4(scene.rgb * 0.5 + ${value}, 1.0);`);
  const stage = await stageWith({
    chain: {
      passes: [
        pass('over', add('vec3(0.5, 0.0, 0.0)'), { after3D: true, order: -5 }),
        pass('second', add('vec3(0.0, 0.5, 0.0)'), { order: 2 }),
        pass('hidden', shaderOf('fragColor = vec4(1.0);'), { enabled: false }),
        pass('background_segmentation', shaderOf('fragColor = vec4(0.0, 0.0, 1.0, 1.0);'), {
          order: 9,
        }),
      ],
    },
  });
  stage.draw();
  expect(stage.at(0.5, 0.5)).toEqual([128, 64, 64]);
});

test('shaders get time, size, the face and their own values; dead names read zero', async () => {
  const names = `uniform float iTime; uniform vec2 iResolution; uniform int u_hasFace;
    uniform vec2 u_landmarks2D[478]; uniform vec2 u_faceCenter; uniform vec2 u_leftEyePos;
    uniform vec3 mine; uniform float strength;`;
  // Each fifth of the width shows one group of values, and the reads below hit the middle of each:
  // 0.1 * 5 truncates to 0, and 0.9 * 5 to 4.
  const body = `vec4 parts[5] = vec4[5](
      vec4(iTime, iResolution.x / 1000.0, float(u_hasFace), 1.0),
      vec4(u_landmarks2D[1], 0.0, 1.0),
      vec4(u_faceCenter, u_leftEyePos.x, 1.0),
      vec4(mine, 1.0),
      vec4(strength, 0.0, 0.0, 1.0));
    fragColor = parts[int(textureCoordinate.x * 5.0)];`;
  const uniforms = [{ name: 'mine', type: 'vec3', value: [0.2, 0.4, 0.6] }];
  const shader = shaderOf(body, names);
  const stage = await stageWith({ chain: { passes: [pass('probe', shader, { uniforms })] } });
  // This draw starts the clock. The next one, at 3.5 seconds, gives an iTime of 0.5, which reads
  // back as 128.
  stage.draw({ seconds: 3 });
  stage.draw({ seconds: 3.5, findings: { face: frontalFace(0.25, 0.5) } });
  const read = () => [0.1, 0.3, 0.5, 0.7, 0.9].map((x) => stage.at(x, 0.5));
  const [time, nose, centre, mine, strength] = read();
  // The 26 is a width of 100 pixels divided by 1000, and the 255 says that a face is there.
  expect(time).toEqual([128, 26, 255]);
  expect(nose![0]).toBe(64);
  // The face's centre at 0.25 reads as 64. The last zero is u_leftEyePos, a name that is accepted
  // but gets no position.
  expect(centre).toEqual([64, expect.any(Number), 0]);
  // The pass sets no value for strength, and it still reads as one, not zero.
  expect([mine, strength]).toEqual([
    [51, 102, 153],
    [255, 0, 0],
  ]);

  // The centre stays where the face was lost, but nothing says that there is one.
  stage.draw({ seconds: 9 });
  expect([read()[0]![2], read()[2]]).toEqual([0, centre]);
});

// Each quarter of the width shows one kind of input. The white second pass runs between the blue
// first and the third, so blue in the third quarter proves that a pass is found by its name and
// not by being the latest.
test('a pass reads pictures, sequences, other passes and its own last output', async () => {
  const declarations = `uniform sampler2D still; uniform highp sampler2DArray clip;
    uniform float u_currentFrame; uniform sampler2D before; uniform sampler2D last;`;
  const body = `float x = textureCoordinate.x;
    if (x < 0.25) fragColor = texture(still, vec2(0.5));
    else if (x < 0.5) fragColor = texture(clip, vec3(0.5, 0.5, u_currentFrame));
    else if (x < 0.75) fragColor = texture(before, vec2(0.5));
    else fragColor = vec4(texture(last, textureCoordinate).r + 0.2, 0.0, 0.0, 1.0);`;
  const inputs = [
    video,
    { type: 'asset', uniformName: 'still', source: 'plate' },
    { type: 'sequence', uniformName: 'clip', source: 'steps' },
    { type: 'previous_pass', uniformName: 'before', source: 'first' },
    { type: 'feedback', uniformName: 'last' },
  ] as const;
  const stage = await stageWith(
    {
      assets: {
        plate: { type: 'texture', file: 'assets/plate.png' },
        steps: { type: 'sequence', folder: 'steps', fps: 2, frameCount: 2 },
      },
      chain: {
        passes: [
          pass('first', shaderOf('fragColor = vec4(0.0, 0.0, 1.0, 1.0);')),
          pass('second', shaderOf('fragColor = vec4(1.0);'), { order: 1 }),
          pass('third', shaderOf(body, declarations), { inputs, order: 2 }),
        ],
      },
    },
    {
      'assets/plate.png': await pictureFile('#ff8000'),
      'assets/steps/frame000001.png': await pictureFile('#ff0000'),
      'assets/steps/frame000002.png': await pictureFile('#00ff00'),
    },
  );
  stage.draw({ seconds: 5 });
  // 0.6 seconds after the first draw, at 2 pictures a second, is 1.2, so the sequence shows its
  // second picture, the green one. The feedback has gained 0.2 twice by now: 0.4 * 255 = 102.
  stage.draw({ seconds: 5.6 });
  expect([0.1, 0.3, 0.6, 0.9].map((x) => stage.at(x, 0.5))).toEqual([
    [255, 128, 0],
    [0, 255, 0],
    [0, 0, 255],
    [102, 0, 0],
  ]);
});

test('the filter’s own colour table grades the whole picture', async () => {
  // Red changes fastest, as cube files want it, and each level counts down from 1, so the entry
  // for black holds white and the table inverts.
  const levels = [1, 0].flatMap((b) => [1, 0].flatMap((g) => [1, 0].map((r) => `${r} ${g} ${b}`)));
  const inverting = `LUT_3D_SIZE 2\n${levels.join('\n')}\n`;
  const lut = { texture: 'assets/negative.cube', intensity: 1 };
  const stage = await stageWith({ lut }, { 'assets/negative.cube': inverting });
  stage.draw({ colour: [255, 0, 51] });
  // The blue of 51 is 0.2 and lies between the two levels of the table, so 204 also shows that
  // entries are blended.
  expect(stage.at(0.5, 0.5)).toEqual([0, 255, 204]);
});

test('media lies where its transform says, in the frame and on the face', async () => {
  const layer = { type: 'media', source: 'dot', fit: 'stretch' } as const;
  const stage = await stageWith(
    {
      assets: { dot: { type: 'texture', file: 'dot.png' } },
      layers: [
        { ...layer, id: 'corner', transform: { position: [0.1, 0.2], size: [0.1, 0.1] } },
        {
          ...layer,
          id: 'over the head',
          attachment: 'face',
          transform: { position: [0, -0.6], size: [0.2, 0.2] },
        },
      ],
    },
    { 'assets/dot.png': await pictureFile('#00ff00') },
  );
  stage.draw({ findings: { face: frontalFace(0.6, 0.6, 0.4) } });
  const green = [0, 255, 0];
  // The picture is 0.1 wide and high around its centre, so it ends at 0.15 across and 0.25 down;
  // the other two points lie just outside.
  expect([stage.at(0.1, 0.2), stage.at(0.1, 0.3), stage.at(0.2, 0.2)]).toEqual([green, grey, grey]);
  // On the face the offset is scaled by the face's size: -0.6 * 0.4 = -0.24, which puts the centre
  // at 0.6 - 0.24 = 0.36.
  expect([stage.at(0.6, 0.36), stage.at(0.6, 0.6)]).toEqual([green, grey]);
  // Without a face the attached picture goes, while the one fixed in the frame stays.
  stage.draw();
  expect([stage.at(0.1, 0.2), stage.at(0.6, 0.36)]).toEqual([green, grey]);
});

const text = { type: 'text', position: [0.5, 0.8], fontSize: 30, color: [1, 0, 0] } as const;
/**
 * Looks along one row at a hundred points. The limit of 200 keeps the grey backdrop, with its red
 * of 100, from counting as text.
 */
const hasRed = (stage: TestStage, y: number) =>
  Array.from({ length: 100 }, (_, x) => stage.at(x / 100, y)).some(([red]) => red! > 200);

test('texts show their words and parameters, y counted from the bottom', async () => {
  const stage = await stageWith({
    metadata: { parameters: [{ name: 'score', type: 'text', default: 'MMM' }] },
    layers: [
      { ...text, id: 'score', text: '$PARAM(score)' },
      { ...text, id: 'none', text: '$PARAM(unknown)', position: [0.5, 0.2] },
    ],
  });
  stage.draw();
  // A text at 0.8 from the bottom appears in the row 0.2 from the top. The row at 0.8 stays empty
  // because an unknown parameter leaves no words.
  expect([hasRed(stage, 0.2), hasRed(stage, 0.8)]).toEqual([true, false]);
});

test('a text keeps its share of the picture in a large export', async () => {
  const stage = await stageWith({
    layers: [{ ...text, id: 'title', text: 'MMM', fontSize: 400, position: [0.5, 0.5] }],
  });
  const reds = [1280, 1920].map((size) => {
    stage.draw({ size });
    // Counting hits among 200 evenly spread points measures a share of the width, so the two sizes
    // can be compared directly.
    return Array.from({ length: 200 }, (_, x) => stage.at(x / 200, 0.5)).filter(([r]) => r! > 200);
  });
  // Guards the comparison below, which two blank pictures would pass as well.
  expect(reds[0]!.length).toBeGreaterThan(20);
  expect(Math.abs(reds[0]!.length - reds[1]!.length)).toBeLessThan(4);
});

test('texts lack what phones can’t draw, and say so', async () => {
  const stage = await stageWith({
    layers: [
      { ...text, id: 'greeting', text: 'Ж€' },
      { ...text, id: 'lost', text: 'MMM', position: [0.5, 0.2], fontAsset: 'gone' },
    ],
  });
  stage.draw();
  expect([hasRed(stage, 0.2), hasRed(stage, 0.8)]).toEqual([false, false]);
  // The names run from the top of the layer stack down, so the later of the two layers comes
  // first.
  expect(stage.renderer.notDrawn).toEqual([
    'Lost (its font: there is no asset "gone")',
    'Greeting (phones have no letter Ж €)',
  ]);
});

test('what is broken costs its own layer only, and is named', async () => {
  const stage = await stageWith(
    {
      assets: { torn: { type: 'texture', file: 'torn.png' } },
      layers: [
        { id: 'new', type: 'media', source: '' },
        { id: 'leaf', type: 'media', source: 'torn' },
      ],
      chain: {
        passes: [
          pass('broken_glow', shaderOf('fragColor = glow;')),
          pass('tint', shaderOf('fragColor = vec4(0.0, 1.0, 0.0, 1.0);'), { order: 1 }),
          pass(
            'late',
            shaderOf('fragColor = scene + texture(more, vec2(0.5));', 'uniform sampler2D more;'),
            {
              after3D: true,
              inputs: [{ type: 'previous_pass', uniformName: 'more', source: 'tint' }],
            },
          ),
        ],
      },
    },
    { 'assets/torn.png': 'no picture' },
  );
  stage.draw();
  // Green from the tint pass shows that the failed shader before it did not stop the chain, and
  // that the late pass was left out whole.
  expect(stage.at(0.5, 0.5)).toEqual([0, 255, 0]);
  expect(stage.renderer.notDrawn).toEqual([
    expect.stringMatching(/^Leaf \(/),
    'New (no file is chosen)',
    'Late (its input "more" is not bound after the 3D stage)',
    expect.stringMatching(/^Broken glow \(ERROR: 0:\d+: 'glow' : undeclared identifier/),
  ]);
  // Skips the two in the middle, which are not drawn but do not count as broken: one waits for a
  // file, the other asks for an input that its stage lacks.
  const [leaf, , , glow] = stage.renderer.notDrawn;
  expect(stage.renderer.broken).toEqual([leaf, glow]);
});

test('a shader whose picture is gone is broken, one whose picture is yet to be chosen is not', async () => {
  const shader = shaderOf('fragColor = texture(more, vec2(0.5));', 'uniform sampler2D more;');
  const reading = (id: string, source: string) =>
    pass(id, shader, { inputs: [{ type: 'asset', uniformName: 'more', source }] });
  const stage = await stageWith({
    chain: { passes: [reading('gone', 'sky'), reading('new', '')] },
  });
  // No draw is needed here, as the gaps are known once the filter is open.
  expect(stage.renderer.notDrawn).toHaveLength(2);
  expect(stage.renderer.broken).toEqual(['Gone (its input "more": there is no asset "sky")']);
});

test('whatever lacks its file is broken; what only phones can read is not', async () => {
  const stage = await stageWith(
    {
      assets: {
        hat: { type: 'model3d', file: 'hat.glb' },
        photo: { type: 'texture', file: 'photo.tga' },
      },
      layers: [
        { id: 'leaf', type: 'media', source: 'leaf' },
        { id: 'title', type: 'text', text: 'Hi', fontAsset: 'serif' },
        { id: 'photo', type: 'media', source: 'photo' },
      ],
      lut: { texture: 'warm.cube' },
      metadata: { handSurface: { textureFile: 'glove.png' } },
    },
    { 'assets/photo.tga': 'a picture that no browser reads' },
  );
  // Cuts off the reason in brackets. The plain sort goes by character code, which puts LUT before
  // Leaf.
  const names = stage.renderer.broken.map((text) => text.split(' (')[0]);
  expect(names.sort()).toEqual(['Hand surface', 'Hat', 'LUT', 'Leaf', 'Title']);
  expect(stage.renderer.notDrawn.join()).toContain('Photo (');
});

test('a mirrored picture is turned before the filter is drawn on it', async () => {
  const stage = await stageWith({
    chain: {
      passes: [
        pass('left', shaderOf('fragColor = textureCoordinate.x < 0.5 ? vec4(1.0) : scene;')),
      ],
    },
  });
  stage.draw({ isMirrored: true });
  // The filter paints the left half white. Had the mirroring come after it, the white would be on
  // the right.
  expect([stage.at(0.2, 0.5), stage.at(0.8, 0.5)]).toEqual([[255, 255, 255], grey]);
});

// Both rulers must read 75 at full and at half scale. The first does so only if iResolution keeps
// the full width: 0.75 * 100. The second counts drawn pixels, so at half scale it needs the real
// width: 37.5 / 50 * 100.
test.each([
  [
    'steps of some pixels reach as far in a smaller picture',
    'textureCoordinate.x * iResolution.x',
    75,
  ],
  [
    'shaders that count pixels learn how many are drawn',
    'gl_FragCoord.x / iResolution.x * 100.0',
    75,
  ],
])('%s', async (_, place, expected) => {
  const stage = new TestStage();
  // Dividing by 255 makes the byte that is read back equal to the measured number.
  const shader = shaderOf(`fragColor = vec4(${place} / 255.0);`, 'uniform vec2 iResolution;');
  await stage.open({ chain: { passes: [{ id: 'ruler', shader }] } });
  for (const scale of [1, 0.5]) {
    stage.draw({ scale });
    expect(Math.abs(stage.at(0.75, 0.5)[0]! - expected)).toBeLessThan(3);
  }
});
