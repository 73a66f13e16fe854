import { asObject, isObject, ownMember } from '../../base/json';
import type { ManifestPointer } from '../filterManifest';

/** What an updater returns to have the value removed; never stored in a document. */
export const deleteMarker = Symbol('delete');

/** Takes the current value, or undefined where there is none, and gives the new one. */
export type Updater = (current: unknown) => unknown;

export function escapePointerSegment(segment: string): string {
  return segment.replaceAll('~', '~0').replaceAll('/', '~1');
}

export function joinPointer(
  base: ManifestPointer,
  ...segments: readonly (string | number)[]
): ManifestPointer {
  return segments.reduce<string>(
    (pointer, segment) => `${pointer}/${escapePointerSegment(String(segment))}`,
    base,
  );
}

export function parsePointer(pointer: ManifestPointer): string[] {
  const segments = pointer.split('/').slice(1);
  return pointer.includes('~')
    ? segments.map((segment) => segment.replaceAll('~1', '/').replaceAll('~0', '~'))
    : segments;
}

export function getAtPointer(document: unknown, pointer: ManifestPointer): unknown {
  let value = document;
  for (const segment of parsePointer(pointer)) {
    value = Array.isArray(value) ? value[listIndex(value, segment)] : ownMember(value, segment);
  }
  return value;
}

/**
 * Rebuilds only the objects and lists on the path. The very same document comes back when nothing
 * changed; callers rely on that to record no undo step.
 */
export function updateAtPath<Document>(
  document: Document,
  segments: readonly string[],
  updater: Updater,
): Document {
  const result = update(document, segments, 0, updater);
  return result === deleteMarker ? document : (result as Document);
}

export function mergeAtPointer<Document>(
  document: Document,
  pointer: ManifestPointer,
  patch: object,
): Document {
  return updateAtPath(document, parsePointer(pointer), (current) => merge(current, patch));
}

export function setAtPointer<Document>(
  document: Document,
  pointer: ManifestPointer,
  value: unknown,
): Document {
  return updateAtPath(document, parsePointer(pointer), () => value);
}

export function deleteAtPointer<Document>(document: Document, pointer: ManifestPointer): Document {
  return updateAtPath(document, parsePointer(pointer), () => deleteMarker);
}

/** A new object with the patch laid over the value; a patch member that is undefined removes. */
export function merge(current: unknown, patch: object): Record<string, unknown> {
  const merged = { ...asObject(current), ...patch };
  return Object.values(patch).includes(undefined)
    ? Object.fromEntries(Object.entries(merged).filter(([, value]) => value !== undefined))
    : merged;
}

function update(
  value: unknown,
  segments: readonly string[],
  depth: number,
  updater: Updater,
): unknown {
  const segment = segments[depth];
  if (segment === undefined) {
    const result = updater(value);
    return result === undefined ? deleteMarker : result;
  }
  if (Array.isArray(value)) {
    const index = listIndex(value, segment);
    if (index < 0) return value;
    const result = update(value[index], segments, depth + 1, updater);
    if (result === value[index]) return value;
    return result === deleteMarker ? value.toSpliced(index, 1) : value.with(index, result);
  }
  const stored = ownMember(value, segment);
  const current = depth === segments.length - 1 ? stored : (stored ?? {});
  const result = update(current, segments, depth + 1, updater);
  if (result === current) return value;
  if (result !== deleteMarker) return { ...asObject(value), [segment]: result };
  return isObject(value) && Object.hasOwn(value, segment) ? omit(value, segment) : value;
}

/** The object without one member; the very same object when it has none of that name. */
export function omit<T extends object>(object: T, name: string): T {
  if (!Object.hasOwn(object, name)) return object;
  return Object.fromEntries(Object.entries(object).filter(([key]) => key !== name)) as T;
}

/** -1 when the segment addresses no element of the list. */
function listIndex(list: readonly unknown[], segment: string): number {
  const index = /^\d+$/.test(segment) ? Number(segment) : -1;
  return index < list.length ? index : -1;
}
