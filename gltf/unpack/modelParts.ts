/*
 * Splits a model's binary data into one byte array per buffer view, unpacking meshopt views on the
 * way, and later joins the arrays into one buffer. Accessors and views are growing lists: new data
 * always come as a further view, so numbers given out before stay valid. Joining takes the lists
 * as they are at that moment, so it has to come after all changes.
 */
import type { MeshoptDecoder } from 'meshoptimizer/decoder';
import { asObject, finiteOr } from '../../base/json';
import type { GltfAccessor, GltfBufferView, GltfDocument } from '../glbJson';
import { objectsOf } from '../readGltf';

/** Where packed numbers lie, by the names that the extension has had. */
const meshoptNames = ['EXT_meshopt_compression', 'KHR_meshopt_compression'] as const;

interface PackedView extends GltfBufferView {
  readonly count?: number;
  readonly mode?: string;
  readonly filter?: string;
}

/** What a model's accessors read, each buffer view with bytes of its own: any can be replaced. */
export class ModelParts {
  /**
   * A copy of the list, so adding or replacing entries leaves the document's own array as it was.
   */
  readonly accessors: GltfAccessor[];
  private readonly views: { readonly view: GltfBufferView; readonly data: Uint8Array }[];

  constructor(json: GltfDocument, binary: Uint8Array, meshopt: typeof MeshoptDecoder) {
    this.accessors = [...objectsOf(json.accessors)];
    this.views = objectsOf(json.bufferViews).map(({ extensions, ...view }) => {
      const packed = meshoptNames.map((name) => asObject(extensions)[name]).find(Boolean);
      const data = packed ? unpackView(asObject(packed), binary, meshopt) : sliceOf(binary, view);
      return { view, data };
    });
  }

  dataOf(view: number | undefined): Uint8Array {
    // A missing number looks up -1, which finds nothing and ends in the error instead of reading
    // view 0.
    const found = this.views[view ?? -1];
    if (!found) throw new Error('It names data that it doesn’t hold.');
    return found.data;
  }

  /**
   * 0 means that the view gives no stride; readers then take the element's own width.
   */
  strideOf = (view: number | undefined) => finiteOr(this.views[view ?? -1]?.view.byteStride, 0);

  /** Gives the number of an accessor that reads these bytes. */
  add(accessor: GltfAccessor, data: Uint8Array, byteStride?: number): number {
    this.accessors.push(this.withData(accessor, data, byteStride));
    return this.accessors.length - 1;
  }

  withData(accessor: GltfAccessor, data: Uint8Array, byteStride?: number): GltfAccessor {
    this.views.push({ view: byteStride ? { byteStride } : {}, data });
    // The bytes are a view of their own, so the offset starts again at 0. Old sparse substitutes
    // would otherwise be laid over the new data.
    return { ...accessor, bufferView: this.views.length - 1, byteOffset: 0, sparse: undefined };
  }

  /** The parts as one buffer again. */
  join(): { readonly json: Partial<GltfDocument>; readonly binary: Uint8Array } {
    let length = 0;
    const bufferViews = this.views.map(({ view, data }) => {
      const byteOffset = length;
      // Each view starts at a multiple of 4: views of 5 and 8 bytes start at 0 and 8, and the
      // buffer is 16 long.
      length += Math.ceil(data.length / 4) * 4;
      return { ...view, buffer: 0, byteOffset, byteLength: data.length };
    });
    const binary = new Uint8Array(length);
    for (const [index, { data }] of this.views.entries()) {
      binary.set(data, bufferViews[index]!.byteOffset);
    }
    const { accessors } = this;
    return { json: { accessors, bufferViews, buffers: [{ byteLength: length }] }, binary };
  }
}

function sliceOf(binary: Uint8Array, { buffer, byteOffset, byteLength }: GltfBufferView) {
  const start = finiteOr(byteOffset, 0);
  const end = start + finiteOr(byteLength, 0);
  if (buffer !== 0 || end > binary.length) throw new Error('Some of its data is missing.');
  return binary.subarray(start, end);
}

function unpackView(
  { count = 0, byteStride = 0, mode = '', filter, ...packed }: PackedView,
  binary: Uint8Array,
  meshopt: typeof MeshoptDecoder,
): Uint8Array {
  const data = new Uint8Array(count * byteStride);
  meshopt.decodeGltfBuffer(data, count, byteStride, sliceOf(binary, packed), mode, filter);
  return data;
}
