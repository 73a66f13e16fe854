/*
 * Builds a small textured, animated and morphing model in memory, both as a glTF document and as a
 * GLB. Numbers are appended to one list while an accessor is recorded for each run of them, and
 * the document then refers to those accessors by index. The order of these calls therefore fixes
 * the layout of the data. An optional texture follows the floats in a buffer view of its own.
 */
import type { GltfDocument } from '../glbJson';
import { buildGlb, concatenate } from './buildGlb';

/**
 * Four side triangles without a base, twelve points and no indices. The tip must come last in each
 * triangle, since the morph targets find it by position.
 */
const pyramid = [
  ...[-1, 0, 1, 1, 0, 1, 0, 2, 0],
  ...[1, 0, 1, 1, 0, -1, 0, 2, 0],
  ...[1, 0, -1, -1, 0, -1, 0, 2, 0],
  ...[-1, 0, -1, -1, 0, 1, 0, 2, 0],
];

/** Every third point, the tip, moved by the given offset. */
const movedTip = (offset: readonly number[]) =>
  pyramid.map((_, i) => (Math.floor(i / 3) % 3 === 2 ? offset[i % 3]! : 0));

/**
 * A pyramid off the origin, with two nameless morph targets that node weights and a clip move, a clip
 * that turns the root, a coloured texture, and VRM expressions. Its floats share one buffer view.
 */
export function samplePyramid({ texture }: { texture?: Uint8Array } = {}): {
  json: GltfDocument;
  glb: Uint8Array<ArrayBuffer>;
} {
  const floats: number[] = [];
  const accessors: { [member: string]: unknown }[] = [];
  // Appends the values and returns the index of their accessor. The offset has to be taken before
  // the values are pushed.
  const add = (type: string, size: number, values: readonly number[]) => {
    // glTF demands bounds for positions; for other types this is false, which adds no members when
    // spread.
    const bounds = type === 'VEC3' && {
      min: [0, 1, 2].map((axis) => Math.min(...values.filter((_, i) => i % 3 === axis))),
      max: [0, 1, 2].map((axis) => Math.max(...values.filter((_, i) => i % 3 === axis))),
    };
    const byteOffset = floats.length * 4;
    const count = values.length / size;
    accessors.push({ bufferView: 0, byteOffset, componentType: 5126, count, type, ...bounds });
    floats.push(...values);
    return accessors.length - 1;
  };
  // The morph data stand first, so that what stays has to move up.
  const targets = [
    { POSITION: add('VEC3', 3, movedTip([0, 2, 0])) },
    { POSITION: add('VEC3', 3, movedTip([1, 0, 0])) },
  ];
  const times = add('SCALAR', 1, [0, 1]);
  // Two weights for each of the two times: both targets go from 0 to 1 together.
  const weights = add('SCALAR', 1, [0, 0, 1, 1]);
  // Stands after 72 morph floats, 2 times and 4 weights, so at byte 78 × 4 = 312.
  const POSITION = add('VEC3', 3, pyramid);
  // Two quaternions, from no turn to a half turn about the y axis.
  const turns = add('VEC4', 4, [0, 0, 0, 1, 0, 1, 0, 0]);
  const data = new Uint8Array(Float32Array.from(floats).buffer);
  const image = texture ?? new Uint8Array();

  // The material gives off its own light, so the model shows in a scene without lamps. Both
  // expressions bind morph target 1, which moves the tip sideways; the second also names mesh 9,
  // which does not exist.
  const json = {
    asset: { version: '2.0' },
    scene: 0,
    scenes: [{ nodes: [0] }],
    nodes: [{ name: 'Root', mesh: 0, translation: [3, 1, 0], weights: [0, 0] }],
    meshes: [{ weights: [0, 0], primitives: [{ attributes: { POSITION }, targets, material: 0 }] }],
    materials: [
      {
        doubleSided: true,
        emissiveFactor: [1, 1, 1],
        ...(texture && { emissiveTexture: { index: 0 } }),
      },
    ],
    ...(texture && {
      textures: [{ source: 0 }],
      images: [{ bufferView: 1, mimeType: 'image/png' }],
    }),
    animations: [
      {
        name: 'Turn and stretch',
        samplers: [
          { input: times, output: weights },
          { input: times, output: turns },
        ],
        channels: [
          { sampler: 0, target: { node: 0, path: 'weights' } },
          { sampler: 1, target: { node: 0, path: 'rotation' } },
        ],
      },
    ],
    accessors,
    bufferViews: [
      { buffer: 0, byteOffset: 0, byteLength: data.length },
      ...(texture ? [{ buffer: 0, byteOffset: data.length, byteLength: image.length }] : []),
    ],
    buffers: [{ byteLength: data.length + image.length }],
    extensionsUsed: ['VRM'],
    extensions: {
      VRM: {
        blendShapeMaster: {
          blendShapeGroups: [
            { name: 'Blink_L', binds: [{ mesh: 0, index: 1, weight: 100 }] },
            {
              name: '',
              presetName: 'a',
              binds: [
                { mesh: 0, index: 1 },
                { mesh: 9, index: 0 },
              ],
            },
          ],
        },
      },
    },
  } satisfies GltfDocument;
  // The image starts where the floats end, at byte 488, as its buffer view says.
  return { json, glb: buildGlb(json, concatenate([data, image])) };
}
