import { finiteOr } from '../../base/json';
import type { TextLayer, Vec2 } from '../filterManifest';

const defaultFontSize = 32;

/** The centre in fractions of the frame, counted from the left and from the bottom. */
export function textPosition({ position }: TextLayer): Vec2 {
  const pair: readonly unknown[] = Array.isArray(position) ? position : [];
  return pair.length === 2 ? [finiteOr(pair[0], 0.5), finiteOr(pair[1], 0.5)] : [0.5, 0.5];
}

/** In px of the engine's output. */
export function textFontSize({ fontSize }: TextLayer): number {
  return finiteOr(fontSize, 0) || defaultFontSize;
}
