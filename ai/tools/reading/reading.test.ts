/*
 * Exercises the reading tools, the shader cost and budget, and the summary of the filter. Most
 * tests open a filter with startEditing, run tools by name through call, and compare the answers,
 * so they cover the tools as the assistant meets them. The edits in one test feed its later
 * expectations, which makes the order of calls within a test matter. Storage and the host are
 * stubs.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import type { ProfilingSample } from '../../../bridge/hostRecords';
import { useProjectStore } from '../../../document/store/projectStore';
import { AppSurfaceStore } from '../../../workbench/appSurface';
import { readAiNotes, writeAiNote } from '../aiNotes';
import { checkShaderBudget } from '../shaderBudget';
import { call, file, openManifest, startEditing } from '../testing';
import { shaderCostEstimate } from './codeCost';
import { currentFilterSummary } from './currentFilterSummary';

// Each test gets its own empty storage, so notes written in one do not show up in the next.
beforeEach(() => {
  const stored = new Map<string, string>();
  vi.stubGlobal('localStorage', {
    // The real getItem returns null for a missing key, not undefined.
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, value: string) => stored.set(key, value),
  });
});

/**
 * It has no scale and no follow on purpose: the state has to fill in [1, 1, 1] and true.
 */
const hat = {
  hat: {
    type: 'model3d',
    file: 'hat.glb',
    position: [1, 2, 3],
    faceAnchor: { preset: 'chin', glue: true },
  },
} as const;

test('the state names assets as scripts and passes do, and models where they stand', async () => {
  const model = { ...file('assets/hat.glb', 'model'), visible: false };
  // The model goes by its key in the manifest, 'hat', while the script has no entry there and goes
  // by its asset id.
  startEditing({ assets: hat }, [model, file('scripts/main.lua', 'script')]);
  const { assets, background, beauty } = await call('read_state');
  expect(assets).toMatchObject([
    {
      id: 'hat',
      visible: false,
      transform: { position: [1, 2, 3], scale: [1, 1, 1] },
      attachedTo: 'chin',
      follow: true,
      glued: true,
    },
    { id: 'id of main.lua', type: 'script' },
  ]);
  expect(background).toEqual({ enabled: false });
  expect(beauty).toMatchObject({ smoothing: 0 });
});

test('code is read from wherever it lies, and nothing stands in for what is lost', async () => {
  // The lost path ends in glow.frag, and so does the name neon_glow.frag. A lookup that compared
  // only the ends of names would wrongly hand the first pass the source of the second.
  const passes = [
    { id: 'lost', shaderFile: 'shaders/glow.frag' },
    { id: 'found', shaderFile: 'shaders/neon_glow.frag' },
  ];
  const metadata = { backgroundSegmentation: { mode: 'custom', customShader: 'void main() {}' } };
  startEditing({ chain: { passes }, metadata }, [file('shaders/neon_glow.frag', 'shader', 'neon')]);
  expect(await call('read_code')).toMatchObject({
    passes: [
      { id: 'lost', stored: 'file', source: null },
      { id: 'found', stored: 'file', source: 'neon', cost: { chars: 4 } },
    ],
    backgroundShader: { source: 'void main() {}' },
    faceMaskShader: null,
    gameScript: null,
  });
});

test('the cost of a shader leaves its comments out', () => {
  // The third line counts among the lines but not in the work: otherwise there would be three
  // taps, three loops and a bound of 50.
  const source = `for (int i = 0; i < 8; i++) texture(a, uv);
for (int i = 0; i <= 99; i++) if (x) textureLod(a, uv, 0.0);
// for (int i = 0; i < 50; i++) texture(a, uv);`;
  expect(shaderCostEstimate(source)).toMatchObject({
    lines: 3,
    textureTaps: 2,
    loops: 2,
    maxLoopBound: 8,
    branches: 1,
  });
});

/**
 * Takes the condition as text, so that a case can choose the operator and a bound that is no
 * number: '< 64' gives "i < 64".
 */
const loop = (bound: string) => `for (int i = 0; i ${bound}; i++) {}`;

// The cases sit on the edges of the limits. 12,000 characters pass and one more fails; four loops
// of 64 total exactly 256 and pass. Five loops of 60 are each small enough but total 300, even
// inside a comment. The endless while is reported ahead of the loop of 100, as it is checked
// first. A bound given by a name such as COUNT has no digits to read and passes.
test.each([
  ['x'.repeat(12_000), undefined],
  ['x'.repeat(12_001), 'too large'],
  [loop('< 64').repeat(4), undefined],
  [loop('<= 65'), 'max 65, total 65'],
  [`// ${loop('< 60').repeat(5)}`, 'max 60, total 300'],
  [`${loop('< 100')} while ( true ) {}`, 'unbounded loop'],
  [loop('< COUNT'), undefined],
])('a shader keeps to its budget (%#)', (shader, complaint) => {
  const refusal = checkShaderBudget(shader);
  if (complaint) expect(refusal).toContain(complaint);
  else expect(refusal).toBeUndefined();
});

test('the summary tells what is there and what the assistant made it for', async () => {
  startEditing({ assets: hat }, [file('assets/hat.glb', 'model')]);
  await call('set_beauty', { smoothing: 0.5 });
  await call('set_background_blur', { enabled: true });
  // The note is trimmed before it is cut: cutting first would spend one of the 240 characters on
  // the space and leave 239 of the letter.
  writeAiNote('hat', ` ${'x'.repeat(300)}`);
  writeAiNote('gone', 'soon');
  // A blank note deletes the earlier one, so 'gone' must not appear in the summary.
  writeAiNote('gone', ' ');
  expect(currentFilterSummary()).toBe(
    [
      'Open filter: "Test" (effect).',
      'Models: hat pos[1,2,3] rot[0,0,0]',
      'Beauty: smoothing 0.50.',
      'Background segmentation: blur.',
      'Has custom shader pass(es).',
      'What each AI-built part does:',
      `  • hat: ${'x'.repeat(240)}`,
    ].join('\n'),
  );
  // The project is still in the store here; leaving the editor is enough for the summary to treat
  // it as not open.
  AppSurfaceStore.getState().setSurface('home');
  expect(currentFilterSummary()).toBe('No project is open yet.');
  // With no project there is nothing to file a note under, so writing does nothing and reading
  // gives an empty object.
  useProjectStore.getState().clearProject();
  writeAiNote('hat', 'nowhere to keep it');
  expect(readAiNotes()).toEqual({});
});

test('capabilities follow the filter', async () => {
  startEditing();
  // The colour has no meaning when hair disappears, and the metadata expected below shows that it
  // is not stored.
  await call('set_hair', { enabled: true, mode: 'disappear', color: '#ff0000' });
  expect(openManifest().metadata?.hair).toEqual({ enabled: true, mode: 'disappear' });
  const { segmentation } = await call('get_capabilities');
  expect(segmentation).toEqual({
    body: expect.stringMatching(/Currently off\.$/),
    hair: expect.stringMatching(/Currently ON \(mode disappear\)\.$/),
  });
});

test('a phone counts as connected once it has told something of itself', async () => {
  startEditing();
  // The whole window is replaced, with the profiling call as the only thing the host offers.
  const answer = (sample: Partial<ProfilingSample> | null) =>
    vi.stubGlobal('window', { hostApi: { livePreviewGetProfiling: async () => sample } });
  answer(null);
  expect(await call('read_device_perf')).toMatchObject({ connected: false });
  // There are no specs and no updatedAt: the first must come back as null, and so must the
  // freshness rather than NaN.
  answer({ deviceName: 'Phone', perf: { fps: 24 } });
  expect(await call('read_device_perf')).toMatchObject({
    connected: true,
    device: 'Phone',
    specs: null,
    perf: { fps: 24 },
    freshnessMs: null,
  });
  vi.unstubAllGlobals();
});
