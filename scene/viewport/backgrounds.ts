/*
 * Lists the backgrounds on offer and turns a chosen value into CSS. A colour passes through
 * unchanged, while "checker" becomes a pattern of gradients.
 */
import type { CSSProperties } from 'react';

export interface ViewportBackground {
  readonly label: string;
  /** A CSS colour, or "checker". */
  readonly value: string;
  /** The CSS background of its swatch. */
  readonly swatch: string;
}

const colour = (label: string, value: string): ViewportBackground => ({
  label,
  value,
  swatch: value,
});

/** What can stand behind the 3D scene. */
export const VIEWPORT_BACKGROUNDS: readonly ViewportBackground[] = [
  colour('Dark', '#141414'),
  colour('Slate (default)', '#2b2b2b'),
  colour('Mid gray', '#808080'),
  colour('Light', '#e6e6e6'),
  {
    label: 'Transparency',
    value: 'checker',
    swatch: 'repeating-conic-gradient(#5a5a5a 0 25%, #808080 0 50%) 0 0 / 8px 8px',
  },
];

const square = '#6b6b6b';

export function viewportBackgroundStyle(value: string): CSSProperties {
  if (value !== 'checker') return { background: value };
  // Paints one corner triangle of a tile and leaves the rest transparent, so the four layers don't
  // hide each other.
  const corner = (angle: number, from: 'start' | 'end') =>
    from === 'start'
      ? `linear-gradient(${angle}deg, ${square} 25%, transparent 25%)`
      : `linear-gradient(${angle}deg, transparent 75%, ${square} 75%)`;
  // The offsets are half of the 24px tile, which joins the triangles into 12px squares; size and
  // positions must change together.
  return {
    backgroundColor: '#808080',
    backgroundImage: [
      corner(45, 'start'),
      corner(-45, 'start'),
      corner(45, 'end'),
      corner(-45, 'end'),
    ].join(', '),
    backgroundSize: '24px 24px',
    backgroundPosition: '0 0, 0 12px, 12px -12px, -12px 0',
  };
}
