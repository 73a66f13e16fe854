/*
 * Turns values of the mask editor into short English text: names for blend modes and layer kinds,
 * a layer's subtitle, a byte count and the age of a build. The functions keep no state, and the
 * caller passes in the current time.
 */
import type { FaceMaskLayer, MaskBlend } from '../mask/maskDocument';

export const maskBlendLabels: Readonly<Record<MaskBlend, string>> = {
  normal: 'Normal',
  multiply: 'Multiply',
  screen: 'Screen',
  overlay: 'Overlay',
  add: 'Add',
};

export const maskKindLabels: Readonly<Record<FaceMaskLayer['kind'], string>> = {
  base: 'locked base',
  paint: 'paint layer',
  image: 'artwork',
};

export function maskLayerSubtitle({ kind, blend, opacity }: FaceMaskLayer): string {
  return kind === 'base'
    ? 'base texture · from the old project'
    : `${maskKindLabels[kind]} · ${maskBlendLabels[blend]} · ${opacity.toFixed(2)}`;
}

export function formatMaskBytes(bytes: number): string {
  if (bytes < 1024) return `${bytes} B`;
  if (bytes < 1_048_576) return `${Math.round(bytes / 1024)} KB`;
  return `${(bytes / 1_048_576).toFixed(1)} MB`;
}

/**
 * Both times are in milliseconds, and a moment in the future counts as just now. Below an hour 45
 * seconds round to 1 min, while 90 minutes round up to 2 h.
 */
export function formatBuiltAge(moment: number, now: number): string {
  const seconds = Math.max(0, Math.round((now - moment) / 1000));
  if (seconds < 45) return 'just now';
  const minutes = Math.round(seconds / 60);
  return minutes < 60 ? `${minutes} min ago` : `${Math.round(minutes / 60)} h ago`;
}
