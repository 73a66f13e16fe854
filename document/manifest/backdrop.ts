import { asObject, type JsonObject, ownMember, stringOr } from '../../base/json';
import { withoutAssetsFolder, withoutExtension } from '../../base/paths';
import { type LutPassOptions, lutPassDefaults } from '../../shader/colour/lutPassShader';
import {
  buildSegmentationLutShader,
  buildSegmentationShader,
  type SegmentationOptions,
  segmentationDefaults,
} from '../../shader/colour/segmentationShader';
import { glslIdentifiers } from '../../shader/header/glslText';
import type { FilterManifest, PassInput } from '../filterManifest';
import { backdropBlurShader, backdropImageShader, backdropSequenceShader } from './backdropShaders';
import { cameraInput, orderBefore, passesExcept, regeneratedPass, withPasses } from './chainPasses';
import { passthroughPass, passthroughShaderText } from './defaultManifest';
import { merge, mergeAtPointer } from './pointer';
import { resolveAssetKey, resolveSequenceKey } from './projectFiles';

export const backgroundSegmentationPassId = 'background_segmentation';
/** Plays the backdrop's clip; written when the filter is packaged. */
export const bgSequencePassId = 'bg_sequence_pass';

/** `metadata.backgroundSegmentation`: what is drawn behind the person. */
export interface BackgroundSegmentationConfig extends JsonObject {
  readonly enabled?: boolean;
  readonly mode?: 'blur' | 'replace' | 'replaceSequence' | 'custom';
  /** Blur radius in pixels. */
  readonly blurStrength?: number;
  /** Half the width of the fade between person and backdrop, in mask units. */
  readonly edgeSoftness?: number;
  readonly backgroundImage?: string;
  readonly backgroundSequence?: string;
  readonly customShader?: string;
  /** The author's own shader, while a generated one has its place. */
  readonly keptShader?: KeptShader;
  /** A custom shader that paints the whole frame and needs no person mask. */
  readonly fullFrame?: boolean;
  readonly presetOptions?: Partial<SegmentationOptions>;
  readonly lutCombine?: boolean;
  readonly lutAsset?: string;
  readonly lutOptions?: Partial<LutPassOptions>;
  readonly lutOrder?: 'beforePaint' | 'afterPaint';
  readonly lutSampler?: string;
}

type KeptShader = Pick<BackgroundSegmentationConfig, 'customShader' | 'fullFrame'>;

export function presetOptionsOf(config: BackgroundSegmentationConfig): SegmentationOptions {
  return withDefaults(segmentationDefaults, config.presetOptions);
}

/** A stored setting of the wrong make counts as none. */
function withDefaults<Options extends object>(defaults: Options, stored: unknown): Options {
  const usable = Object.entries(defaults).map(([name, usual]) => {
    const value = ownMember(stored, name);
    return [name, typeof value === typeof usual ? value : usual];
  });
  return Object.fromEntries(usable) as Options;
}

/** Whether somebody wrote the shader that the backdrop shows: what Studio generates can be had again. */
export function showsWrittenShader(config: BackgroundSegmentationConfig): boolean {
  return config.mode === 'custom' && holdsWrittenShader(config);
}

function holdsWrittenShader(config: BackgroundSegmentationConfig): boolean {
  const { customShader } = config;
  return (
    hasText(customShader) &&
    customShader !== buildSegmentationShader(presetOptionsOf(config)).shader &&
    customShader !== gradedShader(config)
  );
}

/** The shader that somebody wrote for this backdrop, whatever it shows now. */
export function writtenShader(config: BackgroundSegmentationConfig): KeptShader | undefined {
  const { customShader, fullFrame, keptShader } = config;
  return holdsWrittenShader(config) ? { customShader, fullFrame: fullFrame === true } : keptShader;
}

/** The manifest's backdrop block with a patch over it; the store action takes the result. */
export function mergeSegmentationConfig(
  manifest: FilterManifest,
  patch: Partial<BackgroundSegmentationConfig>,
): BackgroundSegmentationConfig {
  const config = merge(manifest.metadata?.backgroundSegmentation, patch);
  return typeof config.enabled === 'boolean' ? config : { ...config, enabled: true };
}

/** Keeps the block, the requirement flags and the generated pass in step. */
export function setBackdrop(
  manifest: FilterManifest,
  config: BackgroundSegmentationConfig | null,
): FilterManifest {
  const others = passesExcept(
    manifest,
    backgroundSegmentationPassId,
    // An opened package brings the pass along, and only a clip has a use for it.
    ...(config?.mode === 'replaceSequence' ? [] : [bgSequencePassId]),
  );
  if (!config) {
    const cleared = mergeAtPointer(manifest, '/metadata', {
      backgroundSegmentation: undefined,
      backgroundSegmentationRequired: false,
      compositesOwnBackground: undefined,
    });
    return withPasses(cleared, others.length > 0 ? others : [passthroughPass]);
  }
  const described = mergeAtPointer(manifest, '/metadata', {
    backgroundSegmentation: config,
    ...backdropRequirements(config),
  });
  const pass = {
    id: backgroundSegmentationPassId,
    shader: backdropShader(config),
    inputs: [cameraInput, ...backdropInputs(manifest, config)],
    order: orderBefore(others),
    // Without the mask a shader of the author's could still paint over the whole frame.
    ...(config.enabled === false && { enabled: false }),
  };
  return withPasses(described, [regeneratedPass(manifest, pass), ...others]);
}

/** A new backdrop: of the one before, only a shader that somebody wrote is kept, with the files it reads. */
export function replaceBackdrop(
  manifest: FilterManifest,
  config: BackgroundSegmentationConfig,
): FilterManifest {
  const before: BackgroundSegmentationConfig = asObject(manifest.metadata?.backgroundSegmentation);
  const keptShader = writtenShader(before);
  if (!keptShader) return setBackdrop(manifest, config);
  const { backgroundImage, lutAsset, lutSampler } = before;
  const files = { backgroundImage, lutAsset, lutSampler };
  return setBackdrop(manifest, merge({}, { ...files, ...config, keptShader }));
}

/** What the metadata asks of the engine for this backdrop. */
export function backdropRequirements({ mode, fullFrame, enabled }: BackgroundSegmentationConfig) {
  const paintsAlone = mode === 'custom' && fullFrame === true;
  const needsMask = paintsAlone ? false : enabled;
  return { backgroundSegmentationRequired: needsMask, compositesOwnBackground: needsMask };
}

export function backdropShader(config: BackgroundSegmentationConfig): string {
  switch (config.mode) {
    case 'blur':
      return backdropBlurShader(config);
    case 'replace':
      return hasText(config.backgroundImage) ? backdropImageShader(config) : passthroughShaderText;
    case 'replaceSequence':
      return hasText(config.backgroundSequence)
        ? backdropSequenceShader(config)
        : passthroughShaderText;
    case 'custom':
      return hasText(config.customShader) ? customBackdropShader(config) : passthroughShaderText;
    default:
      return passthroughShaderText;
  }
}

/** The text behind a custom backdrop, as it runs. */
export function customBackdropShader(config: BackgroundSegmentationConfig): string {
  const { customShader, lutCombine } = config;
  if (!hasText(customShader)) return stringOr(customShader);
  const graded = gradedShader(config);
  if (lutCombine && graded) return graded;
  // What was generated with a grade goes on without it.
  return customShader === graded
    ? buildSegmentationShader(presetOptionsOf(config)).shader
    : customShader;
}

/** The generated paint with the backdrop's colour table folded in, where there is one. */
export function gradedShader(config: BackgroundSegmentationConfig): string | undefined {
  const { lutAsset, presetOptions, lutOptions, lutOrder } = config;
  if (!(lutAsset && presetOptions && lutOptions)) return undefined;
  return buildSegmentationLutShader({
    seg: presetOptionsOf(config),
    lut: withDefaults(lutPassDefaults, lutOptions),
    lutSize: lutOptions.lutSize || lutPassDefaults.lutSize,
    order: lutOrder || 'beforePaint',
  }).shader;
}

const lutSamplerOf = (config: BackgroundSegmentationConfig) =>
  config.lutSampler || lutPassDefaults.samplerName;

/** Whether the custom shader that runs reads the backdrop's colour table. */
export const samplesLut = (config: BackgroundSegmentationConfig): boolean =>
  glslIdentifiers(customBackdropShader(config)).has(lutSamplerOf(config));

function backdropInputs(
  manifest: FilterManifest,
  config: BackgroundSegmentationConfig,
): PassInput[] {
  const input = (type: PassInput['type'], uniformName: string, reference: unknown): PassInput[] =>
    hasText(reference)
      ? [{ type, uniformName, source: inputSource(manifest, type, reference) }]
      : [];
  switch (config.mode) {
    case 'replace':
      return input('asset', 'backgroundImage', config.backgroundImage);
    case 'replaceSequence':
      return input('sequence', 'seqTexture', config.backgroundSequence);
    case 'custom':
      // A file that is gone must not hold up a shader that has no use for it.
      return [
        ...(samplesLut(config) ? input('asset', lutSamplerOf(config), config.lutAsset) : []),
        ...(customBackdropShader(config).includes('uniform sampler2D backgroundImage')
          ? input('asset', 'backgroundImage', config.backgroundImage)
          : []),
      ];
    default:
      return [];
  }
}

/** Blocks name files, inputs name keys; a file that is not declared yet gets the key it will have. */
function inputSource(manifest: FilterManifest, type: PassInput['type'], reference: string): string {
  const resolve = type === 'sequence' ? resolveSequenceKey : resolveAssetKey;
  return resolve(manifest, reference) ?? withoutExtension(withoutAssetsFolder(reference));
}

function hasText(text: unknown): text is string {
  return stringOr(text).trim() !== '';
}
