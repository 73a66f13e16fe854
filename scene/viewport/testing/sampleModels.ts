/*
 * Builds a small skinned, morphing and animated glTF model in memory. Each set of numbers is
 * appended to one binary buffer and known from then on by its accessor index, which the JSON uses
 * to refer to it. The JSON comes last because it takes the final length of the buffer.
 */
import { buildGlb, concatenate } from '../../../gltf/testing/buildGlb';

const identity = [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1];

/**
 * An upright plate on two bones, "Ear.L" at its foot and "EarTip.L" halfway up, with the shapes
 * "Jaw_Open", which widens it, and a nameless one. Its two clips share a name: the first turns the
 * foot, the second lifts it. Two units wide, four high.
 */
export function riggedPlate(): Uint8Array<ArrayBuffer> {
  const parts: Uint8Array[] = [];
  const accessors: object[] = [];
  const bufferViews: object[] = [];
  let length = 0;
  // Appends one tightly packed block and returns its index; a call adds one view and one accessor,
  // so their indices match. Joints are 16-bit, the rest 32-bit floats. The 12 vertices with 4
  // joints each take 96 bytes, a multiple of four, so the floats after them stay aligned.
  const add = (type: string, size: number, values: readonly number[], isJoint = false) => {
    const data = new Uint8Array(
      isJoint ? Uint16Array.from(values).buffer : Float32Array.from(values).buffer,
    );
    const column = (axis: number) => values.filter((_, i) => i % size === axis);
    const axes = Array.from({ length: size }, (_, axis) => axis);
    bufferViews.push({ buffer: 0, byteOffset: length, byteLength: data.length });
    accessors.push({
      bufferView: bufferViews.length - 1,
      componentType: isJoint ? 5123 : 5126,
      count: values.length / size,
      type,
      min: axes.map((axis) => Math.min(...column(axis))),
      max: axes.map((axis) => Math.max(...column(axis))),
    });
    parts.push(data);
    length += data.length;
    return accessors.length - 1;
  };

  // Corners 0 to 2 go up the left edge, 3 to 5 up the right. The rows below name them in threes,
  // as four triangles without an index buffer.
  const corners = [-1, 1].flatMap((side) => [0, 2, 4].map((height) => [side, height] as const));
  const rows = [0, 3, 1, 1, 3, 4, 1, 4, 2, 2, 4, 5];
  const points = rows.map((row) => corners[row]!);
  const POSITION = add(
    'VEC3',
    3,
    points.flatMap(([x, y]) => [x, y, 0]),
  );
  const NORMAL = add(
    'VEC3',
    3,
    points.flatMap(() => [0, 0, 1]),
  );
  // Only the corners at height 4 follow the tip. Those at 2 stay with the foot, so the upper half
  // stretches when the tip moves.
  const JOINTS_0 = add(
    'VEC4',
    4,
    points.flatMap(([, y]) => [y > 2 ? 1 : 0, 0, 0, 0]),
    true,
  );
  const WEIGHTS_0 = add(
    'VEC4',
    4,
    points.flatMap(() => [1, 0, 0, 0]),
  );
  // Morph targets hold offsets, not positions: at full weight x goes from 1 to 2, which doubles
  // the width.
  const widen = add(
    'VEC3',
    3,
    points.flatMap(([x]) => [x, 0, 0]),
  );
  // A corner at height 4 rises by 2 to 6, while the foot stays at 0.
  const raise = add(
    'VEC3',
    3,
    points.flatMap(([, y]) => [0, y / 2, 0]),
  );
  // Matrices are stored by column, so entry 13 is the shift in y. The tip rests at height 2, and
  // its inverse takes that back. The copy leaves the identity as it is for the foot.
  const tipFromOrigin = identity.with(13, -2);
  const inverseBindMatrices = add('MAT4', 16, [...identity, ...tipFromOrigin]);
  const times = add('SCALAR', 1, [0, 1]);
  // From no turn to a quarter turn about z, within one second.
  const turn = add('VEC4', 4, [0, 0, 0, 1, 0, 0, Math.SQRT1_2, Math.SQRT1_2]);
  const lift = add('VEC3', 3, [0, 0, 0, 0, 3, 0]);

  const clip = (path: string, output: number) => ({
    name: 'Wiggle',
    samplers: [{ input: times, output }],
    channels: [{ sampler: 0, target: { node: 1, path } }],
  });
  // The base colour is black and the red is emitted, so it does not depend on the scene's lights.
  const json = {
    asset: { version: '2.0' },
    scenes: [{ nodes: [0, 1] }],
    nodes: [
      { name: 'Plate', mesh: 0, skin: 0 },
      { name: 'Ear.L', children: [2] },
      { name: 'EarTip.L', translation: [0, 2, 0] },
    ],
    skins: [{ joints: [1, 2], inverseBindMatrices }],
    meshes: [
      {
        extras: { targetNames: ['Jaw_Open', ''] },
        primitives: [
          {
            attributes: { POSITION, NORMAL, JOINTS_0, WEIGHTS_0 },
            targets: [{ POSITION: widen }, { POSITION: raise }],
            material: 0,
          },
        ],
      },
    ],
    materials: [
      {
        name: 'Red',
        doubleSided: true,
        pbrMetallicRoughness: { baseColorFactor: [0, 0, 0, 1], metallicFactor: 0 },
        emissiveFactor: [1, 0, 0],
      },
    ],
    animations: [clip('rotation', turn), clip('translation', lift)],
    accessors,
    bufferViews,
    buffers: [{ byteLength: length }],
  };
  return buildGlb(json, concatenate(parts));
}
