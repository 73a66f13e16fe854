/*
 * Times one step of a drag in the opened tool against a bare frame; openTool has to finish first.
 */
import { measure } from '../scripts/benchHarness';
import { launchWithScript } from '../scripts/pageScript';

const { ask, close } = await launchWithScript('calibration/testing/dragCost.tsx');
await ask('openTool()');
await measure('Fitting a shoe: a step of a drag, against drawing the same scene', {
  ours: () => ask('stepTime()'),
  bare: () => ask('bareFrameTime()'),
  limit: 1.5,
});
await close();
