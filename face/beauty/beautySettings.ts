/*
 * Translates between the editor's beauty state and the block under `metadata.beauty` in a filter's
 * manifest. Writing leaves out what is too small or switched off, clamps levels and adds artwork
 * from the old block that no control can show. Reading starts from the defaults and replaces what
 * it finds well formed, so a block that was read and written again stays the same. A merge also
 * takes from the previous state what the block can't express. Whether the block is switched off is
 * handled apart, by the writer and by `applyBeautyEnabledFlag`.
 */
import { clampUnit, hexToUnitRgb, unitRgbToHex } from '../../base/colour';
import {
  asObject,
  finiteOr,
  isObject,
  type JsonObject,
  ownMember,
  stringOr,
} from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { type BeautyState, beautyEpsilon, defaultBeautyState, type SkinState } from './beautyState';
import {
  defaultMakeupLayer,
  type MakeupLayer,
  type MakeupPreset,
  makeupLayerHex,
  makeupPaletteIndex,
  makeupPresets,
  makeupStyleIndex,
} from './makeupPresets';
import { type ReshapeKey, reshapeKeys } from './reshapeParameters';

type UnitRgb = readonly [number, number, number];
type UnitRgba = readonly [number, number, number, number];

/**
 * `color` is an index into the preset's palette, while `rgba` is there for a free tint or a liner.
 * Which fields are written depends on the preset.
 */
interface MakeupSettings {
  readonly style?: number;
  readonly color?: number;
  readonly rgba?: UnitRgba;
  readonly intensity?: number;
}

/** The manifest's `metadata.beauty`: only what is set, every level from 0 to 1. */
export interface BeautySettings {
  readonly skinSmoothing?: number;
  readonly skinWhitening?: number;
  readonly teethWhitening?: number;
  readonly sharpening?: number;
  readonly contourHighlighter?: number;
  readonly darkCircleCorrector?: number;
  readonly freckles?: number;
  readonly foundation?: { readonly coverage: number; readonly rgb: UnitRgb };
  /**
   * Signed and written without clamping, so -0.5 and 1.3 both pass as they are. A key that is
   * absent reads as 0.
   */
  readonly reshape?: Readonly<Partial<Record<ReshapeKey, number>>>;
  readonly eyeColor?: { readonly intensity: number; readonly rgb: UnitRgb };
  /**
   * May also hold `asset` and `groom`, which `withArtwork` copies from the old block.
   */
  readonly eyelash?: MakeupSettings;
  readonly eyeshadow?: MakeupSettings;
  readonly lipstick?: MakeupSettings;
  /**
   * Gloss and liner come from the lipstick layer, which writes one of the three keys according to
   * its finish.
   */
  readonly lipGloss?: MakeupSettings;
  readonly lipLiner?: MakeupSettings;
  readonly blusher?: MakeupSettings;
  readonly eyebrow?: MakeupSettings;
  /** false keeps every setting and applies none. */
  readonly enabled?: boolean;
}

/** What the block may hold besides `enabled`, in the order in which its cost is counted. */
export const beautyManifestKeys = [
  'skinSmoothing',
  'skinWhitening',
  'teethWhitening',
  'eyeColor',
  'contourHighlighter',
  'darkCircleCorrector',
  'sharpening',
  'foundation',
  'freckles',
  'reshape',
  'lipstick',
  'lipGloss',
  'lipLiner',
  'eyeshadow',
  'blusher',
  'eyelash',
  'eyebrow',
] as const satisfies readonly (keyof BeautySettings)[];

/**
 * Pairs a field of the state with its key in the block. Writing and reading both go through this
 * table, so a new level belongs here, and its place decides the order in the block.
 */
const skinLevelKeys = [
  ['smoothing', 'skinSmoothing'],
  ['brightening', 'skinWhitening'],
  ['teeth', 'teethWhitening'],
  ['sharpening', 'sharpening'],
  ['contour', 'contourHighlighter'],
  ['darkCircle', 'darkCircleCorrector'],
  ['freckles', 'freckles'],
] as const satisfies readonly (readonly [keyof SkinState, keyof BeautySettings])[];

/** The block for a state, or nothing when no setting is set. */
export function beautyToManifest(state: BeautyState): BeautySettings | undefined {
  const { skin, eyes } = state;
  const block: Record<string, unknown> = {};
  for (const [field, key] of skinLevelKeys) {
    // The threshold is applied before clamping: 1.5 is written as 1, while a trace such as 0.0001
    // is left out.
    if (skin[field] > beautyEpsilon) block[key] = clampUnit(skin[field]);
  }
  if (skin.foundation > beautyEpsilon) {
    block.foundation = {
      coverage: clampUnit(skin.foundation),
      rgb: unitTriple(skin.foundationColour),
    };
  }
  // Tested by absolute value, since a negative value is a setting too: -0.5 must not be taken for
  // unset.
  const reshaped = reshapeKeys.filter((key) => Math.abs(state.reshape[key]) > beautyEpsilon);
  if (reshaped.length > 0) {
    block.reshape = Object.fromEntries(reshaped.map((key) => [key, state.reshape[key]]));
  }
  if (eyes.enabled && eyes.intensity > beautyEpsilon) {
    block.eyeColor = { intensity: clampUnit(eyes.intensity), rgb: unitTriple(eyes.colour) };
  }
  for (const preset of makeupPresets) {
    const layer = state.makeup[preset.id];
    // A layer that is on but not portable, or has no key, is left out of the manifest without
    // notice.
    if (layer.enabled && preset.capability === 'portable' && preset.manifestKey) {
      Object.assign(block, makeupToManifest(preset, preset.manifestKey, layer));
    }
  }
  return Object.keys(block).length > 0 ? block : undefined;
}

function makeupToManifest(
  preset: MakeupPreset,
  manifestKey: string,
  layer: MakeupLayer,
): Record<string, MakeupSettings> {
  const intensity = clampUnit(layer.intensity);
  // Gloss stores its intensity alone; the layer's colour and style are not written and read back
  // as defaults.
  if (layer.finish === 'gloss') return { lipGloss: { intensity } };
  if (layer.finish === 'liner') {
    return { lipLiner: { intensity, rgba: opaque(makeupLayerHex(preset, layer)) } };
  }
  // A condition that fails spreads nothing, so its field is absent rather than undefined. With a
  // tint, both index and `rgba` are written, and `readMakeup` then prefers the tint.
  return {
    [manifestKey]: {
      style: makeupStyleIndex(layer.style),
      ...(preset.colours && { color: makeupPaletteIndex(preset, layer) }),
      ...(preset.colours && layer.tint && { rgba: opaque(layer.tint) }),
      ...(preset.manifestCarriesIntensity && { intensity }),
    },
  };
}

/** Puts the state into the manifest. A switched-off block stays off. */
export function writeBeautyToManifest(
  manifest: FilterManifest,
  state: BeautyState,
): FilterManifest {
  // Takes `beauty` out of the copy, so that returning `metadata` alone removes the block and keeps
  // its neighbours.
  const { beauty, ...metadata } = asObject(manifest.metadata);
  const old = asObject(beauty);
  const settings = withArtwork(beautyToManifest(state), old);
  if (!settings) return { ...manifest, metadata };
  // Read from the old block because a `BeautyState` turned into settings has no such flag. Without
  // this, any edit would switch the block on again.
  const isOff = old.enabled === false;
  return {
    ...manifest,
    metadata: { ...manifest.metadata, beauty: { ...settings, ...(isOff && { enabled: false }) } },
  };
}

/** Artwork of lips and lashes has no controls, but may have cost its author days. */
function withArtwork(
  settings: BeautySettings | undefined,
  old: JsonObject,
): JsonObject | undefined {
  const { asset, groom } = asObject(old.eyelash);
  // Tied to the lashes being written: once that layer is off, its artwork goes with it.
  const eyelash = settings?.eyelash && {
    ...settings.eyelash,
    ...(asset !== undefined && { asset }),
    ...(groom !== undefined && { groom }),
  };
  // A written lipstick replaces the material. Gloss and liner are written under other keys and
  // leave it in place.
  const keepsLips = old.lipMaterial !== undefined && !settings?.lipstick;
  // Old lip material alone is enough to keep the block alive, even when the state sets nothing.
  if (!settings && !keepsLips) return undefined;
  return {
    ...settings,
    ...(eyelash && { eyelash }),
    ...(keepsLips && { lipMaterial: old.lipMaterial }),
  };
}

/** Reads the block; whatever is absent or malformed keeps its default. */
export function beautyFromManifest(block: unknown): BeautyState {
  const start = defaultBeautyState();
  const settings = asObject(block);
  // The lip finish is spread last, so a gloss or liner takes the place of the lipstick layer that
  // `readMakeup` left at its default.
  return {
    ...start,
    skin: readSkin(settings, start.skin),
    eyes: readEyes(settings.eyeColor, start.eyes),
    reshape: readReshape(settings.reshape),
    makeup: {
      ...(Object.fromEntries(
        makeupPresets.map((preset) => [preset.id, readMakeup(settings, preset)]),
      ) as BeautyState['makeup']),
      ...readLipFinish(settings),
    },
  };
}

/**
 * The state that the block stands for. What it can't hold stays: how the preview shows it, and the look
 * of lenses and makeup that are off.
 */
export function mergeBeautyFromManifest(previous: BeautyState, block: unknown): BeautyState {
  const read = beautyFromManifest(block);
  const { compare, reshapeEngine } = previous;
  // A layer that the block doesn't switch on keeps its previous tint, style and intensity and is
  // just turned off, so the author finds the old look again.
  const layers = makeupPresets.map(({ id }) => {
    const layer = read.makeup[id];
    return [id, layer.enabled ? layer : { ...previous.makeup[id], enabled: false }];
  });
  return {
    ...read,
    compare,
    ...(reshapeEngine && { reshapeEngine }),
    eyes: isObject(asObject(block).eyeColor) ? read.eyes : { ...previous.eyes, enabled: false },
    makeup: Object.fromEntries(layers) as BeautyState['makeup'],
  };
}

function readSkin(settings: JsonObject, start: SkinState): SkinState {
  const levels = skinLevelKeys.map(([field, key]) => [
    field,
    finiteOr(settings[key], start[field]),
  ]);
  // The two fall back separately: a malformed colour doesn't cost the coverage.
  const { coverage, rgb } = asObject(settings.foundation);
  return {
    ...start,
    ...Object.fromEntries(levels),
    foundation: finiteOr(coverage, start.foundation),
    foundationColour: readColour(rgb) ?? start.foundationColour,
  };
}

function readEyes(block: unknown, start: BeautyState['eyes']): BeautyState['eyes'] {
  const { intensity, rgb } = asObject(block);
  // The block has no switch for lenses, so an intensity above 0 stands for it. When it is missing,
  // the lenses are off but the default intensity stays in the state.
  return {
    enabled: finiteOr(intensity, 0) > 0,
    colour: readColour(rgb) ?? start.colour,
    intensity: finiteOr(intensity, start.intensity),
  };
}

function readReshape(block: unknown): BeautyState['reshape'] {
  const values = reshapeKeys.map((key) => [key, finiteOr(ownMember(block, key), 0)]);
  return Object.fromEntries(values) as BeautyState['reshape'];
}

function readMakeup(
  settings: JsonObject,
  { manifestKey, colours, styles }: MakeupPreset,
): MakeupLayer {
  const start = defaultMakeupLayer();
  const entry = manifestKey && settings[manifestKey];
  // Being there is what switches a layer on: `{}` gives an enabled layer with defaults, anything
  // that isn't an object a disabled one.
  if (!isObject(entry)) return start;
  const tint = colours ? readColour(entry.rgba) : null;
  // Index -1 marks a colour that comes from the tint and not from the palette.
  return {
    ...start,
    enabled: true,
    style: readStyle(entry.style, styles),
    colourIndex: tint ? -1 : finiteOr(entry.color, 0),
    tint,
    intensity: finiteOr(entry.intensity, start.intensity),
  };
}

/** A style is stored by its place in the list or by its name. */
function readStyle(style: unknown, styles: readonly string[]): number {
  // Compared without regard to case. A name that isn't in the list gives -1, which the next line
  // raises to 0, the first style.
  const named = styles.findIndex((name) => name.toLowerCase() === stringOr(style).toLowerCase());
  return finiteOr(style, Math.max(0, named));
}

/** Gloss and liner share the lipstick layer, whose own entry goes first. */
function readLipFinish({
  lipstick,
  lipGloss,
  lipLiner,
}: JsonObject): Partial<BeautyState['makeup']> {
  const entry = isObject(lipGloss) ? lipGloss : lipLiner;
  // The empty result matters: spread over the layers, it leaves the lipstick as it was read.
  if (isObject(lipstick) || !isObject(entry)) return {};
  const start = defaultMakeupLayer();
  // Gloss carries no colour of its own, so an `rgba` in its entry is ignored.
  const tint = entry === lipGloss ? null : readColour(entry.rgba);
  return {
    lipstick: {
      ...start,
      enabled: true,
      finish: entry === lipGloss ? 'gloss' : 'liner',
      colourIndex: tint ? -1 : 0,
      tint,
      intensity: finiteOr(entry.intensity, start.intensity),
    },
  };
}

/** A switched-off block shows the bare face. */
export function applyBeautyEnabledFlag(
  state: BeautyState,
  manifest: FilterManifest | null | undefined,
): BeautyState {
  // Just a literal false counts; an absent flag leaves the state as it is. The settings themselves
  // stay, so switching on again brings them back.
  const isOff = ownMember(asObject(manifest?.metadata).beauty, 'enabled') === false;
  return isOff ? { ...state, compare: 'off' } : state;
}

function unitTriple(hex: string | null): UnitRgb {
  const { r, g, b } = hexToUnitRgb(hex);
  return [r, g, b];
}

const opaque = (hex: string | null): UnitRgba => [...unitTriple(hex), 1];

/**
 * Takes the first three components, so `rgba` works as well and its alpha is ignored.
 * `Number.isFinite` doesn't convert, so a string or a missing component makes the whole colour
 * null.
 */
function readColour(value: unknown): string | null {
  if (!Array.isArray(value)) return null;
  const [r, g, b] = value;
  return [r, g, b].every(Number.isFinite) ? unitRgbToHex(r, g, b) : null;
}
