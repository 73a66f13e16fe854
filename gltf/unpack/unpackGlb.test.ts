/*
 * Unpacks the same triangle from two packed files and expects equal results: no extensions listed,
 * float positions and texture coordinates, and three indices. The packings may differ in vertex
 * order and node scale, so corners are scaled, rounded and sorted before they are compared.
 */
import { readFileSync } from 'node:fs';
import { createDecoderModule } from 'draco3d';
import { MeshoptDecoder } from 'meshoptimizer/decoder';
import { expect, test } from 'vitest';
import { openGlb } from '../readGltf';
import { isPackedModel, unpackGlb } from './unpackGlb';

/** A textured triangle with legs of 0.1, packed by the FBX converter and by a glTF packer. */
test.each(['draco', 'meshopt'])('a model packed with %s becomes a plain one', async (packing) => {
  const packed = readFileSync(new URL(`../testing/packed/${packing}.glb`, import.meta.url));
  // The decoder works only once its WebAssembly has loaded.
  await MeshoptDecoder.ready;
  const decoders = { meshopt: MeshoptDecoder, draco: await createDecoderModule() };
  const { json, chunks } = openGlb(unpackGlb(packed, decoders))!;
  expect(isPackedModel(openGlb(packed)!.json)).toBe(true);
  expect([json.extensionsUsed, json.extensionsRequired]).toEqual([undefined, undefined]);

  const { attributes, indices } = json.meshes![0]!.primitives![0]!;
  const read = (accessor: number, width: number) => {
    const { bufferView, componentType, count } = json.accessors![accessor]!;
    expect(componentType).toBe(5126);
    // Without a stride the floats lie close together: 12 bytes per vertex for a width of 3, 8 for
    // a width of 2.
    const { byteOffset = 0, byteStride = 4 * width } = json.bufferViews![bufferView!]!;
    const { buffer, byteOffset: start } = chunks[1]!.data;
    const data = new DataView(buffer, start + byteOffset);
    return Array.from({ length: count! }, (_, vertex) =>
      Array.from({ length: width }, (_, i) => data.getFloat32(vertex * byteStride + 4 * i, true)),
    );
  };
  // The size may be split between positions and node: 0.1 with a scale of 1 and 0.05 with a scale
  // of 2 both give 100.
  const scale = json.nodes!.find(({ mesh }) => mesh === 0)!.scale?.[0] ?? 1;
  const corners = read(attributes!.POSITION!, 3).map((corner, vertex) => ({
    place: corner.map((value) => Math.round(value * scale * 1000)),
    texture: read(attributes!.TEXCOORD_0!, 2)[vertex]!.map((value) => Math.round(value * 100)),
  }));
  expect(json.accessors![indices!]!.count).toBe(3);
  expect(
    corners.toSorted((a, b) => a.place[0]! - b.place[0]! || a.place[1]! - b.place[1]!),
  ).toEqual([
    { place: [0, 0, 0], texture: [0, 100] },
    { place: [0, 100, 0], texture: [0, 0] },
    { place: [100, 0, 0], texture: [100, 100] },
  ]);
});
