/*
 * Turns the assistant's look and knob values into a set of grade parameters, applies such a set to
 * single colours, and puts it into words. A named look is laid over neutral values, and the knobs
 * given in the call are laid over the look. gradeColour works in a fixed order: exposure with
 * temperature and tint, contrast and fade, saturation, and last the offsets for dark and bright
 * tones.
 */
import { clampUnit, hexToUnitRgb } from '../../../base/colour';
import { finiteOr, type JsonObject, ownMember, stringOr, type Vec3 } from '../../../base/json';
import { hexColourIn } from '../toolArguments';

/** A colour grade in fractions, where the model speaks of hundredths. */
export interface GradeParams {
  /** In stops. */
  readonly exposure: number;
  /**
   * 0 changes nothing, and -1 pulls each channel to the middle value of 0.5.
   */
  readonly contrast: number;
  /**
   * 0 changes nothing, and -1 leaves only grey.
   */
  readonly saturation: number;
  /**
   * Above 0 adds red and takes away blue; below 0 does the reverse.
   */
  readonly temperature: number;
  /**
   * Above 0 adds green; below 0 takes it away.
   */
  readonly tint: number;
  /**
   * From 0 to 1, where 1 raises black to 0.18 and leaves white at 1.
   */
  readonly fade: number;
  /** Added to the dark tones. */
  readonly shadows: Vec3;
  /** Added to the bright tones. */
  readonly highlights: Vec3;
}

/**
 * With these values gradeColour gives each colour back unchanged, so a look needs to state only
 * what differs.
 */
const neutral: GradeParams = {
  exposure: 0,
  contrast: 0,
  saturation: 0,
  temperature: 0,
  tint: 0,
  fade: 0,
  shadows: [0, 0, 0],
  highlights: [0, 0, 0],
};

/**
 * The keys must be in lower case, because the name asked for is lowered before the lookup.
 */
const LUT_LOOKS: Readonly<Record<string, Partial<GradeParams>>> = {
  'teal-orange': {
    contrast: 0.18,
    saturation: 0.12,
    temperature: 0.1,
    shadows: [0, 0.06, 0.12],
    highlights: [0.12, 0.05, 0],
  },
  warm: { temperature: 0.25, saturation: 0.08 },
  cool: { temperature: -0.25, saturation: 0.05 },
  vintage: {
    contrast: -0.08,
    saturation: -0.15,
    fade: 0.35,
    temperature: 0.12,
    shadows: [0.05, 0.03, 0.1],
    highlights: [0.1, 0.08, 0.02],
  },
  noir: { saturation: -1, contrast: 0.3 },
  bleach: { saturation: -0.5, contrast: 0.35, exposure: 0.1 },
  vibrant: { saturation: 0.35, contrast: 0.12 },
  moody: { exposure: -0.12, contrast: 0.15, saturation: -0.1, temperature: -0.1, fade: 0.15 },
};

/**
 * Fade is missing here because it alone is limited to 0 to 1, and so is handled apart.
 */
const knobs = ['exposure', 'contrast', 'saturation', 'temperature', 'tint'] as const;

/** The look that the model names, with its own knobs over it. */
export function lutGradeParams(args: JsonObject): GradeParams {
  // An unknown look gives undefined, whose spread adds nothing, so the grade then starts from
  // neutral.
  const look = ownMember(LUT_LOOKS, stringOr(args.look).toLowerCase()) as Partial<GradeParams>;
  const start = { ...neutral, ...look };
  // A knob of 0 counts as given: the look "warm" with temperature 0 ends at 0 and not at 0.25.
  // Only knobs without a usable number leave the look's value in place.
  const turned = knobs.flatMap((knob) => {
    const value = hundredthsIn(args[knob]);
    return value === undefined ? [] : [[knob, value]];
  });
  const fade = hundredthsIn(args.fade);
  return {
    ...start,
    ...Object.fromEntries(turned),
    fade: fade === undefined ? start.fade : clampUnit(fade),
    shadows: splitToneOffset(args.shadows) ?? start.shadows,
    highlights: splitToneOffset(args.highlights) ?? start.highlights,
  };
}

function hundredthsIn(value: unknown): number | undefined {
  // Numbers written as text are taken too, so "25" gives 0.25. Blank text is kept as text, since
  // Number would turn it into 0 and so into a given value.
  const number = stringOr(value).trim() ? Number(value) : value;
  const finite = finiteOr(number, undefined);
  return finite === undefined ? undefined : finite / 100;
}

/**
 * The weights add up to 1, so a grey comes out with its own value.
 */
const lumaOf = (r: number, g: number, b: number) => 0.299 * r + 0.587 * g + 0.114 * b;

/** What the tone adds beyond its brightness. */
function splitToneOffset(colour: unknown): Vec3 | undefined {
  const hex = hexColourIn(colour);
  if (!hex) return undefined;
  const { r, g, b } = hexToUnitRgb(hex);
  const luma = lumaOf(r, g, b);
  // Pure red has a luma of 0.299 and gives [0.701, -0.299, -0.299]. The weighted sum of the
  // offsets is zero, so they shift the hue without adding brightness, and a grey tone gives no
  // shift.
  return [r - luma, g - luma, b - luma];
}

/** Grades one colour, channels from 0 to 1, into three bytes of the pixels. */
export function gradeColour(
  pixels: Uint8ClampedArray,
  at: number,
  colour: Vec3,
  params: GradeParams,
): void {
  const { temperature, tint, fade, saturation, shadows, highlights } = params;
  // Each stop doubles the light: 1 gives a factor of 2, and -1 gives 0.5.
  const light = 2 ** params.exposure;
  const contrast = 1 + params.contrast;
  const lift = fade > 0 ? fade * 0.18 : 0;
  // Contrast turns around 0.5, then the range is squeezed into lift to 1. With a fade of 0.5 the
  // lift is 0.09, so black becomes 0.09.
  const tone = (channel: number) => ((channel - 0.5) * contrast + 0.5) * (1 - lift) + lift;
  let r = tone(colour[0] * light + temperature * 0.1);
  let g = tone(colour[1] * light + tint * 0.1);
  let b = tone(colour[2] * light - temperature * 0.1);

  const grey = lumaOf(r, g, b);
  r = grey + (r - grey) * (1 + saturation);
  g = grey + (g - grey) * (1 + saturation);
  b = grey + (b - grey) * (1 + saturation);

  // The two weights share 0.35 between them: black takes the shadow offset at 0.35 and no
  // highlight, and white the reverse. They come after saturation, so a split tone still colours a
  // picture that has been turned grey.
  const bright = clampUnit(lumaOf(r, g, b)) * 0.35;
  const dark = 0.35 - bright;
  // The array rounds and limits what it takes.
  pixels[at] = (r + shadows[0] * dark + highlights[0] * bright) * 255;
  pixels[at + 1] = (g + shadows[1] * dark + highlights[1] * bright) * 255;
  pixels[at + 2] = (b + shadows[2] * dark + highlights[2] * bright) * 255;
}

/** The grade in words, for a note about it. */
export function describeLutLook({ temperature, saturation, contrast, fade }: GradeParams): string {
  // A comparison that fails leaves false, which the filter removes. The "vintage" values give
  // "warm, desaturated, faded", since its contrast of -0.08 stays within the limits.
  const words = [
    temperature > 0.05 ? 'warm' : temperature < -0.05 && 'cool',
    saturation <= -0.95
      ? 'black & white'
      : saturation > 0.1
        ? 'saturated'
        : saturation < -0.1 && 'desaturated',
    contrast > 0.1 ? 'high-contrast' : contrast < -0.1 && 'soft-contrast',
    fade > 0.1 && 'faded',
  ].filter(Boolean);
  return `Colour LUT grade${words.length > 0 ? ` — ${words.join(', ')}` : ''}.`;
}
