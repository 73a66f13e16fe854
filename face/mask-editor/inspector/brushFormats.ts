/*
 * Holds the ranges and number formats that the brush, stamp and eraser sliders share.
 */
import { useMaskEditor } from '../../mask/maskEditor';

export const formatDegrees = (degrees: number) => `${Math.round(degrees)}°`;

/** Brush sizes as the stroke's diameter on the texture. */
export function useSizeFormat(): (size: number) => string {
  const resolution = useMaskEditor(({ doc }) => doc.resolution);
  // A size is a fraction of the texture: 0.05 at 1024 gives 51.2, shown as "51 px". The floor
  // keeps tiny sizes from reading "0 px".
  return (size) => `${Math.max(1, Math.round(size * resolution))} px`;
}

export const sizeRange = { min: 0.002, max: 0.5, step: 0.002 } as const;
export const spacingRange = { min: 0.01, max: 2, step: 0.01 } as const;
export const angleRange = { min: 0, max: 360, step: 1 } as const;
