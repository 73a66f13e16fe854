import {
  blushPalette,
  eyebrowPalette,
  eyeshadowPalette,
  lipstickPalette,
  nearestPaletteColour,
  type PaletteColour,
} from './makeupPalettes';

export type MakeupPresetId = 'eyelashes' | 'eyeshadow' | 'lipstick' | 'blush' | 'eyebrows';

/**
 * "portable" survives export; "preview-only" can be seen but has no place in the manifest; "planned"
 * can't be edited yet.
 */
export type MakeupCapability = 'portable' | 'preview-only' | 'planned';

export interface MakeupPreset {
  readonly id: MakeupPresetId;
  readonly label: string;
  readonly blurb: string;
  readonly capability: MakeupCapability;
  /** What a planned preset still needs. */
  readonly limit?: string;
  readonly manifestKey?: 'eyelash' | 'eyeshadow' | 'lipstick' | 'blusher' | 'eyebrow';
  readonly manifestCarriesIntensity: boolean;
  /** The SDK's methods for it, shown as hints. */
  readonly applyApi: string;
  readonly intensityApi: string;
  readonly removeApi: string;
  readonly styles: readonly string[];
  readonly colours?: readonly PaletteColour[];
}

export interface MakeupLayer {
  readonly enabled: boolean;
  readonly style: number;
  /** -1 while a tint is set. */
  readonly colourIndex: number;
  /** A colour of the author's own, which takes the palette colour's place. */
  readonly tint: string | null;
  readonly intensity: number;
  /** Only lipstick has finishes other than "colour". */
  readonly finish: 'colour' | 'gloss' | 'liner';
}

const portable = { capability: 'portable', manifestCarriesIntensity: true } as const;

export const makeupPresets: readonly MakeupPreset[] = [
  {
    ...portable,
    id: 'eyelashes',
    label: 'Eyelashes',
    blurb: 'Preset lash shape',
    manifestKey: 'eyelash',
    applyApi: 'applyEyelash',
    intensityApi: 'setEyelashIntensity',
    removeApi: 'removeEyelash',
    styles: ['Natural', 'Dramatic', 'Wispy'],
  },
  {
    ...portable,
    id: 'eyeshadow',
    label: 'Eyeshadow',
    blurb: 'Colour over the lids',
    manifestKey: 'eyeshadow',
    applyApi: 'applyEyeshadow',
    intensityApi: 'setEyeshadowIntensity',
    removeApi: 'removeEyeshadow',
    styles: ['Smokey', 'Shimmer', 'Natural'],
    colours: eyeshadowPalette,
  },
  {
    ...portable,
    id: 'lipstick',
    label: 'Lipstick',
    blurb: 'Colour on the lips',
    manifestKey: 'lipstick',
    applyApi: 'applyLipstick',
    intensityApi: 'setLipstickIntensity',
    removeApi: 'removeLipstick',
    styles: ['Classic', 'Matte', 'Natural'],
    colours: lipstickPalette,
  },
  {
    ...portable,
    id: 'blush',
    label: 'Blush',
    blurb: 'Warmth on the cheeks',
    manifestKey: 'blusher',
    applyApi: 'applyBlusher',
    intensityApi: 'setBlusherIntensity',
    removeApi: 'removeBlusher',
    styles: ['Round', 'Contour', 'Natural'],
    colours: blushPalette,
  },
  {
    ...portable,
    id: 'eyebrows',
    label: 'Eyebrows',
    blurb: 'Shape and fill the brows',
    manifestKey: 'eyebrow',
    applyApi: 'applyEyebrow',
    intensityApi: 'setEyebrowIntensity',
    removeApi: 'removeEyebrow',
    styles: ['Natural', 'Bold', 'Arched'],
    colours: eyebrowPalette,
  },
];

export const makeupPresetsById: ReadonlyMap<string, MakeupPreset> = new Map(
  makeupPresets.map((preset) => [preset.id, preset]),
);

export const makeupEngineLayers: Readonly<Record<MakeupPresetId, number>> = {
  lipstick: 0,
  eyeshadow: 1,
  blush: 2,
  eyelashes: 3,
  eyebrows: 4,
};

/** The lipstick finishes, which the engine knows as further styles. */
export const lipGlossStyle = 5;
export const lipLinerStyle = 6;

export const defaultMakeupIntensity = 0.5;

export function defaultMakeupLayer(): MakeupLayer {
  return {
    enabled: false,
    style: 0,
    colourIndex: 0,
    tint: null,
    intensity: defaultMakeupIntensity,
    finish: 'colour',
  };
}

/** The colour the layer paints with; null for a preset without colours. */
export function makeupLayerHex(preset: MakeupPreset, layer: MakeupLayer): string | null {
  if (layer.tint) return layer.tint;
  return (preset.colours?.[layer.colourIndex] ?? preset.colours?.[0])?.hex ?? null;
}

/** For a tint the nearest palette colour, which runtimes without free colours fall back on. */
export function makeupPaletteIndex({ colours }: MakeupPreset, layer: MakeupLayer): number {
  if (!colours) return 0;
  if (layer.tint) return nearestPaletteColour(colours, layer.tint)?.index ?? 0;
  return colours[layer.colourIndex]?.index ?? 0;
}

export const makeupStyleIndex = (style: number) => Math.max(0, Math.trunc(style));
