import { expect, test } from 'vitest';
import type { GltfDocument } from '../../gltf/glbJson';
import { buildGlb } from '../../gltf/testing/buildGlb';
import { samplePyramid } from '../../gltf/testing/samplePyramid';
import { useToastStore } from '../../ui/notices/toastStore';
import { openModel } from './openModel';

const { json } = samplePyramid();
const open = (changes: GltfDocument, binary?: string) =>
  openModel({
    fileName: 'hat.glb',
    data: buildGlb({ ...json, ...changes }, new TextEncoder().encode(binary)),
  });

test('a model that would not show on a phone is refused with the reason', async () => {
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
  const { report } = await open({
    textures: [{ source: 0 }, { source: 1 }],
    images: [{ uri: 'textures/felt.png' }, { name: 'band.tga', bufferView: 0 }],
  });
  report?.();
  expect(useToastStore.getState().items).toMatchObject([
    { title: 'hat.glb lacks textures', detail: expect.stringContaining('felt.png, band.tga.') },
  ]);
});
