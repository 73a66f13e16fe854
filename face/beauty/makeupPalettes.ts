/*
 * Holds the makeup colours on offer and finds the one closest to a free colour. Unit RGB rows are
 * turned once, at load, into entries with a hex text and a position. Makeup layers refer to a
 * colour by that position, so the row order is part of the data. The nearest search reads the hex
 * texts back into components and compares them there.
 */
import { parseHexColour, unitRgbToHex } from '../../base/colour';

export interface PaletteColour {
  /**
   * Position within its own palette; inserting or reordering rows changes which colour a stored
   * index picks.
   */
  readonly index: number;
  readonly name: string;
  readonly hex: string;
}

/** Components run from 0 to 1. */
export type PaletteRow = readonly [r: number, g: number, b: number, name: string];

export function buildPalette(rows: readonly PaletteRow[]): readonly PaletteColour[] {
  return rows.map(([r, g, b, name], index) => ({ index, name, hex: unitRgbToHex(r, g, b) }));
}

export const lipstickPalette = buildPalette([
  [0.9, 0.34, 0.34, 'Red'],
  [0.94, 0.58, 0.66, 'Pink'],
  [0.96, 0.74, 0.66, 'Nude'],
  [0.78, 0.36, 0.48, 'Berry'],
  [0.96, 0.58, 0.46, 'Coral'],
  [0.66, 0.28, 0.36, 'Wine'],
  [0.88, 0.5, 0.54, 'Rose'],
  [0.82, 0.42, 0.36, 'Brick'],
  [0.78, 0.46, 0.52, 'Mauve'],
  [0.62, 0.34, 0.46, 'Plum'],
]);

export const eyeshadowPalette = buildPalette([
  [0.2, 0.15, 0.15, 'Smokey black'],
  [0.6, 0.45, 0.35, 'Bronze'],
  [0.8, 0.65, 0.5, 'Gold'],
  [0.5, 0.35, 0.45, 'Plum'],
  [0.4, 0.5, 0.55, 'Teal'],
  [0.7, 0.55, 0.6, 'Mauve'],
  [0.55, 0.4, 0.3, 'Copper'],
  [0.35, 0.25, 0.4, 'Purple'],
]);

export const blushPalette = buildPalette([
  [0.95, 0.6, 0.6, 'Peach'],
  [0.9, 0.5, 0.55, 'Rose'],
  [0.85, 0.55, 0.45, 'Coral'],
  [0.75, 0.45, 0.5, 'Berry'],
  [0.92, 0.7, 0.65, 'Apricot'],
  [0.8, 0.4, 0.45, 'Raspberry'],
]);

export const eyebrowPalette = buildPalette([
  [0.15, 0.1, 0.08, 'Black'],
  [0.35, 0.25, 0.2, 'Dark brown'],
  [0.5, 0.35, 0.25, 'Medium brown'],
  [0.65, 0.5, 0.35, 'Light brown'],
  [0.45, 0.3, 0.25, 'Auburn'],
  [0.3, 0.25, 0.25, 'Charcoal'],
]);

/** The earliest of equally near colours; unreadable text counts as black. */
export function nearestPaletteColour(
  palette: readonly PaletteColour[],
  colour: string,
): PaletteColour | undefined {
  const target = readColour(colour);
  let nearest: PaletteColour | undefined;
  // Starts at infinity so that the first candidate is taken; an empty palette leaves the result
  // undefined.
  let nearestDistance = Number.POSITIVE_INFINITY;
  for (const candidate of palette) {
    const { r, g, b } = readColour(candidate.hex);
    // The squared distance ranks colours as the true distance would, so no root is needed.
    const distance = (r - target.r) ** 2 + (g - target.g) ** 2 + (b - target.b) ** 2;
    // Skipping on equality is what lets the earlier of two equal colours win.
    if (distance >= nearestDistance) continue;
    nearest = candidate;
    nearestDistance = distance;
  }
  return nearest;
}

const readColour = (hex: string) => parseHexColour(hex) ?? { r: 0, g: 0, b: 0 };
