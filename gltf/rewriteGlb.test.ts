/*
 * Runs the functions that rewrite a GLB, then parses their output again to see what changed and
 * what stayed. Most cases start from the sample pyramid, with members swapped out where a test
 * needs a still, extended or broken model. A rule runs through them: where nothing needs changing,
 * the rewriters hand back the same array, which `toBe` checks by identity. The last tests cover
 * odd accessors, malformed members and files that can't be changed.
 */
import { describe, expect, it } from 'vitest';
import { inspectGlbModel } from './inspectGlbModel';
import { parseGlbChunks } from './readGltf';
import { readVec3Positions, recentreGlb } from './recentreGlb';
import { stripGlbAnimations, stripGlbMorphTargets } from './stripGlb';
import { buildGlb } from './testing/buildGlb';
import { samplePyramid } from './testing/samplePyramid';
import { bakeVrmExpressionNames, vrmExpressionToArkit } from './vrmExpressions';

/**
 * 33 is no multiple of four, so data around the picture can't stay aligned by luck, and as the
 * values all differ, a shift by a single byte would show.
 */
const texture = Uint8Array.from({ length: 33 }, (_, i) => i);

/** The pyramid's points and picture as a reader of the file finds them. */
function contents(glb: Uint8Array) {
  // Follows the indexes and offsets in the JSON instead of fixed positions, so two files compare
  // equal even if stripping has moved their data.
  const { json, chunks } = parseGlbChunks(glb)!;
  const binary = chunks[1]!.data;
  const positions = json.meshes![0]!.primitives![0]!.attributes!.POSITION!;
  const picture = json.bufferViews![json.images![0]!.bufferView!]!;
  const { byteOffset = 0, byteLength = 0 } = picture;
  return {
    points: readVec3Positions(json, binary, positions),
    picture: [...binary.subarray(byteOffset, byteOffset + byteLength)],
  };
}

describe('stripping', () => {
  const { glb } = samplePyramid({ texture });

  // The last column is the number of bytes by which the binary chunk has to shrink.
  it.each([
    ['animations', stripGlbAnimations, 8 + 16 + 32],
    ['morph targets', stripGlbMorphTargets, 288 + 16],
  ])('takes the data of the %s out of the file', (_, strip, freed) => {
    const stripped = strip(glb);
    expect(contents(stripped)).toEqual(contents(glb));
    const binaryLength = (file: Uint8Array) => parseGlbChunks(file)!.chunks[1]!.data.length;
    expect(binaryLength(glb) - binaryLength(stripped)).toBe(freed);
    // A second run finds nothing left to take out and must return its very input.
    expect(strip(stripped)).toBe(stripped);
  });

  it('takes weights with the morph targets, and leaves other movements', () => {
    const { json } = parseGlbChunks(stripGlbMorphTargets(glb))!;
    expect(json.nodes![0]).not.toHaveProperty('weights');
    expect(json.meshes![0]).not.toHaveProperty('weights');
    expect(json.animations).toHaveLength(1);
    // The clip survives because a channel other than weights is left, and that channel must still
    // name a valid sampler.
    expect(json.animations![0]!.channels).toEqual([
      { sampler: 0, target: { node: 0, path: 'rotation' } },
    ]);
  });

  // An unknown extension may hold indexes that can't be renumbered. The animations leave the JSON,
  // but accessors and binary data stay exactly as they were, so such indexes still hit their
  // targets.
  it('keeps all data when an extension may refer to them', () => {
    const { json, chunks } = parseGlbChunks(glb)!;
    const extended = buildGlb(
      { ...json, extensions: { ACME_sound: { bufferView: 0 } } },
      chunks[1]!.data,
    );
    const stripped = parseGlbChunks(stripGlbAnimations(extended))!;
    expect(stripped.json.animations).toBeUndefined();
    expect(stripped.json.accessors).toEqual(json.accessors);
    expect(stripped.chunks[1]!.data).toEqual(chunks[1]!.data);
  });
});

describe('naming shapes after VRM expressions', () => {
  it('names what has no name yet, first come, first served', () => {
    const { glb } = samplePyramid();
    const { data, ...result } = bakeVrmExpressionNames(glb);
    expect(result).toEqual({ isVrm: true, bakedCount: 1, names: ['eyeBlinkLeft'] });
    const { json } = parseGlbChunks(data)!;
    // Names go by slot, so the first target, which no expression names, gets the placeholder
    // `morph_0`; the next check shows that placeholders don't count as named.
    expect(json.meshes![0]!.extras).toEqual({ targetNames: ['morph_0', 'eyeBlinkLeft'] });
    expect(inspectGlbModel(data).namedMorphCount).toBe(1);
    // Names that are already there are kept, so baking again adds none.
    expect(bakeVrmExpressionNames(data)).toMatchObject({ data, isVrm: true, bakedCount: 0 });
  });

  it('knows the usual names', () => {
    // Covers trimming, known names, an unknown name kept as it is, and a space turned into an
    // underscore.
    const names = [' Blink_L ', 'A', 'Joy', 'My Smile'].map(vrmExpressionToArkit);
    expect(names).toEqual(['eyeBlinkLeft', 'jawOpen', 'Joy', 'My_Smile']);
  });
});

describe('recentring', () => {
  const { json: animated, glb } = samplePyramid();
  // With no clips, `recentreGlb` changes the root itself; the same binary keeps the mean the same
  // as in the animated model.
  const still = buildGlb({ ...animated, animations: [] }, parseGlbChunks(glb)!.chunks[1]!.data);

  it('moves a still root itself', () => {
    const recentred = recentreGlb(still);
    const [root] = parseGlbChunks(recentred)!.json.nodes!;
    // The matrix replaces translation, rotation and scale, while the root's other members are
    // carried over.
    expect(Object.keys(root!).sort()).toEqual(['matrix', 'mesh', 'name', 'weights']);
    // The shift is added to the root's own place: (3, 1, 0) + (-3, -5/3, 0) = (0, -2/3, 0).
    root!.matrix!.slice(12, 15).forEach((value, axis) => {
      expect(value).toBeCloseTo([0, -2 / 3, 0][axis]!, 5);
    });
    // The mean now lies within 1e-5 of the origin on each axis, which counts as centred.
    expect(recentreGlb(recentred)).toBe(recentred);
  });

  it('moves an animated root from above, since its clips would undo the move', () => {
    const { json } = parseGlbChunks(recentreGlb(glb))!;
    // The wrapper is appended as node 1, so the root keeps index 0 and the clips' channels still
    // find it.
    expect(json.nodes![0]).toEqual(animated.nodes![0]);
    expect(json.scenes).toEqual([{ nodes: [1] }]);
    expect(json.nodes![1]).toMatchObject({
      children: [0],
      translation: [-3, expect.closeTo(-5 / 3), 0],
    });
  });
});

// A stride of 0 is read as 12 packed bytes, just the length of the data. Buffer 1 is absent
// because only the GLB's own chunk is passed in. The count of 1e12 must be refused before an array
// of that size is asked for.
it.each([
  ['a stride of nothing as none', { buffer: 0, byteStride: 0 }, 1, [1, 2, 3]],
  ['no points of another buffer', { buffer: 1 }, 1, undefined],
  ['no points beyond the data', { buffer: 0, byteStride: 0 }, 1e12, undefined],
])('reads %s', (_, view, count, points) => {
  const accessors = [{ bufferView: 0, componentType: 5126, type: 'VEC3', count }];
  const data = new Uint8Array(Float32Array.of(1, 2, 3).buffer);
  const read = readVec3Positions({ accessors, bufferViews: [view] }, data, 0);
  expect(read && [...read]).toEqual(points);
});

it('takes documents with members of the wrong kind', () => {
  const { json, glb } = samplePyramid();
  const [clip] = json.animations!;
  // 'length' is a nasty index: on an array it yields a number where other wrong keys yield
  // undefined.
  const binds = [{ mesh: 'length', index: 0 }, { mesh: 0, index: 'length' }, null];
  const broken = [
    { animations: [{ ...clip, channels: [null, ...clip!.channels!] }] },
    { accessors: json.accessors!.map((accessor) => ({ ...accessor, bufferView: 'length' })) },
    { accessors: json.accessors!.map((accessor) => ({ ...accessor, count: -1 })) },
    { extensions: { VRM: { blendShapeMaster: { blendShapeGroups: [{ name: 'Joy', binds }] } } } },
  ];
  // Each entry spoils one member of an otherwise intact pyramid. Only the absence of an exception
  // is checked, not what comes out.
  for (const members of broken) {
    const file = buildGlb({ ...json, ...members }, parseGlbChunks(glb)!.chunks[1]!.data);
    for (const rewrite of [stripGlbAnimations, stripGlbMorphTargets, recentreGlb]) {
      expect(() => rewrite(file)).not.toThrow();
    }
    expect(() => bakeVrmExpressionNames(file)).not.toThrow();
  }
});

it('hands back the very bytes that hold nothing to change', () => {
  // In order: text instead of a GLB, JSON that doesn't parse, JSON that is no object, and a GLB
  // whose weights have no morph targets and whose scene names a node that isn't there.
  const files = [
    new TextEncoder().encode('{"animations":[{}]}'),
    buildGlb('{"broken'),
    buildGlb('null'),
    buildGlb({
      meshes: [{ weights: [1], extras: { targetNames: ['a'] } }],
      scenes: [{ nodes: [4] }],
    }),
  ];
  for (const file of files) {
    for (const rewrite of [stripGlbAnimations, stripGlbMorphTargets, recentreGlb]) {
      expect(rewrite(file)).toBe(file);
    }
    expect(bakeVrmExpressionNames(file).data).toBe(file);
  }
});
