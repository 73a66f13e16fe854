/*
 * Draws one probe pass on a test stage and reads back pixels to check the textures that shaders
 * get besides the camera's picture: person mask, depth and delayed picture. The probes fall back
 * to the plain scene when their flag is 0, so a grey of 100 means that the texture was reported as
 * absent.
 */
import { expect, test } from 'vitest';
import type { ChainPass } from '../../../document/filterManifest';
import { frontalFace, shaderOf, TestStage } from './testing/drawFilter';

const video = { type: 'video', uniformName: 'inputImageTexture' } as const;
const red = [255, 0, 0];

/**
 * The given pass is spread last, so a test can replace the inputs, as the depth test does.
 */
async function stageWith(pass: Partial<ChainPass>, metadata = {}) {
  const stage = new TestStage();
  await stage.open({ metadata, chain: { passes: [{ id: 'probe', inputs: [video], ...pass }] } });
  return stage;
}

/** The person fills the left half of the picture. */
const person = {
  pixels: new Uint8Array(16 * 16).map((_, at) => (at % 16 < 8 ? 255 : 0)),
  width: 16,
  height: 16,
};

test('the person mask keeps the person out of the backdrop', async () => {
  const body = `float mask = texture(segmentationMask, textureCoordinate).r;
    fragColor = u_hasSegmentationMask == 0 ? scene : mix(vec4(1.0, 0.0, 0.0, 1.0), scene, mask);`;
  const names = 'uniform sampler2D segmentationMask; uniform int u_hasSegmentationMask;';
  const stage = await stageWith({ shader: shaderOf(body, names) });
  stage.draw();
  // Without a person among the findings the flag must be 0; otherwise the backdrop would turn red
  // here.
  expect(stage.at(0.9, 0.5)).toEqual([100, 100, 100]);
  stage.draw({ findings: { person } });
  expect([stage.at(0.1, 0.5), stage.at(0.9, 0.5)]).toEqual([[100, 100, 100], red]);
});

test('depth grows from the nearest part of the head to 1 beside it', async () => {
  const body = `float far = texture(depth, textureCoordinate).r;
    fragColor = u_hasDepthMask == 1 ? vec4(far, 0.0, 0.0, 1.0) : scene;`;
  const shader = shaderOf(body, 'uniform sampler2D depth; uniform int u_hasDepthMask;');
  const stage = await stageWith({
    shader,
    inputs: [video, { type: 'depth_mask', uniformName: 'depth' }],
  });
  stage.draw({ findings: { face: frontalFace(0.3, 0.3, 0.4) } });
  // The crown lies straight above the nose and still on the head, so it must be farther than the
  // nose yet short of the 255 beside the head.
  const [nose, crown, wall] = [stage.at(0.3, 0.3), stage.at(0.3, 0.15), stage.at(0.7, 0.3)];
  expect(nose[0]).toBeGreaterThan(0);
  expect(crown[0]).toBeGreaterThan(nose[0]!);
  expect(crown[0]).toBeLessThan(255);
  expect(wall).toEqual(red);
  stage.draw();
  expect(stage.at(0.3, 0.3)).toEqual([100, 100, 100]);
});

test('a shader can look back as many pictures as the filter says', async () => {
  const body =
    'fragColor = u_hasDelayedFrame == 1 ? texture(u_previousFrame, textureCoordinate) : scene;';
  const names = 'uniform sampler2D u_previousFrame; uniform int u_hasDelayedFrame;';
  const metadata = { temporalEffectsRequired: true, frameDelayCount: 2 };
  const stage = await stageWith({ shader: shaderOf(body, names) }, metadata);
  const seen = [10, 20, 30, 40, 50].map((level, at) => {
    // A still is drawn larger than the pictures before it.
    stage.draw({ colour: [level, level, level], scale: at < 3 ? 0.5 : 1 });
    return stage.at(0.5, 0.5)[0];
  });
  // With a delay of 2 the first two pictures have nothing to look back on and show themselves. The
  // third shows 10, the fourth 20 and the fifth 30; the last two read pictures of half their size.
  expect(seen).toEqual([10, 20, 10, 20, 30]);
});
