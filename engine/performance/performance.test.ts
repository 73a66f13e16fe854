/*
 * Checks the path from project data to score and verdict, along with the image size reader that
 * the texture facts rely on. The first table feeds hand-built file headers to the reader. The
 * middle test runs a small project through fact collection and row building. The last table skips
 * collection, setting single facts or statistics to see how score, overall level and warnings
 * respond.
 */
import { expect, test } from 'vitest';
import { sniffImageSize } from '../../base/imageSize';
import type { EngineLoopStats, NativeSplit } from '../../bridge/engine/kelvraNative';
import type { FilterManifest } from '../../document/filterManifest';
import type { ProjectAsset } from '../../document/projectRecord';
import { layerCostRows } from './layerCostRows';
import { collectPerformanceFacts, type PerformanceFacts } from './performanceFacts';
import { performanceScore } from './performanceScore';
import { performanceVerdict } from './performanceVerdict';

/**
 * Writes hex digit pairs into a buffer of the given length and leaves the remainder zero. Text
 * with more pairs than the length makes set throw, so the length must cover the whole header.
 */
const bytesOf = (text: string, length: number) => {
  const bytes = new Uint8Array(length);
  bytes.set(text.match(/../g)!.map((pair) => Number.parseInt(pair, 16)));
  return bytes;
};
/**
 * Latin-1 gives one byte per character, so a four-letter chunk name takes exactly four bytes.
 */
const ascii = (text: string) => Buffer.from(text, 'latin1').toString('hex');
const webp = (chunk: string, rest: string) =>
  bytesOf(`${ascii('RIFF')}00000000${ascii(`WEBP${chunk}`)}${rest}`, 32);

test.each([
  ['PNG', bytesOf(`89504e470d0a1a0a0000000d${ascii('IHDR')}0000028000000168`, 24), 640, 360],
  // An APP0 segment and a Huffman table (C4) come before the frame.
  ['JPEG', bytesOf('ffd8ffe000040000ffc400040000ffc2001108016802800000', 32), 640, 360],
  ['lossy WebP', webp('VP8 ', '000000000000009d012a804268c1'), 640, 360],
  ['lossless WebP', webp('VP8L', '000000002f7fc25900'), 640, 360],
  ['extended WebP', webp('VP8X', '0a000000100000007f0200670100'), 640, 360],
  ['a JPEG that ends early', bytesOf('ffd8ffe0ffff', 20), undefined, undefined],
  ['text', bytesOf(ascii('TITLE "warm look"'), 20), undefined, undefined],
])('%s', (_, bytes, width, height) => {
  // An undefined width in the table means that the reader should return nothing at all, not an
  // object with empty fields.
  expect(sniffImageSize(bytes)).toEqual(width === undefined ? undefined : { width, height });
});

/**
 * By default a texture with ten zero bytes and no noted size, which is how the asset named unknown
 * ends up without dimensions.
 */
const asset = (change: Partial<ProjectAsset>): ProjectAsset => ({
  id: 'a',
  type: 'texture',
  name: 'sky.png',
  originalPath: 'assets/sky.png',
  data: new Uint8Array(10),
  metadata: {},
  ...change,
});

test('facts and cost rows come from what the project holds', () => {
  // The blank lines must not count, so 119 statements and the last line make 120. The three calls
  // to texture and texture2D count as fetches, with or without a space before the bracket, but
  // textureLod does not. With one loop the weight is 120 + 60 + 50 = 230.
  const shader = `${'x;\n\n'.repeat(119)}for (;;) texture(a, b) + texture2D (a, b) + texture(c, d) + textureLod(e)`;
  // Two beauty settings are active, skinSmoothing and reshape; the empty lipstick object and the
  // zero eyebrow are not.
  const manifest: FilterManifest = {
    chain: { passes: [{ id: 'glow', shader, after3D: true }] },
    metadata: {
      beauty: { skinSmoothing: 0.4, lipstick: {}, reshape: { jaw: 1 }, eyebrow: 0 },
      backgroundSegmentation: { enabled: true, mode: 'blur' },
    },
  };
  const frames = Array.from({ length: 30 }, () => new Uint8Array(4));
  // The model notes its own counts, so its placeholder bytes are never parsed.
  const facts = collectPerformanceFacts(manifest, [
    asset({ id: 'unknown' }),
    asset({
      id: 'fire',
      type: 'sequence',
      name: 'fire',
      frames,
      frameCount: 30,
      metadata: { width: 512, height: 512 },
    }),
    asset({
      id: 'hat',
      type: 'model',
      name: 'hat.glb',
      metadata: { triangleCount: 1, vertexCount: 3 },
    }),
  ]);
  expect(facts).toMatchObject({ textureCount: 2, maxTextureEdge: 512, totalTriangles: 1 });
  // One frame of 512 × 512 at 4 bytes per pixel is 1 MiB, and the sequence has 30. The unknown
  // texture adds nothing.
  expect(facts.textureDecodedBytes).toBe(30 * 1024 * 1024);
  const rows = layerCostRows(manifest, facts).map(({ id, summary, weight }) => [
    id,
    summary,
    weight,
  ]);
  expect(rows).toEqual([
    ['tex:fire', '512×512 · 30.0 MB in memory', 31_457_280],
    ['beauty', '2 stages enabled', 4000],
    ['background', 'Segmentation · blur', 3000],
    ['pass:glow', 'Shader pass · 120 lines', 230],
    ['model:hat', '1 triangles', 1],
    ['tex:unknown', 'size unknown', 0],
  ]);
});

const empty = collectPerformanceFacts({ metadata: {} }, []);
/**
 * Replaces the named facts and derives nothing from them, so a case has to set related facts, such
 * as edge and decoded bytes, itself.
 */
const withFacts = (change: Partial<PerformanceFacts>) => ({ ...empty, ...change });
/**
 * The frame time stays at 20 whatever the rate, so these cases vary the frame rate and the native
 * figures alone.
 */
const stats = (fps: number, native: Partial<NativeSplit> | null = null) =>
  ({ fps, frame: 20, native }) as EngineLoopStats;

// Each row holds a name, the facts, the live statistics, and the expected score, overall level and
// warned resources.
test.each([
  ['an empty filter', empty, null, 100, 'good', []],
  [
    'a threshold rates, and costs nothing yet',
    withFacts({ textureCount: 1, maxTextureEdge: 2048 }),
    null,
    100,
    'warning',
    ['textures'],
  ],
  [
    'one texture of 4096 × 4096',
    withFacts({ textureCount: 1, maxTextureEdge: 4096, textureDecodedBytes: 2 ** 26 }),
    null,
    88,
    'high',
    ['textures', 'textures'],
  ],
  ['30 fps', empty, stats(30), 86, 'warning', ['fps']],
  ['10 fps', empty, stats(10), 69, 'high', ['fps']],
  [
    'passes and fill alike warn once',
    empty,
    stats(60, { renderPasses: 80, renderKilopixels: 200_000 }),
    64,
    'high',
    ['gpu'],
  ],
  [
    'the worst comes first',
    withFacts({ packageBytes: 2 ** 24, modelCount: 1, totalTriangles: 10 ** 6 }),
    null,
    75,
    'high',
    ['geometry', 'package'],
  ],
] as const)('%s', (_, facts, live, score, overall, warnings) => {
  const verdict = performanceVerdict(facts, live);
  expect([performanceScore(facts, live).value, verdict.overall]).toEqual([score, overall]);
  // Compares the resources in order, so a case also fixes which warning comes first and whether
  // one resource appears twice.
  expect(verdict.warnings.map(({ resource }) => resource)).toEqual(warnings);
});
