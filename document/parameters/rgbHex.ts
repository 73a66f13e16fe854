import { finiteOr } from '../../base/json';

/** "#FF8800" for channels of 0 to 1. */
export function rgbToHex(channels: readonly unknown[]): string {
  const digits = [0, 1, 2].map((place) => {
    const level = Math.round(finiteOr(channels[place], 0) * 255);
    return Math.min(255, Math.max(0, level)).toString(16).padStart(2, '0');
  });
  return `#${digits.join('').toUpperCase()}`;
}

/** Reads what is there while the author still types: missing digits count as 0. */
export function hexToRgb(text: string): [number, number, number] {
  const typed = text.replace('#', '').trim();
  const digits =
    typed.length === 3 ? typed.replace(/./g, '$&$&') : typed.padEnd(6, '0').slice(0, 6);
  const colour = Number.parseInt(/^[\da-f]+/i.exec(digits)?.[0] ?? '0', 16);
  return [(colour >> 16) / 255, ((colour >> 8) & 255) / 255, (colour & 255) / 255];
}
