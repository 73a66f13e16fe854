/*
 * Builds a small GLB in memory: one triangle and, when a clip is given, a scale animation whose
 * values lie behind the corners in the same buffer.
 */
import { buildGlb } from './buildGlb';

/** A triangle as long as the given size, which a clip can bring to other sizes. */
export function sizedModel(
  size: number,
  clip?: { readonly scales: readonly number[]; readonly interpolation?: string },
): Uint8Array<ArrayBuffer> {
  // Scale is a vector in glTF, so each number is repeated for x, y and z: [2, 3] becomes [2, 2, 2,
  // 3, 3, 3].
  const scales = (clip?.scales ?? []).flatMap((scale) => [scale, scale, scale]);
  const corners = [0, 0, 0, 1, 0, 0, 0, 1, 0].map((place) => place * size);
  // Nine corner floats take 36 bytes, which is where the second accessor starts.
  const data = Float32Array.from([...corners, ...scales]);
  const points = { bufferView: 0, componentType: 5126, type: 'VEC3' };
  const { interpolation } = clip ?? {};
  const json = {
    scenes: [{ nodes: [0] }],
    nodes: [{ mesh: 0, scale: clip ? [0, 0, 0] : undefined }],
    meshes: [{ primitives: [{ attributes: { POSITION: 0 } }] }],
    animations: clip && [
      {
        samplers: [{ output: 1, interpolation }],
        channels: [{ sampler: 0, target: { node: 0, path: 'scale' } }],
      },
    ],
    accessors: [
      { ...points, count: 3 },
      { ...points, byteOffset: 36, count: scales.length / 3 },
    ],
    bufferViews: [{ buffer: 0, byteLength: data.byteLength }],
    buffers: [{ byteLength: data.byteLength }],
  };
  return buildGlb(json, new Uint8Array(data.buffer));
}
