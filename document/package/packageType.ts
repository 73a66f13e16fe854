/*
 * Works out which type a package carries, from the type word in its manifest and from what its
 * content needs. Words are first brought to one spelling; detection then looks at passes, layers,
 * assets, triggers and beauty settings. `packageTypeInfo` sets the detected type beside the
 * written one, and `resolvePackageType` falls back on it when neither an explicit type nor an
 * unknown written word decides. `withPackageType` puts the result into a shallow copy of the
 * manifest.
 */
import { asList, asObject, isObject, stringOr } from '../../base/json';
import type { ChainPass, FilterManifest, FilterType } from '../filterManifest';
import { isLayerShown, type LayerBlock, layerBlockList } from '../manifest/layerBlocks';
import { getAtPointer } from '../manifest/pointer';
import { beautyContractViolations } from './beautyContract';

export const packageTypeLabels: Readonly<Record<FilterType, string>> = {
  filter: 'Filter',
  effect: 'Effect',
  beauty_effect: 'Beauty effect',
  background: 'Background',
  game: 'Game',
};

export interface PackageTypeInfo {
  /** The type in force. */
  readonly type: FilterType;
  readonly detected: FilterType;
  /** Absent while the type follows the content. */
  readonly chosen?: FilterType;
  /**
   * Can be true only with a chosen type, since an automatic one is the detected one.
   */
  readonly mismatch: boolean;
}

/** Pass inputs that still allow a plain filter. */
const filterPassInputTypes: ReadonlySet<unknown> = new Set([
  'video',
  'asset',
  'pass',
  'previous',
  'texture',
  'lut',
  'image',
]);

/** Reads a type word in any common spelling, such as "Beauty Effect". */
export function normalisePackageType(text: unknown): FilterType | undefined {
  const word = packageTypeWord(text);
  // "Beauty Effect" already arrives as "beauty_effect" and passes the lookup below; this catches
  // the word without a separator, such as "BeautyEffect".
  if (word === 'beautyeffect') return 'beauty_effect';
  if (word === 'ar_effect') return 'effect';
  // An own-property check, so that inherited names such as "constructor" don't pass as types.
  return Object.hasOwn(packageTypeLabels, word) ? (word as FilterType) : undefined;
}

export function packageTypeWord(text: unknown): string {
  // Trimming comes first, or outer spaces would turn into underscores; a run of spaces and hyphens
  // gives just one, so " Beauty - Effect " becomes "beauty_effect".
  return stringOr(text)
    .trim()
    .toLowerCase()
    .replace(/[-\s]+/g, '_');
}

/** The choices of the type picker. */
export function packageTypeOptions(type: unknown): { value: FilterType; label: string }[] {
  const values: FilterType[] = ['filter', 'effect', 'beauty_effect'];
  const current = normalisePackageType(type);
  // Background and game are offered only to a manifest that already has that type.
  if (current && !values.includes(current)) values.push(current);
  return values.map((value) => ({ value, label: packageTypeLabels[value] }));
}

export function packageTypeInfo(manifest: FilterManifest): PackageTypeInfo {
  const detected = detectPackageType(manifest);
  if (asObject(manifest.metadata).studioTypeAuto === true) {
    return { type: detected, detected, mismatch: false };
  }
  // A missing or unknown word counts as an effect: with a single plain video filter pass and no
  // type, this gives type "effect", detected "filter" and a mismatch.
  const chosen = normalisePackageType(manifest.type) ?? 'effect';
  return { type: chosen, detected, chosen, mismatch: chosen !== detected };
}

/** The type to write into a package; a type word that nobody here knows is kept. */
export function resolvePackageType(manifest: FilterManifest, explicitType?: string): string {
  const explicit = normalisePackageType(explicitType);
  if (explicit) return explicit;
  const written = stringOr(manifest.type).trim();
  const follows = asObject(manifest.metadata).studioTypeAuto === true;
  // In automatic mode an unknown word isn't kept but gives way to the detected type.
  if (!follows && written && !normalisePackageType(written)) return written;
  return packageTypeInfo(manifest).type;
}

export function withPackageType(manifest: FilterManifest, explicitType?: string): FilterManifest {
  return { ...manifest, type: resolvePackageType(manifest, explicitType) };
}

/** The type that the manifest's content calls for. */
export function detectPackageType(manifest: FilterManifest): FilterType {
  const written = normalisePackageType(manifest.type);
  // Taken at their word, because no check of the content below leads to either.
  if (written === 'game' || written === 'background') return written;

  const passes = activePasses(manifest);
  // Comes before the beauty and filter checks, so one effect feature outweighs both.
  if (needsEffect(manifest) || !passes.every(hasPlainInputs)) return 'effect';

  const filters = passes.length > 0 || hasAssetOfType(manifest, 'lut');
  if (hasBeauty(manifest)) {
    // Beauty next to an active pass or a lut asset makes an effect, even if it keeps the contract.
    const isPlain = !filters && beautyContractViolations(manifest).length === 0;
    return isPlain ? 'beauty_effect' : 'effect';
  }
  // With nothing to go by, the written type stands, so an empty beauty effect stays one.
  return filters ? 'filter' : (written ?? 'effect');
}

/** True for a pass that only copies the camera picture. */
export function isPassthroughPass(pass: ChainPass): boolean {
  return (
    asList(pass.inputs).every((input) => asObject(input).type === 'video') &&
    !pass.shaderFile &&
    stringOr(pass.shader)
      .replace(/\s/g, '')
      .includes('voidmain(){fragColor=texture(inputImageTexture,textureCoordinate);}')
  );
}

function activePasses(manifest: FilterManifest): ChainPass[] {
  // A pass without `enabled` counts as switched on.
  return asList(asObject(manifest.chain).passes).filter(
    (pass): pass is ChainPass =>
      isObject(pass) && pass.enabled !== false && !isPassthroughPass(pass as ChainPass),
  );
}

function hasPlainInputs(pass: ChainPass): boolean {
  // An input without a type counts as video.
  return asList(pass.inputs).every((input) =>
    filterPassInputTypes.has(asObject(input).type ?? 'video'),
  );
}

function hasAssetOfType(manifest: FilterManifest, type: string): boolean {
  return Object.values(asObject(manifest.assets)).some((entry) => asObject(entry).type === type);
}

function needsEffect(manifest: FilterManifest): boolean {
  const { blendshapesRequired, handTrackingRequired } = asObject(manifest.metadata);
  return (
    Boolean(blendshapesRequired || handTrackingRequired) ||
    layerBlockList.some((block) => makesEffect(manifest, block)) ||
    hasAssetOfType(manifest, 'model3d') ||
    asList(manifest.layers).length > 0 ||
    asList(manifest.contourMasks).length > 0 ||
    Object.keys(asObject(manifest.triggers)).length > 0
  );
}

function makesEffect(manifest: FilterManifest, block: LayerBlock): boolean {
  // Returns before the flags are read, so they have no say for such a block.
  if (block.makesEffect === 'never') return false;
  return (
    block.flags.some((flag) => Boolean(getAtPointer(manifest, flag))) ||
    (block.makesEffect === 'always'
      ? Boolean(getAtPointer(manifest, block.pointer))
      : isLayerShown(manifest, block))
  );
}

function hasBeauty(manifest: FilterManifest): boolean {
  const { beauty } = asObject(manifest.metadata);
  // Settings that hold nothing but `enabled: true` don't count as beauty.
  return (
    isObject(beauty) &&
    beauty.enabled !== false &&
    Object.keys(beauty).some((key) => key !== 'enabled')
  );
}
