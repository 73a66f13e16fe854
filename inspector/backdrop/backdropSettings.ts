import { stringOr } from '../../base/json';
import {
  type BackgroundSegmentationConfig,
  presetOptionsOf,
  showsWrittenShader,
  writtenShader,
} from '../../document/manifest/backdrop';
import {
  buildSegmentationShader,
  type SegmentationOptions,
} from '../../shader/colour/segmentationShader';

export type BackdropMode = 'blur' | 'image' | 'video' | 'colour' | 'shader';

type Patch = Partial<BackgroundSegmentationConfig>;

export function backdropMode(config: BackgroundSegmentationConfig): BackdropMode {
  const { mode } = config;
  if (mode === 'replace') return 'image';
  if (mode === 'replaceSequence') return 'video';
  if (mode !== 'custom') return 'blur';
  return showsWrittenShader(config) ? 'shader' : 'colour';
}

/** What the choice of a mode changes; a file that was chosen for it before is taken up again. */
export function patchForMode(
  config: BackgroundSegmentationConfig,
  mode: BackdropMode,
  choices: { readonly image?: string; readonly clip?: string },
): Patch {
  switch (mode) {
    case 'blur':
      return { mode: 'blur', enabled: true };
    case 'image':
      return {
        mode: 'replace',
        enabled: true,
        backgroundImage: stringOr(config.backgroundImage) || choices.image,
      };
    case 'video':
      return {
        mode: 'replaceSequence',
        enabled: true,
        backgroundSequence: stringOr(config.backgroundSequence) || choices.clip,
      };
    case 'colour':
      return { ...patchForColour(config), fullFrame: false, keptShader: writtenShader(config) };
    case 'shader':
      return {
        mode: 'custom',
        enabled: true,
        ...writtenShader(config),
        keptShader: undefined,
        // The paint with its colour table would run in place of the author's shader.
        lutCombine: false,
      };
  }
}

/** A plain colour behind the person, painted by a shader made for it. */
export function patchForColour(config: BackgroundSegmentationConfig, colour?: string): Patch {
  const presetOptions: SegmentationOptions = {
    ...presetOptionsOf(config),
    target: 'background',
    backgroundFill: 'color',
    ...(colour && { backgroundColor: colour }),
  };
  const customShader = buildSegmentationShader(presetOptions).shader;
  return { mode: 'custom', enabled: true, presetOptions, customShader };
}

/** A shader that the author wrote stays as it is; a generated one follows. */
export function patchForSoftness(
  config: BackgroundSegmentationConfig,
  edgeSoftness: number,
): Patch {
  if (backdropMode(config) !== 'colour' || !config.customShader) return { edgeSoftness };
  const presetOptions = { ...presetOptionsOf(config), edgeSoftness };
  return {
    edgeSoftness,
    presetOptions,
    customShader: buildSegmentationShader(presetOptions).shader,
  };
}

/** Whether the colour table bound to the backdrop can be folded into its shader. */
export function canFoldLut(config: BackgroundSegmentationConfig): boolean {
  const { lutAsset, lutOptions, presetOptions } = config;
  return stringOr(lutAsset) !== '' && Boolean(lutOptions && presetOptions);
}
