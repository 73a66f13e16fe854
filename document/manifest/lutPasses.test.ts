/*
 * Checks that rewriting a colour table also updates the generated shaders that have its size
 * written into them. A small table of two entries goes through the whole project pass, and the
 * expected size afterwards is 64. Grades of their own, the grade folded into the backdrop and
 * projects with nothing to rewrite are covered.
 */
import { expect, test } from 'vitest';
import { buildLutPassShader, parseLutPassOptions } from '../../shader/colour/lutPassShader';
import type { FilterManifest } from '../filterManifest';
import type { ProjectRecord } from '../projectRecord';
import { gradedShader, setBackdrop } from './backdrop';
import { normaliseProjectLuts } from './lutPasses';

/**
 * The smallest useful table: two entries that map 0 to 0 and 1 to 1.
 */
const curve = 'LUT_1D_SIZE 2\n0 0 0\n1 1 1\n';
const shader = buildLutPassShader({ intensity: 0.8, maskTarget: 'person', lutSize: 2 }).shader;

/**
 * The pass "grade" samples the table, while "other" names a source that has no asset and so must
 * be left alone. setBackdrop puts its own pass in front of both.
 */
function projectWith(name: string, table: string): ProjectRecord {
  const manifest: FilterManifest = {
    assets: { warm: { type: 'lut', file: 'assets/warm.cube' } },
    chain: {
      passes: [
        { id: 'grade', shader, inputs: [{ type: 'asset', uniformName: 'lut', source: 'warm' }] },
        { id: 'other', shader, inputs: [{ type: 'asset', uniformName: 'lut', source: 'cold' }] },
      ],
    },
  };
  return {
    version: '1.0',
    id: 'p',
    name: 'p',
    created: 0,
    modified: 0,
    manifest: setBackdrop(manifest, {
      mode: 'custom',
      customShader: 's',
      lutCombine: true,
      lutAsset: 'assets/warm.cube',
      lutOptions: { lutSize: 2 },
      presetOptions: {},
    }),
    assets: [{ id: 'a', type: 'lut', name, data: new TextEncoder().encode(table), metadata: {} }],
  };
}

test('every grade follows its table to the new size', () => {
  const project = projectWith('warm.cube', curve);
  const { assets, manifest } = normaliseProjectLuts(project);
  // The recorded file size has to follow the rewritten bytes.
  expect(assets[0]?.data?.byteLength).toBe(assets[0]?.metadata.fileSize);
  const [backdrop, grade, other] = manifest.chain!.passes!;
  // The size changes from 2 to 64, but the intensity and mask that were built into the old shader
  // survive.
  expect(parseLutPassOptions(grade!, 'lut')).toEqual({
    samplerName: 'lut',
    intensity: 0.8,
    maskTarget: 'person',
    lutSize: 64,
    atlasSize: 512,
  });
  // Compared by identity: a pass that doesn't sample the table isn't even copied.
  expect(other).toBe(project.manifest.chain?.passes?.[2]);
  expect(backdrop?.shader).toContain('Only 64 slices are populated');
  expect(manifest.metadata?.backgroundSegmentation?.lutOptions).toEqual({ lutSize: 64 });
});

test('the text of a grade behind the person follows, too', () => {
  const project = projectWith('warm.cube', curve);
  const grade = { lutAsset: 'assets/warm.cube', lutOptions: { lutSize: 2 }, presetOptions: {} };
  // One text is a plain grade and the other a grade made from the backdrop's settings; each is
  // recognised in its own way.
  const texts = [shader, gradedShader(grade)!];
  for (const customShader of texts) {
    const config = { ...grade, mode: 'custom', lutCombine: true, customShader } as const;
    const manifest = setBackdrop(project.manifest, config);
    const { metadata } = normaliseProjectLuts({ ...project, manifest }).manifest;
    expect(metadata?.backgroundSegmentation?.customShader).toContain('Only 64 slices');
  }
});

// The first name isn't a ".cube" file, so its contents don't count; the second has the right name
// but no table in it.
test.each([
  ['warm.png', curve],
  ['warm.cube', 'no table at all'],
])('a project whose %s holds nothing to rewrite stays the same record', (name, table) => {
  const project = projectWith(name, table);
  expect(normaliseProjectLuts(project)).toBe(project);
});
