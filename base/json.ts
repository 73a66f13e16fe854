/** An object of unknown make. */
export interface JsonObject {
  readonly [member: string]: unknown;
}

export type Vec3 = readonly [number, number, number];

const nothing: JsonObject = Object.freeze({});

export function isObject(value: unknown): value is JsonObject {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** The value when it is an object (lists are not), else an empty one. */
export function asObject(value: unknown): JsonObject {
  return isObject(value) ? value : nothing;
}

/** The value when it is a list, else an empty one. */
export function asList(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : [];
}

/** A member that the value itself holds; "constructor" and its like are legal keys in a manifest. */
export function ownMember(value: unknown, name: string): unknown {
  return isObject(value) && Object.hasOwn(value, name) ? value[name] : undefined;
}

export function finiteOr<Default>(value: unknown, fallback: Default): number | Default {
  return Number.isFinite(value) ? (value as number) : fallback;
}

export function booleanOr<Default>(value: unknown, fallback: Default): boolean | Default {
  return typeof value === 'boolean' ? value : fallback;
}

export function stringOr(value: unknown): string;
export function stringOr<Default>(value: unknown, fallback: Default): string | Default;
export function stringOr(value: unknown, ...fallback: readonly unknown[]): unknown {
  if (typeof value === 'string') return value;
  // A parameter's default would also take the place of a given `undefined`.
  return fallback.length > 0 ? fallback[0] : '';
}

export function nonEmptyStringOr<Default>(value: unknown, fallback: Default): string | Default {
  return typeof value === 'string' && value !== '' ? value : fallback;
}

export function vec3Or<Default>(value: unknown, fallback: Default): Vec3 | Default {
  return Array.isArray(value) && value.length === 3 && value.every(Number.isFinite)
    ? (value as unknown as Vec3)
    : fallback;
}

/** The first two numbers of a list. */
export function vec2Or<Default>(
  value: unknown,
  fallback: Default,
): readonly [number, number] | Default {
  const [x, y] = asList(value).map(Number);
  return x !== undefined && y !== undefined && Number.isFinite(x + y) ? [x, y] : fallback;
}

/** Limits a number to [min, max]; anything else gives min. */
export function clampFinite(value: unknown, min: number, max: number): number {
  return Math.min(max, Math.max(min, finiteOr(value, min)));
}

/**
 * Whether two values say the same, the order of members included. What both share is not looked
 * into, so that this costs little for a copy with few changes.
 */
export function isSameJson(one: unknown, other: unknown): boolean {
  if (Object.is(one, other)) return true;
  if (Array.isArray(one) && Array.isArray(other)) {
    return (
      one.length === other.length && one.every((item, index) => isSameJson(item, other[index]))
    );
  }
  if (!isObject(one) || !isObject(other)) return false;
  const names = Object.keys(one);
  const otherNames = Object.keys(other);
  return (
    names.length === otherNames.length &&
    names.every((name, index) => name === otherNames[index] && isSameJson(one[name], other[name]))
  );
}

/** Every text in the value, at any depth. */
export function textsIn(value: unknown): string[] {
  if (typeof value === 'string') return [value];
  return typeof value === 'object' && value !== null ? Object.values(value).flatMap(textsIn) : [];
}
