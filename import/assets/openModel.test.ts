/*
 * Checks which models openModel refuses, and which it lets in with a notice. The models are made
 * from one small sample, with single parts of its JSON swapped.
 */
import { expect, test } from 'vitest';
import type { GltfDocument } from '../../gltf/glbJson';
import { buildGlb } from '../../gltf/testing/buildGlb';
import { samplePyramid } from '../../gltf/testing/samplePyramid';
import { sizedModel } from '../../gltf/testing/sizedModel';
import { useToastStore } from '../../ui/notices/toastStore';
import { openModel } from './openModel';

const { json } = samplePyramid();
/**
 * A change replaces a whole top-level member: new nodes drop all of the sample's nodes, yet its
 * meshes stay.
 */
const open = (changes: GltfDocument, binary?: string) =>
  openModel({
    fileName: 'hat.glb',
    data: buildGlb({ ...json, ...changes }, new TextEncoder().encode(binary)),
  });

test('a model that would not show on a phone is refused with the reason', async () => {
  // One case for each check: a buffer in another file, a mesh that no node shows, and a picture of
  // which 16 bytes are enough to tell its format.
  const cases: [changes: GltfDocument, binary: string, reason: string][] = [
    [{ buffers: [{ uri: 'hat.bin' }] }, '', 'needs the file "hat.bin"'],
    [{ nodes: [{ name: 'Bone' }] }, '', 'no visible shape'],
    [
      {
        textures: [{ extensions: { EXT_texture_webp: { source: 0 } } }],
        images: [{ name: 'felt', bufferView: 0 }],
      },
      'RIFF0000WEBPVP8 ',
      'WebP pictures, which the engine can’t read: felt.',
    ],
  ];
  for (const [changes, binary, reason] of cases) {
    await expect(open(changes, binary), reason).rejects.toThrow(reason);
  }
});

test('textures that did not come along are named', async () => {
  // One picture lies outside the file, and the view of the other holds none that can be
  // recognised. Neither stops the import.
  const { report } = await open({
    textures: [{ source: 0 }, { source: 1 }],
    images: [{ uri: 'textures/felt.png' }, { name: 'band.tga', bufferView: 0 }],
  });
  report?.();
  expect(useToastStore.getState().items).toMatchObject([
    { title: 'hat.glb lacks textures', detail: expect.stringContaining('felt.png, band.tga.') },
  ]);
});

test('a model whose points have no place is refused', async () => {
  // The accessors still declare points, so the model gets past the check for a mesh and fails only
  // once its extent is measured.
  const data = sizedModel(Number.NaN);
  await expect(openModel({ fileName: 'hat.glb', data })).rejects.toThrow(
    'none of its points has a place',
  );
});

test('a .gltf that holds all its parts is read like a .glb', async () => {
  const openText = (start: string) => {
    // btoa takes each character as one byte, so the length of the string is also the byteLength.
    const uri = `data:application/octet-stream;base64,${btoa(start)}`;
    // The new buffer and view go behind the sample's own. The view names buffer 1, so the sample
    // must have exactly one buffer.
    const parts = {
      buffers: [...json.buffers!, { uri, byteLength: start.length }],
      bufferViews: [...json.bufferViews!, { buffer: 1, byteLength: start.length }],
      textures: [{ source: 0 }],
      images: [{ name: 'felt', bufferView: json.bufferViews!.length }],
    };
    const data = new TextEncoder().encode(JSON.stringify({ ...json, ...parts }));
    return openModel({ fileName: 'hat.gltf', data });
  };
  expect((await openText('\x89PNG')).report).toBeUndefined();
  await expect(openText('RIFF0000WEBPVP8 ')).rejects.toThrow('can’t read: felt.');
});
