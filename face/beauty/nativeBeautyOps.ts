/*
 * Translates one beauty state into the flat list of operations for the engine. A single flag,
 * taken from the compare setting, gates the strengths of skin, reshape, lenses and makeup. Hiding
 * beauty therefore sends zeros in the same list instead of a shorter one. Each makeup preset is
 * turned into its own operation by a helper, which in turn picks the style number.
 */
import { clampUnit, hexToUnitRgb } from '../../base/colour';
import type { BeautyOp } from '../../bridge/engine/kelvraNative';
import { type BeautyState, defaultReshapeEngine } from './beautyState';
import {
  lipGlossStyle,
  lipLinerStyle,
  type MakeupLayer,
  type MakeupPreset,
  makeupEngineLayers,
  makeupLayerHex,
  makeupPresets,
  makeupStyleIndex,
} from './makeupPresets';
import { reshapeParameters } from './reshapeParameters';

/**
 * The calls that make the engine show the state. Every value is absolute and none is left out, so the
 * list can be sent at any time and also switches off what was set before.
 */
export function nativeBeautyOps({
  compare,
  skin,
  eyes,
  makeup,
  reshape,
  reshapeEngine,
}: BeautyState): BeautyOp[] {
  // "split" counts as shown here; only "off" brings the strengths to zero.
  const isShown = compare !== 'off';
  const level = (value: number) => (isShown ? clampUnit(value) : 0);
  // Reshape values bypass the level helper because they may be negative.
  return [
    { t: 'skin_smoothing', v: level(skin.smoothing) },
    { t: 'skin_whitening', v: level(skin.brightening) },
    { t: 'teeth', v: level(skin.teeth) },
    { t: 'contour', v: level(skin.contour) },
    { t: 'dark_circle', v: level(skin.darkCircle) },
    { t: 'freckles', v: level(skin.freckles) },
    { t: 'sharpening', v: level(skin.sharpening) },
    { t: 'foundation', v: level(skin.foundation), ...hexToUnitRgb(skin.foundationColour) },
    { t: 'reshape_engine', v: reshapeEngine ?? defaultReshapeEngine },
    ...reshapeParameters.map(
      ({ id, key }): BeautyOp => ({ t: 'reshape', id, v: isShown ? (reshape[key] ?? 0) : 0 }),
    ),
    { t: 'eye', ...hexToUnitRgb(eyes.colour), i: eyes.enabled ? level(eyes.intensity) : 0 },
    ...makeupPresets.map((preset) => makeupOp(preset, makeup[preset.id], isShown)),
  ];
}

function makeupOp(preset: MakeupPreset, layer: MakeupLayer, isShown: boolean): BeautyOp {
  // A layer that is off or hidden still names its slot and style, but goes out without a colour
  // and at strength 0.
  const isActive = isShown && layer.enabled;
  return {
    t: 'makeup',
    layer: makeupEngineLayers[preset.id],
    style: engineStyle(layer),
    ...hexToUnitRgb(isActive ? makeupLayerHex(preset, layer) : null),
    i: isActive ? clampUnit(layer.intensity) : 0,
  };
}

/**
 * Gloss and liner replace the chosen style with 5 and 6. Otherwise the style is truncated and kept
 * from going negative: 1.9 gives 1, -1 gives 0.
 */
function engineStyle({ finish, style }: MakeupLayer): number {
  if (finish === 'gloss') return lipGlossStyle;
  return finish === 'liner' ? lipLinerStyle : makeupStyleIndex(style);
}
