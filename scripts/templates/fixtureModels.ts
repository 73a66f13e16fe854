/*
 * Builds two small glTF models, a visor and an animated lock of hair, as the bytes of GLB files.
 * Each function computes its vertices, has `packed` lay the data into one buffer, and describes it
 * in JSON that glbOfLength pads to a fixed length. The JSON refers to everything by number: an
 * accessor names a buffer view by its place in the list given to `packed`. Reordering nodes,
 * accessors or pieces therefore means changing those numbers too.
 */
import { buildGlb, concatenate } from '../../gltf/testing/buildGlb';
import { pinPlacement } from '../../scene/geometry/pinPlacement';

/**
 * Codes that glTF shares with WebGL, for the type of a number and the use of a buffer view.
 */
const [unsignedByte, float] = [5121, 5126];
const [vertexData, indexData] = [34962, 34963];

const bytesOf = (...numbers: readonly number[]) =>
  new Uint8Array(Float32Array.from(numbers).buffer);

/**
 * Rounded to single precision like the stored points; a bound kept as a double could differ
 * slightly from the data it describes.
 */
const bounds = (points: readonly (readonly number[])[]) => ({
  min: [0, 1, 2].map((axis) => Math.fround(Math.min(...points.map((point) => point[axis]!)))),
  max: [0, 1, 2].map((axis) => Math.fround(Math.max(...points.map((point) => point[axis]!)))),
});

/** Modelled on the head, but the engine counts a model without an anchor from the nose tip. */
const fromPin = (point: readonly number[]) =>
  point.map((value, axis) => Number((value - pinPlacement(undefined).position[axis]!).toFixed(2)));

/** Spaces after the text fill its chunk up to the length that the fixture is known by. */
function glbOfLength(json: unknown, jsonLength: number, binary: Uint8Array): Uint8Array {
  // Padding can only lengthen, so JSON that has outgrown its length throws instead of changing the
  // file's size. The length counts characters, which equal bytes only while the text is ASCII.
  const text = JSON.stringify(json);
  if (text.length > jsonLength) throw new Error(`The JSON has ${text.length} characters.`);
  return buildGlb(text.padEnd(jsonLength), binary);
}

/** Lays pieces of data one behind the other, each in a buffer view of its own. */
function packed(pieces: readonly { data: Uint8Array; target?: number }[], byteLength: number) {
  // Offsets are plain sums without alignment. Float data that follows bytes therefore needs the
  // pieces before it to add up to a multiple of 4.
  let byteOffset = 0;
  const bufferViews = pieces.map(({ data, target }) => {
    const view = { buffer: 0, byteOffset, byteLength: data.length, ...(target && { target }) };
    byteOffset += data.length;
    return view;
  });
  // Bytes left over at the end stay zero; data longer than `byteLength` makes `set` throw.
  const binary = new Uint8Array(byteLength);
  binary.set(concatenate(pieces.map(({ data }) => data)));
  return { binary, bufferViews, buffers: [{ byteLength }] };
}

/** A visor in front of the eyes: a bevelled frame around a lens, five corners each. */
export function visorFile(): Uint8Array {
  // Goes once around the visor, with the notch over the nose at index 3. The index lists below
  // depend on this order.
  const outline = [
    [-7.6, 5.4, 6.6],
    [7.6, 5.4, 6.6],
    [6.6, 0.3, 7],
    [0, 1.2, 8.9],
    [-6.6, 0.3, 7],
  ] as const;
  const [centreX, centreY] = [0, 2.9];
  // Shrinks the outline towards the centre and moves it forward: the corner (7.6, 5.4) becomes
  // (6.536, 4.65).
  const inner = outline.map(([x, y, z]) => [
    centreX + (x - centreX) * 0.86,
    centreY + (y - centreY) * 0.7,
    z + 0.35,
  ]);
  // Points 0 to 4 are the outer ring and 5 to 9 the inner one, each five above its partner.
  const points = [...outline, ...inner].map(fromPin);
  // Estimated from the place in the outline, not from the triangles: they lean away from the
  // centre, more on the outer ring to suggest the bevel. glTF wants them at length 1.
  const normals = [...outline, ...inner].map(([x, y], i) => {
    const lean = i < outline.length ? 0.55 : 0.12;
    const normal = [x! * 0.13 * lean * 2, (y! - centreY) * 0.4 * lean, 1];
    const size = Math.hypot(...normal);
    return normal.map((value) => value / size);
  });
  // Two triangles for each side. The last side wraps around to the first corner: 4, 9, 0 and 0, 9,
  // 5.
  const frame = outline.flatMap((_, i) => {
    const next = (i + 1) % outline.length;
    return [i, i + 5, next, next, i + 5, next + 5];
  });
  // A fan from the notch above the nose, which sees all other corners.
  const lens = [8, 7, 6, 8, 6, 5, 8, 5, 9];
  // The pieces take 120, 120 and 39 bytes, which leaves one of the 280 as padding.
  const { binary, bufferViews, buffers } = packed(
    [
      { data: bytesOf(...points.flat()), target: vertexData },
      { data: bytesOf(...normals.flat()), target: vertexData },
      { data: Uint8Array.from([...frame, ...lens]), target: indexData },
    ],
    280,
  );
  // Frame and lens share these vertices. They differ in material and in their part of the index
  // view, where the lens begins after the frame's 30 bytes.
  const attributes = { POSITION: 0, NORMAL: 1 };
  const json = {
    asset: { version: '2.0', generator: 'Kelvra Studio' },
    scene: 0,
    scenes: [{ name: 'Scene', nodes: [0] }],
    nodes: [{ name: 'Visor', mesh: 0 }],
    meshes: [
      {
        name: 'Visor',
        primitives: [
          { attributes, indices: 2, material: 0 },
          { attributes, indices: 3, material: 1 },
        ],
      },
    ],
    materials: [
      {
        name: 'Frame',
        doubleSided: true,
        pbrMetallicRoughness: {
          baseColorFactor: [0.12, 0.16, 0.24, 1],
          metallicFactor: 0.8,
          roughnessFactor: 0.3,
        },
      },
      {
        name: 'Lens',
        doubleSided: true,
        alphaMode: 'BLEND',
        pbrMetallicRoughness: {
          baseColorFactor: [0.2, 0.85, 0.8, 0.5],
          metallicFactor: 0.1,
          roughnessFactor: 0.08,
        },
      },
    ],
    accessors: [
      {
        bufferView: 0,
        componentType: float,
        count: 10,
        type: 'VEC3',
        ...bounds(points as number[][]),
      },
      { bufferView: 1, componentType: float, count: 10, type: 'VEC3' },
      { bufferView: 2, componentType: unsignedByte, count: frame.length, type: 'SCALAR' },
      {
        bufferView: 2,
        byteOffset: frame.length,
        componentType: unsignedByte,
        count: lens.length,
        type: 'SCALAR',
      },
    ],
    bufferViews,
    buffers,
  };
  return glbOfLength(json, 1840, binary);
}

/**
 * Also the distance between the rings of vertices, so that each bone begins at a ring.
 */
const boneLength = 2.6;

/** A lock of hair beside the face: a three-sided strand over four bones, with a clip that sways it. */
export function hairLockFile(): Uint8Array {
  const rings = [0, 1, 2, 3, 4];
  const thickness = [0.55, 0.85, 0.8, 0.6, 0.35];
  const points = rings.flatMap((ring) =>
    [0, 1, 2].map((corner) => {
      // The corners stand at 0, 120 and 240 degrees, the first one facing +z.
      const angle = (corner / 3) * Math.PI * 2;
      const reach = thickness[ring]!;
      return [Math.sin(angle) * reach, -ring * boneLength, Math.cos(angle) * reach];
    }),
  );
  // Half a bone beyond the last ring, at y = -11.7. Being pushed last, it gets index 15, and its
  // joints and weights have to be appended last as well.
  points.push([0, -4.5 * boneLength, 0]);
  const tip = points.length - 1;
  // Where two bones meet, the skin follows both.
  const joints = [...rings.slice(0, 4), 3].flatMap((bone, ring) =>
    Array.from({ length: 3 }, () => [bone, ring > 0 && ring < 4 ? bone - 1 : 0, 0, 0]),
  );
  // Bytes that stand for fractions of 255, so each set must add up to 255. Ring 2 follows bones 2
  // and 1 almost equally; the first and last rings follow a single bone.
  const weights = rings.flatMap((ring) =>
    Array.from({ length: 3 }, () => (ring > 0 && ring < 4 ? [128, 127, 0, 0] : [255, 0, 0, 0])),
  );
  // The remainder leads the third corner back to the first: in ring 0 that side is 2, 5, 0 and 0,
  // 5, 3.
  const triangles = rings.slice(0, 4).flatMap((ring) =>
    [0, 1, 2].flatMap((corner) => {
      const [a, b] = [ring * 3 + corner, ring * 3 + ((corner + 1) % 3)];
      return [a, a + 3, b, b, a + 3, b + 3];
    }),
  );
  // Closes the strand: three triangles from the last ring, 12 to 14, to the tip, and one across
  // the top.
  triangles.push(12, tip, 13, 13, tip, 14, 14, tip, 12, 0, 1, 2);

  // A quaternion that turns about a mostly forward axis. Dividing by 360 gives half the angle in
  // radians; the axis is slightly longer than 1, so the result is normalised. No turn gives [0, 0,
  // 0, 1].
  const turn = (degrees: number) => {
    const half = (degrees * Math.PI) / 360;
    return [Math.sin(half) * 0.45, 0, Math.sin(half) * 0.9, Math.cos(half)].map(
      (value, _, all) => value / Math.hypot(...all),
    );
  };
  // Column by column, with the shift in the last four: bone 2 hangs 5.2 below the first, so its
  // matrix raises by 5.2. The armature's own translation is left out, and so it carries the
  // skinned lock to its place.
  const inverseBinds = [0, 1, 2, 3].flatMap((bone) => [
    ...[1, 0, 0, 0],
    ...[0, 1, 0, 0],
    ...[0, 0, 1, 0],
    ...[0, bone * boneLength, 0, 1],
  ]);
  // Seven pieces for accessors 0 to 6, 740 bytes in all, and zeros up to 752. The 84 index bytes
  // keep the floats after them aligned.
  const { binary, bufferViews, buffers } = packed(
    [
      { data: bytesOf(...points.flat()), target: vertexData },
      { data: Uint8Array.from([...joints, [3, 0, 0, 0]].flat()), target: vertexData },
      { data: Uint8Array.from([...weights, [255, 0, 0, 0]].flat()), target: vertexData },
      { data: Uint8Array.from(triangles), target: indexData },
      { data: bytesOf(...inverseBinds) },
      { data: bytesOf(0, 0.6, 1.8, 2.4) },
      { data: bytesOf(...[0, 9, -9, 0].flatMap(turn)) },
    ],
    752,
  );
  // Node numbers, as node 0 is the armature. The vertices' joints count within this list instead,
  // so joint 0 is node 1. All four play the same rotation, each on top of its parent's: 9 degrees
  // per bone add up to 36 at the last.
  const bones = [1, 2, 3, 4];
  const json = {
    asset: { version: '2.0', generator: 'Kelvra Studio' },
    scene: 0,
    scenes: [{ nodes: [0] }],
    nodes: [
      { name: 'Armature', translation: fromPin([8.2, 7.5, 1]), children: [1, 5] },
      ...bones.map((bone) => ({
        name: `Hair_0${bone}`,
        ...(bone > 1 && { translation: [0, -boneLength, 0] }),
        ...(bone < 4 && { children: [bone + 1] }),
      })),
      { name: 'Hair', mesh: 0, skin: 0 },
    ],
    meshes: [
      {
        primitives: [
          { attributes: { POSITION: 0, JOINTS_0: 1, WEIGHTS_0: 2 }, indices: 3, material: 0 },
        ],
      },
    ],
    materials: [
      {
        name: 'Hair',
        pbrMetallicRoughness: {
          baseColorFactor: [0.2, 0.07, 0.04, 1],
          metallicFactor: 0,
          roughnessFactor: 0.5,
        },
      },
    ],
    skins: [{ joints: bones, inverseBindMatrices: 4, skeleton: 0 }],
    animations: [
      {
        name: 'HairSway',
        samplers: [{ input: 5, output: 6 }],
        channels: bones.map((node) => ({ sampler: 0, target: { node, path: 'rotation' } })),
      },
    ],
    accessors: [
      { bufferView: 0, componentType: float, count: 16, type: 'VEC3', ...bounds(points) },
      { bufferView: 1, componentType: unsignedByte, count: 16, type: 'VEC4' },
      { bufferView: 2, componentType: unsignedByte, normalized: true, count: 16, type: 'VEC4' },
      { bufferView: 3, componentType: unsignedByte, count: triangles.length, type: 'SCALAR' },
      { bufferView: 4, componentType: float, count: 4, type: 'MAT4' },
      {
        bufferView: 5,
        componentType: float,
        count: 4,
        type: 'SCALAR',
        min: [0],
        max: [Math.fround(2.4)],
      },
      { bufferView: 6, componentType: float, count: 4, type: 'VEC4' },
    ],
    bufferViews,
    buffers,
  };
  return glbOfLength(json, 2268, binary);
}
