/*
 * Tests the counts that `inspectGlbModel` reports, on small GLBs built from JSON literals, and its
 * answers to text, broken JSON and null entries.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { inspectGlbModel } from './inspectGlbModel';
import { buildGlb } from './testing/buildGlb';

// Readers report broken JSON to the console, too.
beforeEach(() => void vi.spyOn(console, 'warn').mockImplementation(() => {}));
afterEach(() => vi.restoreAllMocks());

const counts = (json: unknown) => inspectGlbModel(buildGlb(json));

it('counts triangles by primitive mode', () => {
  const accessors = [{ count: 9 }, { count: 5 }];
  const triangles = (primitive: object) =>
    counts({ accessors, meshes: [{ primitives: [{ attributes: { POSITION: 0 }, ...primitive }] }] })
      .triangleCount;
  // No indices and no mode: 9 positions make 3 separate triangles.
  expect(triangles({})).toBe(3);
  // The 5 indices win over the 9 positions, and the incomplete triangle is dropped.
  expect(triangles({ indices: 1 })).toBe(1);
  // As a strip, 5 indices give 5 - 2 triangles.
  expect(triangles({ indices: 1, mode: 5 })).toBe(3);
  // Accessor 7 doesn't exist and counts as 0, which must not turn into -2.
  expect(triangles({ indices: 7, mode: 6 })).toBe(0);
  expect(triangles({ mode: 1 })).toBe(0);
});

it('counts shapes, expressions and chains', () => {
  const three = [{}, {}, {}];
  const inspection = counts({
    meshes: [
      { primitives: [{ targets: three }, { targets: [{}] }] },
      {
        primitives: [{ targets: three }],
        extras: { targetNames: ['Smile', 'morph_smile', '', 'Beyond'] },
      },
    ],
    extensions: { VRM: { blendShapeMaster: { blendShapeGroups: [{}, {}] } } },
    nodes: [{ name: 'Hair_01', children: [1] }, { name: 'Hair_02' }],
    skins: [{ joints: [0, 1] }],
  });
  // Six shapes are three for each mesh: the first mesh's primitives, with 3 and 1, don't add up.
  // Of the second mesh's names only "Smile" counts, as one is generated, one empty and "Beyond" is
  // past the third slot.
  expect(inspection).toMatchObject({
    isGlb: true,
    isVrm: true,
    vrmExpressionCount: 2,
    meshCount: 2,
    primitiveCount: 3,
    morphCount: 6,
    namedMorphCount: 1,
    hasSpringBones: true,
    springChainNames: ['Hair'],
    springChainError: null,
  });
});

it('is empty for text and for broken files, which keep their complaint', () => {
  const text = inspectGlbModel(new TextEncoder().encode('{"meshes":[{},{}]}'));
  expect(text).toMatchObject({ isGlb: false, meshCount: 0, springChainError: null });
  // The string goes into the chunk as it stands, so the JSON breaks off inside a name.
  expect(counts('{"a')).toEqual({
    ...text,
    springChainError: expect.stringMatching(/^GLB JSON chunk is not valid JSON: ./),
  });
  expect(counts('null').isGlb).toBe(true);
  // A null mesh still takes its place in the count.
  expect(counts({ meshes: [null, { primitives: [null] }], skins: [null] }).meshCount).toBe(2);
});
