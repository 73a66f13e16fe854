/** Lengths are fractions, so that a brush fits every size of texture. */
export interface MaskBrushSettings {
  /** Diameter of a dab as a fraction of the texture's side. */
  readonly size: number;
  /** Alpha of the whole stroke. */
  readonly strength: number;
  readonly softness: number;
  /** "#rrggbb". */
  readonly color: string;
  /** Distance between dabs as a fraction of the diameter. */
  readonly spacing: number;
  /** Alpha of each dab within the stroke. */
  readonly flow: number;
  /** Largest random shift of a dab as a fraction of the radius. */
  readonly jitter: number;
  /** Height of a dab over its width. */
  readonly roundness: number;
  /** Clockwise degrees. */
  readonly angle: number;
  /** Dabs also turn with the stroke. */
  readonly followStroke: boolean;
  /** Null for the round dab. */
  readonly tipId: string | null;
  readonly stampId: string | null;
  /** Otherwise a single stamp follows the pointer. */
  readonly stampRepeat: boolean;
}

/** What the eraser has of its own; the rest is the brush's. */
export type MaskEraserSettings = Pick<
  MaskBrushSettings,
  'size' | 'strength' | 'softness' | 'spacing' | 'flow'
>;

export const maskBrushDefaults: MaskBrushSettings = {
  size: 0.06,
  strength: 0.64,
  softness: 0.76,
  color: '#9a6a4a',
  spacing: 0.18,
  flow: 0.88,
  jitter: 0.12,
  roundness: 1,
  angle: 45,
  followStroke: true,
  tipId: null,
  stampId: null,
  stampRepeat: true,
};

export const maskEraserDefaults: MaskEraserSettings = {
  size: 0.08,
  strength: 1,
  softness: 0.4,
  spacing: 0.14,
  flow: 1,
};

export type MaskTool = 'select' | 'brush' | 'eraser' | 'stamp';

export const isBrushTool = (tool: MaskTool) => tool !== 'select';
