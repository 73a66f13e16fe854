/** Channels from 0 to 255, possibly fractional. */
export interface RgbColour {
  readonly r: number;
  readonly g: number;
  readonly b: number;
}

export interface HsvColour {
  /** Degrees, 0 to under 360. */
  readonly h: number;
  /** 0 to 1. */
  readonly s: number;
  /** 0 to 1. */
  readonly v: number;
}

export const clampUnit = (value: number) => Math.min(Math.max(value, 0), 1);

/** Reads three or six hex digits, with or without "#". */
export function parseHexColour(text: string): RgbColour | null {
  // Only one "#" is taken off, so "##abcdef" fails the test below.
  const code = text.trim().replace(/^#/, '');
  // "$&" is the matched character, so "abc" becomes "aabbcc".
  const digits = code.length === 3 ? code.replace(/./g, '$&$&') : code;
  // parseInt would stop at the first bad character and still give a number, so the whole text is
  // tested first.
  if (!/^[0-9a-f]{6}$/i.test(digits)) return null;
  const bits = Number.parseInt(digits, 16);
  // "3f7fb5" gives 63, 127 and 181.
  return { r: bits >> 16, g: (bits >> 8) & 255, b: bits & 255 };
}

/** "#rrggbb", each channel rounded to a whole number. */
export function formatHexColour({ r, g, b }: RgbColour): string {
  return unitRgbToHex(r / 255, g / 255, b / 255);
}

/** Channels from 0 to 1; unreadable text is black. */
export function hexToUnitRgb(text: string | null): RgbColour {
  const { r, g, b } = parseHexColour(text ?? '') ?? { r: 0, g: 0, b: 0 };
  return { r: r / 255, g: g / 255, b: b / 255 };
}

export function unitRgbToHex(r: number, g: number, b: number): string {
  // Clamping keeps each channel to two digits, and padding turns 5 into "05"; without them the
  // text could have the wrong length.
  const digits = [r, g, b].map((channel) =>
    Math.round(clampUnit(channel) * 255)
      .toString(16)
      .padStart(2, '0'),
  );
  return `#${digits.join('')}`;
}

export function rgbToHsv(colour: RgbColour): HsvColour {
  const [r, g, b] = [colour.r / 255, colour.g / 255, colour.b / 255];
  const max = Math.max(r, g, b);
  const range = max - Math.min(r, g, b);
  return { h: hueOf(r, g, b, max, range), s: max === 0 ? 0 : range / max, v: max };
}

function hueOf(r: number, g: number, b: number, max: number, range: number): number {
  // Grey would divide by zero below.
  if (range === 0) return 0;
  // Adding 6 keeps hues between magenta and red positive: for 1, 0, 0.5 the sum is -0.5 + 6, which
  // gives 330 degrees.
  if (max === r) return 60 * ((g - b) / range + (g < b ? 6 : 0));
  if (max === g) return 60 * ((b - r) / range + 2);
  return 60 * ((r - g) / range + 4);
}

/** Not rounded; any hue wraps around into the circle. */
export function hsvToRgb({ h, s, v }: HsvColour): RgbColour {
  // The remainder keeps the sign of the hue, hence the second round: -60 becomes 300 and so sector
  // 5.
  const sector = (((h % 360) + 360) % 360) / 60;
  const chroma = v * s;
  // Rises through even sectors and falls through odd ones: at 90 degrees the sector is 1.5, which
  // gives half the chroma.
  const between = chroma * (1 - Math.abs((sector % 2) - 1));
  const rows = [
    [chroma, between, 0],
    [between, chroma, 0],
    [0, chroma, between],
    [0, between, chroma],
    [between, 0, chroma],
    [chroma, 0, between],
  ] as const;
  const [r, g, b] = rows[Math.floor(sector) % 6] ?? rows[0];
  // v - chroma is what all three channels share. With s 0.5 and v 0.8 the chroma is 0.4, so the
  // channels run from 102 to 204.
  const channel = (value: number) => (value + v - chroma) * 255;
  return { r: channel(r), g: channel(g), b: channel(b) };
}
