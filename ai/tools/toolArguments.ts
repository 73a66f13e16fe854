import { asList, stringOr, type Vec3 } from '../../base/json';

/** "#rrggbb", and nothing else. */
export function hexColourIn(value: unknown): string | undefined {
  return /^#[0-9a-f]{6}$/i.test(stringOr(value)) ? (value as string) : undefined;
}

/** Models like to send more than three numbers: the first three count. */
export function vec3In(value: unknown): Vec3 | undefined {
  const numbers = asList(value);
  return numbers.length >= 3 && numbers.every(Number.isFinite)
    ? (numbers.slice(0, 3) as unknown as Vec3)
    : undefined;
}

/** The trimmed text; undefined when there is none. */
export function textIn(value: unknown): string | undefined {
  return stringOr(value).trim() || undefined;
}

/** An id as the model wrote it: some send numbers. */
export function idIn(value: unknown): string {
  return value == null ? '' : String(value);
}
