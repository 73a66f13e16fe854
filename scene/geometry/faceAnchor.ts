import { asList, asObject, type JsonObject, type Vec3 } from '../../base/json';

/** Pins a model to a point of the face. Instead, an entry may hold "canonical" for the head centre. */
export interface FacePoint extends JsonObject {
  /** Wins over `triangle`, which wins over `vertex`. */
  readonly preset?: string;
  readonly triangle?: { readonly index: number; readonly bary?: readonly number[] };
  readonly vertex?: number;
  /** Added to the model's own place within the pin. */
  readonly offset?: { readonly position?: Vec3; readonly rotation?: Vec3 };
  readonly orientation?: string;
  readonly follow?: boolean;
  readonly glue?: boolean;
  readonly glueLift?: number;
  readonly glueHug?: number;
}

export interface AnchorOffsets {
  readonly position: Vec3;
  readonly rotation: Vec3;
}

function offsetVector(value: unknown): Vec3 {
  const numbers = asList(value);
  return numbers.length >= 3 && numbers.every(Number.isFinite)
    ? (numbers.slice(0, 3) as unknown as Vec3)
    : [0, 0, 0];
}

export function anchorOffsets(anchor: unknown): AnchorOffsets {
  const { position, rotation } = asObject(asObject(anchor).offset);
  return { position: offsetVector(position), rotation: offsetVector(rotation) };
}

export function followsSurfaceTilt(anchor: unknown): boolean {
  const { orientation } = asObject(anchor);
  return typeof orientation === 'string' && orientation.toLowerCase() === 'positionanddirection';
}

const glueDefaults = { glueLift: 0.6, glueHug: 0 };

/** The glue settings that the anchor still lacks. */
export function missingGlueDefaults(anchor: unknown): Partial<typeof glueDefaults> {
  const given = asObject(anchor);
  return Object.fromEntries(Object.entries(glueDefaults).filter(([name]) => given[name] == null));
}

export const withGlueDefaults = (anchor: FacePoint): FacePoint => ({
  ...anchor,
  ...missingGlueDefaults(anchor),
});
