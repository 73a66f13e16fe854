/*
 * Checks how a grade pass changes when its colour table or its options do. The fixtures are one
 * pass with a video input and a table input, and three table files: a text one, an image one and
 * an empty one. A generated shader must take on the new table's layout and keep the other choices,
 * while a handwritten shader must keep its text.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../../document/filterManifest';
import type { ProjectAsset } from '../../document/projectRecord';
import { buildLutPassShader, parseLutPassOptions } from '../../shader/colour/lutPassShader';
import { changeGrade, setGradeTable } from './gradePass';

const pngHeader = new Uint8Array(24);
pngHeader.set([137, 80, 78, 71, 13, 10, 26, 10]);
// A PNG holds its width at byte 16 and its height at byte 20, both big-endian, which is what
// setUint32 writes by default. The image therefore claims to be 256 by 256.
new DataView(pngHeader.buffer).setUint32(16, 256);
new DataView(pngHeader.buffer).setUint32(20, 256);

const table = (name: string, data: Uint8Array): ProjectAsset => ({
  id: name,
  type: 'lut',
  name,
  originalPath: `assets/${name}`,
  data,
  metadata: {},
});
const assets = [
  table('warm.cube', new TextEncoder().encode('LUT_3D_SIZE 17\n')),
  table('film.png', pngHeader),
  table('broken.cube', new Uint8Array()),
];

/**
 * The table is the second input, so the tests also show that the right index is repointed and not
 * simply the first.
 */
const gradeWith = (shader: string) =>
  ({
    assets: Object.fromEntries(
      assets.map(({ name }) => [name, { type: 'lut', file: `assets/${name}` }]),
    ),
    chain: {
      passes: [
        {
          id: 'grade',
          shader,
          inputs: [
            { type: 'video', uniformName: 'inputImageTexture' },
            { type: 'asset', uniformName: 'look', source: 'warm.cube' },
          ],
        },
      ],
    },
  }) as unknown as FilterManifest;
const pointer = '/chain/passes/0';

test('another table brings its layout into a generated grade and keeps the choices', () => {
  const { shader } = buildLutPassShader({
    samplerName: 'look',
    intensity: 0.4,
    maskTarget: 'background',
    lutSize: 17,
  });
  const optionsAfter = (key: string) => {
    const pass = setGradeTable(gradeWith(shader), pointer, key, assets).chain!.passes![0]!;
    expect(pass.inputs?.[1]?.source).toBe(key);
    return parseLutPassOptions(pass, 'look');
  };
  const kept = { samplerName: 'look', intensity: 0.4, maskTarget: 'background' };
  expect(optionsAfter('film.png')).toEqual({ ...kept, lutSize: 32, atlasSize: 256 });
  // The empty file yields no layout, so the size of 17 from the old shader stays.
  expect(optionsAfter('broken.cube')).toEqual({ ...kept, lutSize: 17, atlasSize: 512 });
});

test('a shader written by hand stays as it is', () => {
  const manifest = gradeWith('void main() { /* mine */ }');
  // toBe compares identity: a refused change must return the very same manifest, not an equal
  // copy.
  expect(changeGrade(manifest, pointer, { intensity: 0.1 })).toBe(manifest);
  const pass = setGradeTable(manifest, pointer, 'film.png', assets).chain!.passes![0]!;
  expect(pass.shader).toBe(manifest.chain!.passes![0]!.shader);
  expect(pass.inputs?.[1]?.source).toBe('film.png');
});
