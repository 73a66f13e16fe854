/*
 * Checks what the readers make of GLB and text input: names, clip lengths, chunks and the messages
 * for input that can't be read. The inputs are built in memory, and a string given to `buildGlb`
 * stands in for JSON that doesn't parse. The list functions report failure in their result,
 * whereas `parseGlbChunks` throws on broken JSON.
 */
import { describe, expect, it, vi } from 'vitest';
import {
  listAnimationNames,
  listClipLengths,
  listMaterialNames,
  listMorphTargetNames,
  parseGlbChunks,
  readGlbJson,
} from './readGltf';
import { buildGlb } from './testing/buildGlb';

const encode = (text: string) => new TextEncoder().encode(text);

describe('the lists of names', () => {
  const targets = [{}, {}];
  const document = {
    meshes: [
      { primitives: [{}, { targets }] },
      { primitives: [{ targets }], extras: { targetNames: ['', 'Smile', 'Beyond'] } },
    ],
    animations: [{ name: 'Walk' }, {}, { name: 'Walk' }],
    materials: [{ name: 'Skin' }, { name: 'Skin' }, {}],
  };

  // The text starts with a byte order mark, which must not keep it from being parsed.
  it.each([
    ['a GLB', buildGlb(document)],
    ['text', encode(`\uFEFF${JSON.stringify(document)}`)],
  ])('read %s', (_, bytes) => {
    // Both meshes have two slots. The empty name falls back to `morph_0`, which the set already
    // holds, and "Beyond" has no slot, so it is left out.
    expect(listMorphTargetNames(bytes).value).toEqual(['morph_0', 'morph_1', 'Smile']);
    // Clips keep their duplicates, so that a name's position remains the clip's index; materials
    // are listed once each, yet `material_2` still counts by place in the file.
    expect(listAnimationNames(bytes).value).toEqual(['Walk', '1', 'Walk']);
    expect(listMaterialNames(bytes).value).toEqual(['Skin', 'material_2']);
  });

  // In order: below the 12 bytes of a header; 13 bytes, which end before the JSON data could start
  // at 20; one padding byte short; and two kinds of text that don't parse.
  it.each([
    [encode('glTF'), /^File is 4 bytes — too short to be a glTF or GLB\.$/],
    [encode('glTF\x02\0\0\0\0\0\0\0\0'), /truncated\.$/],
    [
      buildGlb({ a: 1 }).subarray(0, -1),
      /^GLB JSON chunk claims 8 bytes but only 7 follow the header — the file is truncated\.$/,
    ],
    [buildGlb('{"a'), /^GLB JSON chunk is not valid JSON: ./],
    [encode('No model at all'), /^Not a GLB \(no "glTF" magic\) and not valid glTF JSON: ./],
  ])('say why there is none (%#)', (bytes, error) => {
    expect(listMaterialNames(bytes)).toEqual({ value: [], error: expect.stringMatching(error) });
  });
});

it('tells how long each clip plays', () => {
  const document = {
    accessors: [{ max: [1.5] }, { max: [2] }, { max: 'long' }],
    animations: [
      { name: 'Walk', samplers: [{ input: 0 }, { input: 1 }] },
      { samplers: [{ input: 2 }] },
    ],
  };
  // The longest sampler decides: 1.5 and 2 give 2. A `max` that is no list counts as 0.
  expect(listClipLengths(buildGlb(document))).toEqual([
    { name: 'Walk', duration: 2 },
    { name: '1', duration: 0 },
  ]);
  expect(listClipLengths(encode('No model at all'))).toEqual([]);
});

it('trusts a .gltf extension over the first bytes', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
  const glb = buildGlb({ a: 1 });
  expect(readGlbJson(glb, 'glb').json).toEqual({ a: 1 });
  // The extension is compared without regard to case, and "gltf" sends even real GLB bytes to the
  // text parser.
  expect(readGlbJson(glb, 'GLTF').error).toMatch(/^Not valid glTF JSON: ./);
  warn.mockRestore();
});

it('shows the chunks of a GLB without copying them', () => {
  const glb = buildGlb({ a: 1 }, Uint8Array.of(1, 2, 3, 4, 5));
  const { json, chunks, version } = parseGlbChunks(glb)!;
  expect({ json, version }).toEqual({ json: { a: 1 }, version: 2 });
  // Five bytes come back as eight, since the chunk is padded to a multiple of four.
  expect([...chunks[1]!.data]).toEqual([1, 2, 3, 4, 5, 0, 0, 0]);
  // Sharing the buffer means that writing into a chunk would change the file's bytes.
  expect(chunks[1]!.data.buffer).toBe(glb.buffer);
  expect(parseGlbChunks(encode('{"asset":{}}'))).toBeUndefined();
  expect(() => parseGlbChunks(buildGlb('{"a'))).toThrow(SyntaxError);
});
