/*
 * Compares the viewport's frame time with that of a bare render in the same page, once openScene
 * has put the models there for both.
 */
import { measure } from '../../scripts/benchHarness';
import { launchWithScript } from '../../scripts/pageScript';

const { ask, close } = await launchWithScript('scene/viewport/testing/frameCost.tsx');
await ask('openScene()');
await measure('3D scene: a frame with three models, against drawing the same in bare three.js', {
  ours: () => ask('frameTime()'),
  bare: () => ask('bareFrameTime()'),
  limit: 1.5,
});
await close();
