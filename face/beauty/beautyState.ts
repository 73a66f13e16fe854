import {
  defaultMakeupLayer,
  type MakeupLayer,
  type MakeupPresetId,
  makeupPresets,
} from './makeupPresets';
import { type ReshapeKey, reshapeKeys } from './reshapeParameters';

/** 1 is the classic warp, 2 the head-mesh warp. */
export type ReshapeEngine = 1 | 2;

export interface SkinState {
  readonly smoothing: number;
  readonly brightening: number;
  readonly teeth: number;
  readonly sharpening: number;
  readonly contour: number;
  readonly darkCircle: number;
  readonly freckles: number;
  readonly foundation: number;
  readonly foundationColour: string;
}

/** The beauty settings as the editor works on them: levels from 0 to 1, colours as "#rrggbb". */
export interface BeautyState {
  /** How the preview shows them; "off" is the bare face. */
  readonly compare: 'on' | 'split' | 'off';
  readonly skin: SkinState;
  readonly makeup: Readonly<Record<MakeupPresetId, MakeupLayer>>;
  readonly eyes: { readonly enabled: boolean; readonly colour: string; readonly intensity: number };
  readonly reshape: Readonly<Record<ReshapeKey, number>>;
  /** Absent counts as `defaultReshapeEngine`. */
  readonly reshapeEngine?: ReshapeEngine;
}

export const defaultReshapeEngine: ReshapeEngine = 2;

/** A value this close to zero counts as not set. */
export const beautyEpsilon = 0.0001;

export function defaultBeautyState(): BeautyState {
  return {
    compare: 'on',
    skin: {
      smoothing: 0,
      brightening: 0,
      teeth: 0,
      sharpening: 0,
      contour: 0,
      darkCircle: 0,
      freckles: 0,
      foundation: 0,
      foundationColour: '#d9b399',
    },
    makeup: Object.fromEntries(
      makeupPresets.map(({ id }) => [id, defaultMakeupLayer()]),
    ) as BeautyState['makeup'],
    eyes: { enabled: false, colour: '#3f7fb5', intensity: 0.5 },
    reshape: Object.fromEntries(reshapeKeys.map((key) => [key, 0])) as BeautyState['reshape'],
  };
}

/** True when nothing is set. Lenses and makeup count as set while on, at any intensity. */
export function isBeautyNeutral({ skin, eyes, reshape, makeup }: BeautyState): boolean {
  const { foundationColour: _, ...levels } = skin;
  return (
    !eyes.enabled &&
    Object.values(levels).every((level) => !(level > beautyEpsilon)) &&
    reshapeKeys.every((key) => !(Math.abs(reshape[key]) > beautyEpsilon)) &&
    Object.values(makeup).every((layer) => !layer.enabled)
  );
}
