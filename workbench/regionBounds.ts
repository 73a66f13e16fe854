/*
 * Holds the pixel limits and starting sizes of the shell's resizable regions, and fits a wanted
 * size into them.
 */
import type { RegionBounds } from '../ui/controls/Splitter';

export const railBounds: RegionBounds = { min: 56, max: 280, initial: 56 };
export const panelBounds: RegionBounds = { min: 280, max: 620, initial: 352 };
export const reactionsBounds: RegionBounds = { min: 96, max: 480, initial: 212 };
export const layersBounds: RegionBounds = { min: 120, max: 640, initial: 320 };

/** The nearest whole pixel within the bounds. */
export function clampToBounds(size: number, { min, max }: RegionBounds): number {
  // Rounding comes first, and whole bounds keep the result whole: for the rail, 131.6 gives 132
  // and 1000 gives 280.
  return Math.min(max, Math.max(min, Math.round(size)));
}
