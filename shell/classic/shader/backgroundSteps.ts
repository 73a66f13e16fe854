/*
 * Works out from the background config which steps its one shader performs and whether colour
 * grade and paint compete for it. Both answers rest on isCombined, which needs the flag as well as
 * the asset and both sets of options. They are plain functions of the config, and a missing config
 * counts as disabled.
 */
import {
  type BackgroundSegmentationConfig,
  samplesLut,
  showsWrittenShader,
} from '../../../document/manifest/backdrop';

export interface BackgroundStep {
  readonly label: string;
  readonly detail: string;
}

/** The grade and the paint were generated into one shader. */
const isCombined = (config: BackgroundSegmentationConfig) =>
  Boolean(config.lutCombine && config.lutAsset && config.presetOptions && config.lutOptions);

/** Grade and paint each want the one background shader for themselves. */
export function hasRivalGrade(config: BackgroundSegmentationConfig = {}): boolean {
  // With lutCombine on but lutOptions absent, the two are not combined, so an asset and paint
  // options together still count as rivals.
  const { enabled, mode, lutAsset, presetOptions } = config;
  const hasBoth = Boolean(lutAsset && presetOptions);
  return enabled === true && mode === 'custom' && hasBoth && !isCombined(config);
}

/** What the background shader does with a frame, in order. */
export function backgroundSteps(config: BackgroundSegmentationConfig = {}): BackgroundStep[] {
  // These defaults decide for a sparse config: `{ enabled: true }` alone gives the single step
  // “Blur background”.
  const { enabled = false, mode = 'blur', presetOptions, lutOrder = 'beforePaint' } = config;
  if (!enabled) return [];
  if (mode !== 'custom') {
    const label = mode === 'blur' ? 'Blur background' : 'Replace background';
    return [{ label, detail: 'built-in segmentation shader' }];
  }
  // Any other text runs in the place of the paint.
  const target = showsWrittenShader(config) ? undefined : presetOptions?.target;
  const gradeOf = (detail: string) => ({ label: 'Colour grade (LUT)', detail });
  // The order of the rows is the order of the steps. The grade has three rows, of which at most
  // one holds. Combined, with target 'both' and no lutOrder, the result is grade, background,
  // silhouette; with 'afterPaint' the grade comes last.
  const rules: readonly (readonly [isRun: boolean, step: BackgroundStep])[] = [
    [
      isCombined(config) && lutOrder === 'beforePaint',
      gradeOf('camera only — painted fills keep their exact colour'),
    ],
    [
      target === 'background' || target === 'both',
      { label: 'Paint background', detail: 'where the mask says “not person”' },
    ],
    [
      target === 'silhouette' || target === 'both',
      { label: 'Paint silhouette', detail: 'where the mask says “person”' },
    ],
    [
      isCombined(config) && lutOrder === 'afterPaint',
      gradeOf('the composited result — painted fills graded too'),
    ],
    [
      !isCombined(config) && samplesLut(config),
      gradeOf('standalone — NOT combined with the paint'),
    ],
  ];
  return rules.filter(([isRun]) => isRun).map(([, step]) => step);
}
