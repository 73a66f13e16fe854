/*
 * Opens a model's bytes as a GLB or as JSON text and reads float accessors out of its buffers.
 * `readModelData` brings JSON and buffers together; `readFloats` then goes from accessor to view
 * to buffer by index. A buffer that is absent or unreadable becomes an empty one, which keeps the
 * indexes of the others right and lets the bounds check turn down reads from it.
 */
import { dataUrlBytes } from '../base/dataUrl';
import type { GltfDocument } from './glbJson';
import { listOf, objectsOf, openGlb, readGltfJson } from './readGltf';

/** A model as it lies in its file, whether that is a GLB or text. */
export interface ModelData {
  readonly json: GltfDocument;
  /** Empty where the model doesn't bring them along. */
  readonly buffers: readonly Uint8Array[];
}

export function readModelData(bytes: Uint8Array): ModelData | undefined {
  const glb = openGlb(bytes);
  const json = glb?.json ?? readGltfJson(bytes).value;
  if (!json) return undefined;
  const buffers = objectsOf(json.buffers).map(({ uri }, index) => {
    if (typeof uri === 'string') return ownBytes(uri);
    // Only the first buffer may go without a `uri` and take the GLB's second chunk.
    return (index === 0 && glb?.chunks[1]?.data) || none;
  });
  return { json, buffers };
}

const none = new Uint8Array();

function ownBytes(uri: string): Uint8Array {
  try {
    return uri.startsWith('data:') ? dataUrlBytes(uri) : none;
  } catch {
    return none;
  }
}

const floatComponent = 5126;
const widths = { VEC3: 3, MAT4: 16 };

/** An accessor's numbers, or none when they are not plain floats of this type or not all there. */
export function readFloats(
  { json, buffers }: ModelData,
  accessorIndex: number,
  type: keyof typeof widths,
): Float32Array | undefined {
  const accessor = listOf(json.accessors)[accessorIndex];
  const view = listOf(json.bufferViews)[accessor?.bufferView ?? -1];
  const bytes = buffers[view?.buffer ?? 0];
  if (!view || !bytes || accessor?.type !== type || accessor.componentType !== floatComponent) {
    return undefined;
  }
  const { count = 0 } = accessor;
  const width = widths[type];
  // `||` and not `??`, so that a stride of 0 also means tightly packed: 12 bytes for VEC3, 64 for
  // MAT4.
  const stride = view.byteStride || width * 4;
  const start = (view.byteOffset ?? 0) + (accessor.byteOffset ?? 0);
  // The last element needs only its own bytes: three VEC3 at a stride of 16 end at 2·16 + 12 = 44,
  // not 48.
  const end = start + stride * (count - 1) + width * 4;
  const fits = Number.isInteger(count) && count >= 0 && stride >= 0 && start >= 0;
  // The negated comparison refuses NaN, too. It has to come before the allocation below, whose
  // size `count` decides.
  if (!fits || (count > 0 && !(end <= bytes.length))) return undefined;

  // A DataView reads at any byte offset, whereas a Float32Array laid over the buffer needs a
  // multiple of four.
  const data = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength);
  const numbers = new Float32Array(count * width);
  for (let i = 0; i < numbers.length; i++) {
    const element = Math.floor(i / width);
    numbers[i] = data.getFloat32(start + element * stride + (i % width) * 4, true);
  }
  return numbers;
}
