/*
 * Builds the text under a makeup row: the blurb for a planned layer, "Off" with the blurb for one
 * that is off, and otherwise style and colour.
 */
import type { MakeupLayer, MakeupPreset } from '../makeupPresets';

/** The layer in one line, such as "Preset · Classic · red". */
export function makeupLayerSummary(preset: MakeupPreset, layer: MakeupLayer): string {
  const { capability, blurb, styles, colours } = preset;
  if (capability === 'planned') return blurb;
  if (!layer.enabled) return `Off · ${blurb}`;
  // An index outside the palette falls back to the first colour.
  const colour = colours?.[layer.colourIndex] ?? colours?.[0];
  const colourName = layer.tint ? 'custom tint' : colour?.name.toLowerCase();
  return ['Preset', styles[layer.style], colours && colourName].filter(Boolean).join(' · ');
}
