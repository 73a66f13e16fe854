/*
 * Lists in words what keeps a manifest's beauty settings from fitting a fixed set of controls.
 * beautyContractViolations first requires a beauty block, then joins the messages of two
 * generators: one looks at the metadata around the block, the other goes through its members and
 * hands reshape and makeup to generators of their own. Because they yield and carry on, one call
 * can report several problems. The name tables decide which members are known.
 */
import { asList, asObject, isObject, type JsonObject, stringOr } from '../../base/json';
import type { FilterManifest } from '../filterManifest';

/**
 * Each of these takes a plain strength, which blockViolations holds to 0..1.
 */
export const beautySkinControls: ReadonlySet<string> = new Set([
  'skinSmoothing',
  'skinWhitening',
  'teethWhitening',
  'contourHighlighter',
  'darkCircleCorrector',
  'freckles',
]);

/** The styles of each makeup product; a style is also known by its place in the list. */
export const makeupStyles: ReadonlyMap<string, readonly string[]> = new Map([
  ['lipstick', ['classic', 'matte', 'natural']],
  ['eyeshadow', ['smokey', 'shimmer', 'natural']],
  ['blusher', ['round', 'contour', 'natural']],
  ['eyelash', ['natural', 'dramatic', 'wispy']],
  ['eyebrow', ['natural', 'bold', 'arched']],
  ['foundation', []],
]);

/**
 * A Map keeps its insertion order, so the products come in the order written above.
 */
export const makeupProducts: readonly string[] = [...makeupStyles.keys()];

/**
 * Splitting on runs of white space makes line breaks and indentation harmless, but white space at
 * either end of the list would add an empty name to the set.
 */
export const beautyReshapeKeys: ReadonlySet<string> = new Set(
  `lip faceSlim eye nose chin brow browThickness jaw mouthWidth forehead browArch browLength
  browSpacing noseWidth noseLength noseBridge noseTip eyeSpacing eyeSlant cheekbones chinWidth
  browTilt foreheadWidth mouthPosition smile upperLip lowerLip faceLength eyeHeight headSize
  noseTipDepth noseBridgeHeight noseGlobalHeight chinDepth midfaceDepth mouthDepth eyeLeftDepth
  eyeRightDepth browsDepth eyeLeftSize eyeRightSize eyeLeftDistance eyeRightDistance
  eyeLeftRotation eyeRightRotation`.split(/\s+/),
);

/**
 * Both ends are included. NaN fails the comparisons and a numeric string fails the type test, so
 * neither is in range.
 */
export function isNumberInRange(value: unknown, min: number, max: number): value is number {
  return typeof value === 'number' && value >= min && value <= max;
}

/** Why the manifest can't ship as a plain beauty effect; empty when it can. */
export function beautyContractViolations(manifest: FilterManifest): string[] {
  const metadata = asObject(manifest.metadata);
  // Without a block the other checks have nothing to look at, so this message stands alone.
  if (!isObject(metadata.beauty)) return ['there is no beauty block'];
  return [...metadataViolations(metadata), ...blockViolations(metadata.beauty)];
}

function* metadataViolations(metadata: JsonObject): Generator<string> {
  const { beautyEngine, editableBeautyControls, parameters } = metadata;
  if (beautyEngine !== undefined && beautyEngine !== 'builtin') {
    // Values other than strings are written as JSON so that the message shows their content.
    const engine = typeof beautyEngine === 'string' ? beautyEngine : JSON.stringify(beautyEngine);
    yield `beautyEngine "${engine}" (only the built-in engine is allowed)`;
  }
  if (editableBeautyControls !== undefined && typeof editableBeautyControls !== 'boolean') {
    yield 'editableBeautyControls must be true or false';
  }
  if (
    asList(parameters).some((entry) => stringOr(asObject(entry).name, '').startsWith('beauty.'))
  ) {
    yield 'parameter names starting with "beauty." are reserved for the SDK';
  }
}

function* blockViolations(beauty: JsonObject): Generator<string> {
  for (const [key, value] of Object.entries(beauty)) {
    if (key === 'enabled') {
      if (value === false) yield 'the Beauty layer is switched off';
    } else if (beautySkinControls.has(key)) {
      if (!isNumberInRange(value, 0, 1)) yield `${key} must be 0..1`;
    } else if (key === 'eyeColor') {
      if (!isEyeColour(value)) yield 'eye colour needs exactly an intensity and an RGB colour';
    } else if (key === 'reshape') {
      yield* reshapeViolations(asObject(value));
    } else if (makeupStyles.has(key)) {
      yield* makeupViolations(key, asObject(value));
    } else if (key === 'lipMaterial') {
      // The mere presence of a lipstick member is enough for the conflict, whatever its value.
      if (Object.hasOwn(beauty, 'lipstick')) {
        yield 'lipstick and lip material cannot both be set';
      }
    } else {
      yield `"${key}" is not a beauty_effect control`;
    }
  }
}

function isEyeColour(value: unknown): boolean {
  // With exactly two members allowed and both read below, a third member or another name fails.
  if (!isObject(value) || Object.keys(value).length !== 2) return false;
  return isNumberInRange(value.intensity, 0, 1) && isColour(value.rgb, [3]);
}

/**
 * `lengths` holds the accepted numbers of components: [3] takes RGB alone, [3, 4] takes alpha as
 * well.
 */
function isColour(value: unknown, lengths: readonly number[]): value is number[] {
  return (
    Array.isArray(value) &&
    lengths.includes(value.length) &&
    value.every((component) => isNumberInRange(component, 0, 1))
  );
}

function* reshapeViolations(reshape: JsonObject): Generator<string> {
  for (const [key, value] of Object.entries(reshape)) {
    // A key gets one message at most: the range is looked at only for known names.
    if (!beautyReshapeKeys.has(key)) yield `reshape "${key}" is not supported`;
    else if (!isNumberInRange(value, -1, 1)) yield `reshape "${key}" is outside -1..1`;
  }
}

const makeupMembers: ReadonlySet<string> = new Set(['style', 'color', 'intensity', 'rgba']);
const eyelashMembers: ReadonlySet<string> = new Set([...makeupMembers, 'asset', 'groom']);

function* makeupViolations(product: string, makeup: JsonObject): Generator<string> {
  const members = product === 'eyelash' ? eyelashMembers : makeupMembers;
  for (const key of Object.keys(makeup)) {
    if (!members.has(key)) yield `${product}.${key} is not supported`;
  }
  const { color, intensity, rgba, style } = makeup;
  if (color !== undefined && (product === 'foundation' || product === 'eyelash')) {
    yield `${product} takes no palette colour`;
  }
  if (rgba !== undefined && product === 'eyelash') yield 'eyelash takes no tint';
  // An intensity of 1.5 passes for lipstick and fails for blusher.
  if (intensity !== undefined && !isNumberInRange(intensity, 0, product === 'lipstick' ? 2 : 1)) {
    yield `${product} intensity is out of range`;
  }
  // Seven palette places mean the indexes 0 to 6.
  if (color !== undefined && !isIndex(color, 7)) yield `${product} colour index is out of range`;
  if (rgba !== undefined) {
    // The alpha test comes second because it needs `rgba` to be known as an array of numbers.
    if (!isColour(rgba, [3, 4])) yield `${product} tint needs 3 or 4 components in 0..1`;
    else if (rgba.length === 4 && rgba[3] !== 1) yield `${product} tint alpha must be 1`;
  }
  if (style !== undefined && !isStyle(product, style)) {
    yield `${product} style is not one the contract knows`;
  }
}

/**
 * For lipstick, 0 to 2 pass and so do its three names, but 3 does not. Foundation has an empty
 * list, so no style fits it.
 */
function isStyle(product: string, style: unknown): boolean {
  const styles = makeupStyles.get(product) ?? [];
  return isIndex(style, styles.length) || styles.includes(style as string);
}

/**
 * A count of 0 gives the range 0..-1, which holds nothing; fractions such as 1.5 fail the integer
 * test.
 */
function isIndex(value: unknown, count: number): boolean {
  return Number.isInteger(value) && isNumberInRange(value, 0, count - 1);
}
