/*
 * Reads accessors as floats and replaces those that core glTF wants in that form. The attributes
 * of all primitives are gathered, morph targets included, and each shorter one is read in full and
 * swapped for a float accessor under the same number. Reading takes account of strides, sparse
 * substitutes and normalised values, and other steps use it, too.
 */
import { finiteOr } from '../../base/json';
import { componentLengths, elementShapes } from '../compactGltf';
import type { GltfAccessor, GltfDocument, GltfSlice } from '../glbJson';
import { listOf, objectsOf } from '../readGltf';
import type { ModelParts } from './modelParts';

const float = 5126;

/** What core glTF wants as floats; joints, weights and colours may be whole numbers. */
const floatAttribute = /^(POSITION|NORMAL|TANGENT|TEXCOORD_\d+)$/;

/** By component type, with the number that stands for 1 in normalised data. */
const readers: Readonly<Record<number, readonly [(data: DataView, at: number) => number, number]>> =
  {
    5120: [(data, at) => data.getInt8(at), 127],
    5121: [(data, at) => data.getUint8(at), 255],
    5122: [(data, at) => data.getInt16(at, true), 32_767],
    5123: [(data, at) => data.getUint16(at, true), 65_535],
    5125: [(data, at) => data.getUint32(at, true), 1],
    5126: [(data, at) => data.getFloat32(at, true), 1],
  };

/** Writes as floats what the model keeps in shorter numbers to be smaller. */
export function widenNumbers({ meshes }: GltfDocument, parts: ModelParts): void {
  const primitives = objectsOf(meshes).flatMap((mesh) => objectsOf(mesh.primitives));
  const attributes = primitives.flatMap((primitive) => [
    primitive.attributes ?? {},
    ...listOf(primitive.targets),
  ]);
  const indices = attributes.flatMap((each) =>
    Object.entries(each).flatMap(([name, index]) => (floatAttribute.test(name) ? index : [])),
  );
  // Several primitives may share an accessor; the set has each handled once.
  for (const index of new Set(indices)) {
    const accessor = parts.accessors[index];
    if (!accessor || accessor.componentType === float) continue;
    const values = readNumbers(accessor, parts);
    // Bounds are given in the stored numbers, so they get the same factor as the data: for
    // normalised unsigned bytes, 255 becomes 255 / 255 = 1.
    const widen = (bound: unknown) =>
      Array.isArray(bound) ? bound.map((value) => value * unitOf(accessor)) : undefined;
    // The values are already divided, so the normalized flag must not stay on the new accessor.
    const { normalized, min, max, ...rest } = accessor;
    const widened = { ...rest, componentType: float, min: widen(min), max: widen(max) };
    // The index stays the same, so no primitive has to be changed.
    parts.accessors[index] = parts.withData(widened, new Uint8Array(values.buffer));
  }
}

const unitOf = ({ normalized, componentType = 0 }: GltfAccessor) =>
  normalized ? 1 / (readers[componentType]?.[1] ?? 1) : 1;

/** All numbers of an accessor, with those in place that it lists apart. */
export function readNumbers(accessor: GltfAccessor, parts: ModelParts): Float32Array {
  const { componentType = 0, type = '', count = 0, sparse } = accessor;
  const width = elementShapes[type]?.[1] ?? 1;
  const unit = unitOf(accessor);
  // Without a buffer view the values stay 0, which is the base that glTF sets for sparse
  // substitutes.
  const values = new Float32Array(count * width);
  if (accessor.bufferView !== undefined) {
    values.set(readSlice(accessor, componentType, width, count, parts));
  }
  if (sparse) {
    const { indices, values: changed, count: changes = 0 } = sparse;
    const places = readSlice(indices ?? {}, indices?.componentType ?? 0, 1, changes, parts);
    const substitutes = readSlice(changed ?? {}, componentType, width, changes, parts);
    for (const [index, place] of places.entries()) {
      // With a width of 3, substitute 1 for element 4 takes numbers 3 to 5 and writes them from
      // position 12.
      values.set(substitutes.slice(index * width, (index + 1) * width), place * width);
    }
  }
  // The lowest whole number lies beyond -1.
  return accessor.normalized ? values.map((value) => Math.max(-1, value * unit)) : values;
}

function readSlice(
  { bufferView, byteOffset }: GltfSlice,
  componentType: number,
  width: number,
  count: number,
  parts: ModelParts,
): readonly number[] {
  const [read] = readers[componentType] ?? [];
  const length = componentLengths[componentType] ?? 0;
  if (!read) throw new Error('It holds numbers of an unknown kind.');
  const bytes = parts.dataOf(bufferView);
  const data = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  // Here || is needed rather than ??, because a view without a stride gives 0.
  const stride = parts.strideOf(bufferView) || width * length;
  const start = finiteOr(byteOffset, 0);
  // The index splits into element and component. With a width of 3, 2-byte numbers and a stride of
  // 8, index 4 is component 1 of element 1 and lies 8 + 2 = 10 bytes after the start.
  return Array.from({ length: count * width }, (_, index) =>
    read(data, start + Math.floor(index / width) * stride + (index % width) * length),
  );
}
