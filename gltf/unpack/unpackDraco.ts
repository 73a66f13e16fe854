/*
 * Decodes a Draco-packed primitive and puts its triangles and vertex attributes into the shared
 * model parts as plain accessors. The numbers pass through the decoder's own memory, where room is
 * reserved, filled, copied out and freed. A primitive without the extension comes back as it was.
 */
import type { DecoderModule, Mesh } from 'draco3d';
import { asObject, finiteOr } from '../../base/json';
import { componentLengths } from '../compactGltf';
import type { GltfPrimitive } from '../glbJson';
import type { ModelParts } from './modelParts';

const extension = 'KHR_draco_mesh_compression';
const uint32 = 5125;

/** The primitive with plain data in place of its packed shape. */
export function unpackDraco(
  primitive: GltfPrimitive,
  parts: ModelParts,
  draco: DecoderModule,
): GltfPrimitive {
  const { [extension]: packed, ...extensions } = asObject(primitive.extensions);
  if (!packed) return primitive;
  const { bufferView, attributes } = asObject(packed);
  const decoder = new draco.Decoder();
  const buffer = new draco.DecoderBuffer();
  const mesh = new draco.Mesh();
  try {
    const data = parts.dataOf(finiteOr(bufferView, undefined));
    // The data may be a window into the whole binary chunk, so offset and length have to go along
    // with the buffer.
    buffer.Init(new Int8Array(data.buffer, data.byteOffset, data.length), data.length);
    const status = decoder.DecodeBufferToMesh(buffer, mesh);
    if (!status.ok()) throw new Error(status.error_msg());

    // Three indices of 4 bytes for each face: 2 faces take 24 bytes and give a count of 6.
    const indexBytes = mesh.num_faces() * 12;
    const indices = readMemory(draco, indexBytes, (address) =>
      decoder.GetTrianglesUInt32Array(mesh, indexBytes, address),
    );
    const indexAccessor = { componentType: uint32, type: 'SCALAR', count: indexBytes / 4 };
    const unpacked = Object.entries(asObject(attributes)).map(([name, id]) => {
      // The accessor that the primitive already names tells which number type to decode to.
      // Without one the type is 0, and readAttribute throws.
      const accessor = parts.accessors[primitive.attributes?.[name] ?? -1] ?? {};
      const read = readAttribute(draco, decoder, mesh, Number(id), accessor.componentType ?? 0);
      const count = mesh.num_points();
      return [name, parts.add({ ...accessor, count }, read.data, read.stride)] as const;
    });
    return {
      ...primitive,
      // Strips come out as single triangles, too.
      mode: 4,
      extensions,
      indices: parts.add(indexAccessor, indices),
      attributes: { ...primitive.attributes, ...Object.fromEntries(unpacked) },
    };
  } finally {
    // These objects live in the decoder's memory, which the garbage collector doesn't reach, so
    // they are released by hand, after an error, too.
    for (const object of [mesh, buffer, decoder]) draco.destroy(object);
  }
}

function readAttribute(
  draco: DecoderModule,
  decoder: InstanceType<DecoderModule['Decoder']>,
  mesh: Mesh,
  id: number,
  componentType: number,
) {
  const kinds: Readonly<Record<number, typeof draco.DT_INT8>> = {
    5120: draco.DT_INT8,
    5121: draco.DT_UINT8,
    5122: draco.DT_INT16,
    5123: draco.DT_UINT16,
    5125: draco.DT_UINT32,
    5126: draco.DT_FLOAT32,
  };
  const attribute = decoder.GetAttributeByUniqueId(mesh, id);
  const kind = kinds[componentType];
  if (!attribute || kind === undefined) throw new Error('Part of its shape can’t be read.');
  const count = mesh.num_points();
  const element = attribute.num_components() * componentLengths[componentType]!;
  const data = readMemory(draco, count * element, (address) =>
    decoder.GetAttributeDataArrayForAllPoints(mesh, attribute, kind, count * element, address),
  );
  // Each vertex has to start at a whole word.
  const stride = Math.ceil(element / 4) * 4;
  if (stride === element) return { data, stride };
  // An element of 3 bytes gets a stride of 4: vertex 2 moves from byte 6 to byte 8, and each
  // fourth byte stays 0.
  const padded = new Uint8Array(count * stride);
  for (let vertex = 0; vertex < count; vertex += 1) {
    padded.set(data.subarray(vertex * element, (vertex + 1) * element), vertex * stride);
  }
  return { data: padded, stride };
}

/** What the decoder writes to an address of its own memory. */
function readMemory(draco: DecoderModule, length: number, write: (address: number) => void) {
  const address = draco._malloc(length);
  write(address);
  // HEAPU8 is looked up only after the write, since growing memory replaces that view. The slice
  // is a copy, so the data outlive the call to _free.
  const data = draco.HEAPU8.slice(address, address + length);
  draco._free(address);
  return data;
}
