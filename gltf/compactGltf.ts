/*
 * Shrinks a glTF document and its binary data by dropping what nothing refers to: accessors first,
 * then the buffer views that only those used, then the bytes that no remaining view needs. The
 * needed bytes are gathered as spans, merged and given new places, and all offsets into the first
 * buffer are moved by the same `place` function so that they keep agreeing. A document that can't
 * be followed completely is returned as it came, and one whose ranges don't fit the data keeps its
 * bytes whole. The input objects are copied, not changed.
 */
import { asObject, finiteOr, isObject } from '../base/json';
import type { GltfAccessor, GltfBufferView, GltfDocument, GltfSlice } from './glbJson';
import { hasKnownExtensionsOnly, mapAccessorReferences, mapViewReferences } from './gltfReferences';
import { listOf, objectsOf } from './readGltf';

/**
 * The offsets in `json` count from the start of `binary` as laid out by its pieces, so the two
 * belong together.
 */
export interface CompactGltf {
  readonly json: GltfDocument;
  readonly binary: PackedBytes;
}

/** Views onto the old data with their new places; the bytes are copied only when the file is written. */
interface PackedBytes {
  readonly pieces: readonly { readonly at: number; readonly data: Uint8Array }[];
  /**
   * Can exceed the sum of the pieces: alignment leaves up to 3 bytes between two of them.
   */
  readonly length: number;
}

/** Bytes from `start` up to, not including, `end`. */
interface Span {
  readonly start: number;
  readonly end: number;
}

/** Leaves out accessors, buffer views and bytes to which nothing in the document refers. */
export function compactGltf(json: GltfDocument, binary: Uint8Array): CompactGltf {
  const whole = { pieces: [{ at: 0, data: binary }], length: binary.length };
  const buffer = listOf(json.buffers)[0];
  const isDescribed = buffer !== undefined && buffer?.uri === undefined;
  // Only a first buffer without a `uri` is the binary handed in. An unknown extension could hold
  // an index that renumbering would miss, so such a document is left alone.
  if (!isDescribed || !hasKnownExtensionsOnly(json)) return { json, binary: whole };

  const pruned = keepUsed(
    keepUsed(json, 'accessors', mapAccessorReferences),
    'bufferViews',
    mapViewReferences,
  );
  // `keepUsed` returns the same object when it drops nothing, so identity tells that there is
  // nothing to repack. Unused bytes inside views that are all in use are then kept.
  if (pruned === json) return { json, binary: whole };
  return packBytes(pruned, binary) ?? { json: pruned, binary: whole };
}

type MapReferences = typeof mapAccessorReferences;

/**
 * Collects indices by running the mapping with a callback that notes each one and gives it back;
 * the mapped document is thrown away.
 */
function referencesIn(json: GltfDocument, mapReferences: MapReferences): ReadonlySet<number> {
  const found = new Set<number>();
  mapReferences(json, (index) => {
    found.add(index);
    return index;
  });
  return found;
}

/**
 * Drops the unused entries of one list and renumbers the references to it. If 0 and 2 of three
 * entries are used, 2 becomes 1.
 */
function keepUsed(
  json: GltfDocument,
  member: 'accessors' | 'bufferViews',
  mapReferences: MapReferences,
): GltfDocument {
  const list: readonly unknown[] = listOf<unknown>(json[member]);
  const used = referencesIn(json, mapReferences);
  const kept = [...list.keys()].filter((index) => used.has(index));
  if (kept.length === list.length) return json;
  const numbers = new Map(kept.map((index, number) => [index, number]));
  // glTF allows no empty lists.
  const remaining = kept.length > 0 ? kept.map((index) => list[index]) : undefined;
  // An index beyond the old list has no new number and stays, still out of range in the shorter
  // list.
  return mapReferences({ ...json, [member]: remaining }, (index) => numbers.get(index) ?? index);
}

/**
 * glTF lets offsets be left out, which means 0.
 */
const spanOf = (offset: unknown, length: unknown): Span => {
  const start = finiteOr(offset, 0);
  return { start, end: start + finiteOr(length, 0) };
};

const meshoptOf = (view: GltfBufferView) =>
  asObject(asObject(view.extensions).EXT_meshopt_compression);

/** None when the document describes bytes that are not there. */
function packBytes(json: GltfDocument, binary: Uint8Array): CompactGltf | undefined {
  const views = objectsOf(json.bufferViews);
  const needs = neededSpans(json);
  // A compressed view names its packed bytes in the extension, apart from its own range, so both
  // are collected.
  const compressed = views.map(meshoptOf).filter(({ buffer }) => buffer === 0);
  const ranges = mergeSpans([
    ...needs.filter((_, view) => views[view]!.buffer === 0).flat(),
    ...compressed.map(({ byteOffset, byteLength }) => spanOf(byteOffset, byteLength)),
  ]);
  // Written as a negation so that NaN, which fails each comparison, is refused too.
  if (ranges.some(({ start, end }) => !(start >= 0 && start <= end && end <= binary.length)))
    return undefined;

  let length = 0;
  // Ranges are sorted and apart, so `length` never passes `range.start` and the remainder isn't
  // negative. Ranges 8–20 and 30–34: the first goes to 0, the second to 12 + 18 % 4 = 14, which
  // like 30 is 2 past a whole word.
  const placed = ranges.map((range) => {
    // Elements stay aligned when every range keeps its offset within a word.
    const at = length + ((range.start - length) % 4);
    length = at + range.end - range.start;
    return { ...range, at };
  });
  // Shifts a position along with the range it lies in. An exclusive end works as well, because
  // merged ranges never touch: in the example above, 20 becomes 12 and 32 becomes 16.
  const place = (position: number) => {
    const range = placed[lastStartingBefore(placed, position)];
    return range ? range.at + position - range.start : position;
  };

  // Relies on every view having a need, which holds once unreferenced views are gone; the minimum
  // of nothing would be Infinity.
  const starts = needs.map((spans) => Math.min(...spans.map(({ start }) => start)));
  const bufferViews = views.map((view, index) => {
    const moved = moveMeshopt(view, place);
    // A view on another buffer, such as a meshopt fallback, keeps its own range, though its packed
    // bytes may have moved.
    if (view.buffer !== 0) return moved;
    // The view shrinks to its needed bytes, from the first to the last, and gaps between them
    // close up.
    const end = Math.max(...needs[index]!.map((span) => span.end));
    const byteOffset = place(starts[index]!);
    return { ...moved, byteOffset, byteLength: place(end) - byteOffset };
  });
  const moveSlice = <Slice extends { bufferView?: number; byteOffset?: number }>(slice: Slice) => {
    const view = views[slice.bufferView ?? -1];
    if (view?.buffer !== 0) return slice;
    // Slice offsets count from their view, whose start may move by a different amount. View 100
    // and slice 24 give 124; if that is the first byte kept, both new offsets are 0.
    const old = finiteOr(view.byteOffset, 0) + finiteOr(slice.byteOffset, 0);
    return { ...slice, byteOffset: place(old) - bufferViews[slice.bufferView!]!.byteOffset! };
  };
  const accessors = objectsOf(json.accessors).map((accessor) => ({
    ...moveSlice(accessor),
    sparse: accessor.sparse && {
      ...accessor.sparse,
      indices: accessor.sparse.indices && moveSlice(accessor.sparse.indices),
      values: accessor.sparse.values && moveSlice(accessor.sparse.values),
    },
  }));

  // A buffer may not be empty.
  const byteLength = Math.max(length, 4);
  const [first, ...others] = listOf(json.buffers);
  return {
    json: {
      ...json,
      accessors: json.accessors && accessors,
      bufferViews: json.bufferViews && bufferViews,
      buffers: [{ ...first, byteLength }, ...others],
    },
    binary: {
      pieces: placed.map(({ at, start, end }) => ({ at, data: binary.subarray(start, end) })),
      length: byteLength,
    },
  };
}

/**
 * The length can stay, since the whole packed range was collected as one span and so moves in one
 * piece.
 */
function moveMeshopt(view: GltfBufferView, place: (position: number) => number): GltfBufferView {
  const meshopt = meshoptOf(view);
  if (meshopt.buffer !== 0) return view;
  const EXT_meshopt_compression = {
    ...meshopt,
    byteOffset: place(finiteOr(meshopt.byteOffset, 0)),
  };
  return { ...view, extensions: { ...asObject(view.extensions), EXT_meshopt_compression } };
}

/** For each view the bytes of the buffer that are read through it. */
function neededSpans(json: GltfDocument): readonly (readonly Span[])[] {
  const views = objectsOf(json.bufferViews);
  const needs = views.map((): Span[] => []);
  const needWhole = (index: number) => {
    const view = views[index];
    if (view) needs[index]!.push(spanOf(view.byteOffset, view.byteLength));
  };
  const need = (slice: GltfSlice | undefined, count: number, element: number) => {
    const index = finiteOr(slice?.bufferView, -1);
    const view = views[index];
    if (!view) return;
    // Without an element size the end is unknown, and offsets into a compressed view count
    // unpacked bytes, so the whole view is kept.
    if (!Number.isFinite(element) || isObject(view.extensions)) return needWhole(index);
    const whole = spanOf(view.byteOffset, view.byteLength);
    const within = finiteOr(slice?.byteOffset, 0);
    // The start falls back to the head of its row, or to a whole word if there is no stride:
    // offset 12 with stride 24 gives 0, offset 6 without one gives 4.
    const stride = finiteOr(view.byteStride, 0);
    // Loaders take interleaved data by whole rows, the padding of the last one included.
    const start = whole.start + within - (within % (stride || 4));
    // The last row may lack its padding, so the end is held within the view.
    const end = stride
      ? Math.min(start + stride * count, whole.end)
      : whole.start + within + element * count;
    needs[index]!.push({ start, end });
  };

  const { images, meshes } = json;
  // Images and Draco data use a view directly. With accessors left out of the searched document,
  // just these are found.
  for (const view of referencesIn({ images, meshes }, mapViewReferences)) needWhole(view);
  for (const accessor of objectsOf(json.accessors)) {
    const { count = 0, sparse } = accessor;
    const element = elementLength(accessor);
    need(accessor, count, element);
    if (!sparse) continue;
    const { indices, values, count: substitutes = 0 } = sparse;
    // Sparse indices have a component type of their own, while the values share the accessor's
    // element; an unknown type becomes NaN and keeps the whole view.
    need(indices, substitutes, componentLengths[indices?.componentType ?? 0] ?? Number.NaN);
    need(values, substitutes, element);
  }
  return needs;
}

/** Bytes by component type. */
export const componentLengths: Readonly<Record<number, number>> = {
  5120: 1,
  5121: 1,
  5122: 2,
  5123: 2,
  5125: 4,
  5126: 4,
};

/** Columns and rows by element type. */
export const elementShapes: Readonly<Record<string, readonly [number, number]>> = {
  SCALAR: [1, 1],
  VEC2: [1, 2],
  VEC3: [1, 3],
  VEC4: [1, 4],
  MAT2: [2, 2],
  MAT3: [3, 3],
  MAT4: [4, 4],
};

/** Matrix columns start at whole words. Not a number when the accessor's type is unknown. */
function elementLength({ componentType = 0, type = '' }: GltfAccessor): number {
  const [columns, rows] = elementShapes[type] ?? [Number.NaN, 0];
  const column = rows * (componentLengths[componentType] ?? Number.NaN);
  // A MAT3 of single bytes has columns of 3, padded to 4, so it takes 12 bytes; a VEC3 of bytes
  // stays at 3.
  return columns === 1 ? column : columns * Math.ceil(column / 4) * 4;
}

/** Spans in order, with those that touch or overlap made one. */
function mergeSpans(spans: readonly Span[]): Span[] {
  const merged: Span[] = [];
  for (const span of spans.toSorted((a, b) => a.start - b.start)) {
    const last = merged.at(-1);
    // Needs the sorted order. 0–12, 4–8 and 12–20 become 0–20; the larger end is taken so that a
    // span inside another doesn't shorten it.
    if (last && span.start <= last.end) {
      merged[merged.length - 1] = { start: last.start, end: Math.max(last.end, span.end) };
    } else {
      merged.push(span);
    }
  }
  return merged;
}

/**
 * Binary search for the last span that starts at or before the position, or -1 if there is none.
 * With starts 0, 8 and 30, position 8 gives 1. The spans must be sorted.
 */
function lastStartingBefore(spans: readonly Span[], position: number): number {
  let low = 0;
  let high = spans.length;
  while (low < high) {
    const middle = (low + high) >> 1;
    if (spans[middle]!.start <= position) low = middle + 1;
    else high = middle;
  }
  return low - 1;
}
