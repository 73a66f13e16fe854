/*
 * Tests the header generator from the outside: each test hands a request to `generateShaderHeader`
 * and looks at the text, symbols, omissions, problems or macros that come back. Nothing is mocked,
 * so wording and order produced by the separate sections are pinned here too, and rewording a
 * message can fail a test.
 */
import { expect, test } from 'vitest';
import { generateShaderHeader } from './generate';
import type { HeaderRequest } from './headerRequest';

/**
 * With every resource on, an omission can't be blamed on a resource that nobody asked for.
 */
const allResources = {
  face: true,
  face3D: true,
  faceTransform: true,
  hand: true,
  person: true,
  hair: true,
  history: true,
};

/**
 * Keyed by symbol, so of two omissions of the same symbol only the later reason would show.
 */
function omissions(request: HeaderRequest): Record<string, string> {
  const { omitted } = generateShaderHeader(request);
  return Object.fromEntries(omitted.map(({ symbol, reason }) => [symbol, reason]));
}

test('at post-3D what is bound elsewhere is left out with its reason', () => {
  // The request has no inputs and no helpers, hence `not-requested` for the input readers, `noise`
  // and `blurScene`. The whole record is compared, so an additional omission fails the test as
  // well.
  expect(omissions({ attachPoint: 'post_3d', resources: allResources })).toEqual({
    sampleInput: 'not-requested',
    inputSize: 'not-requested',
    inputFrame: 'not-requested',
    inputFrameCount: 'not-requested',
    inputIsSequence: 'not-requested',
    faceDepth: 'not-at-this-attach-point',
    hasFaceDepth: 'not-at-this-attach-point',
    facePoint3D: 'not-at-this-attach-point',
    faceTransform: 'not-at-this-attach-point',
    viewMatrix: 'never-emit',
    projMatrix: 'never-emit',
    handHandedness: 'not-in-contract',
    sampleHistory: 'not-at-this-attach-point',
    historyReady: 'not-at-this-attach-point',
    historyDelay: 'not-at-this-attach-point',
    historyMask: 'not-at-this-attach-point',
    sampleFeedback: 'not-at-this-attach-point',
    sampleCamera: 'not-in-contract',
    noise: 'not-requested',
    blurScene: 'not-requested',
  });
});

test('the face sections are independent, and the delayed mask needs the person', () => {
  const { symbols, omitted } = generateShaderHeader({
    attachPoint: 'pre_3d',
    resources: { face3D: true, history: true },
  });
  // `face3D` must not bring `faceTransform` along, and history without the person still writes
  // `sampleHistory`, but not `historyMask`.
  const written = symbols.map(({ symbol }) => symbol);
  expect(written).toEqual(expect.arrayContaining(['facePoint3D', 'sampleHistory']));
  expect(omitted).toContainEqual({
    symbol: 'faceTransform',
    reason: 'not-requested',
    detail: 'Turn on faceTransform for this pass.',
  });
  expect(omitted.find(({ symbol }) => symbol === 'historyMask')?.detail).toContain(
    'needs the person cut-out',
  );
  // The pattern of `bindingUnavailability`: symbol, status, summary. Nothing follows, as there is
  // no replacement to suggest.
  expect(omitted.find(({ symbol }) => symbol === 'viewMatrix')?.detail).toBe(
    'u_viewMatrix is degenerate. ALWAYS THE IDENTITY MATRIX.',
  );
});

test('inputs keep their order, and a sequence its frame', () => {
  const { source, symbols } = generateShaderHeader({
    attachPoint: 'pre_3d',
    inputs: [
      { type: 'feedback', uniformName: 'u_feedback' },
      { type: 'asset', uniformName: 'pic', pixelSize: { width: 64, height: 32 } },
      { type: 'sequence', uniformName: 'clip', pixelSize: { width: 8, height: 8 }, frameCount: 12 },
    ],
  });
  // Feedback comes first in the request but takes no number, so `pic` is input 0 and `clip` is
  // input 1.
  expect(source).toContain('uniform sampler2D pic;  // input 0 (asset)');
  // A sequence is an array texture, whose third coordinate picks the layer, here the current
  // frame.
  expect(source).toContain('if (i == 1) return texture(clip, vec3(p, u_currentFrame));');
  expect(source).toContain('if (i == 0) return vec2(64.0, 32.0);');
  expect(source).toContain('if (i == 1) return 12;');
  // One reader serves both samplers, listed in the order of their numbers.
  expect(symbols).toContainEqual({
    symbol: 'sampleInput',
    glslType: 'vec4',
    kind: 'function',
    backedBy: ['pic', 'clip'],
  });
});

/**
 * `as const` keeps the type a literal; as a plain string it wouldn't fit the request.
 */
const sequence = (uniformName: string) => ({ type: 'sequence', uniformName }) as const;
const value = (name: string, kind: 'num' | 'tex' = 'num') => ({ name, kind });

// Each row holds a title, a request and the expected codes. In the row of useless names, six names
// give five codes: `Glow` is accepted and `glow` after it is the duplicate. `Strength` is reserved
// at pre-3D but free at post-3D, which the next row shows. `uv` and `p` fail as sampler names
// because the header uses both itself, one as a macro and the other as a reader's parameter.
test.each<[string, HeaderRequest, string[]]>([
  [
    'an input that is not bound there',
    { attachPoint: 'post_3d', inputs: [{ type: 'depth_mask', uniformName: 'd' }] },
    ['input.type.not-at-attach-point'],
  ],
  [
    'two sequences, one declared as a picture',
    {
      attachPoint: 'pre_3d',
      inputs: [sequence('a'), sequence('b')],
      source: 'uniform sampler2D b;',
    },
    ['input.sampler.wrong-type', 'pass.sequence.multiple'],
  ],
  [
    'samplers that readers could not reach',
    {
      attachPoint: 'pre_3d',
      inputs: [sequence('uv'), { type: 'depth_mask', uniformName: 'p' }],
    },
    ['input.sampler.name', 'input.sampler.name'],
  ],
  [
    'names that are no use',
    {
      attachPoint: 'pre_3d',
      values: ['', '2 Tone', 'Glow', 'glow', 'Strength', 'Smooth'].map((name) => value(name)),
    },
    [
      'value.symbol.empty',
      'value.symbol.invalid',
      'value.symbol.duplicate',
      'value.symbol.reserved',
      'value.symbol.reserved',
    ],
  ],
  ['a free name', { attachPoint: 'post_3d', values: [value('Strength')] }, []],
  [
    'a loose picture',
    { attachPoint: 'post_3d', values: [value('Pic', 'tex')] },
    ['value.kind.texture'],
  ],
  [
    'a number that is called like an input',
    { attachPoint: 'post_3d', inputs: [sequence('clip')], values: [value('Clip')] },
    ['value.symbol.reserved'],
  ],
  [
    'a fifth mask input',
    { attachPoint: 'face_mask', inputs: [1, 2, 3, 4, 5].map((n) => sequence(`u${n}`)) },
    ['face_mask.shader_inputs.limit'],
  ],
])('problems of %s', (_, request, codes) => {
  // Order and repetition count, so two bad samplers must give the same code twice, and an accepted
  // request must give an empty list.
  expect(generateShaderHeader(request).problems.map(({ code }) => code)).toEqual(codes);
});

test('the mask header has its own surface', () => {
  const { source, macros, omitted } = generateShaderHeader({
    attachPoint: 'face_mask',
    inputs: [1, 2, 3, 4, 5].map((n) => sequence(`u${n}`)),
    helpers: ['noise', 'blurScene'],
  });
  // The lookahead counts only names directly before a semicolon, as in a declaration, not those
  // inside a call. Five inputs are asked for and four may be declared.
  expect(source.match(/u_maskInput\d(?=;)/g)).toHaveLength(4);
  expect(macros.join(' ')).toBe('out_colour maskUv screenUv time frameSize tint opacity');
  expect(omitted.find(({ symbol }) => symbol === 'blurScene')?.detail).toBe(
    'vec4 blurScene(vec2 p, float radius) needs sampleScene that this attach point does not have.',
  );
});

test('comments stay narrow and the last one counts what is missing', () => {
  const { source, lineCount, macros } = generateShaderHeader({
    attachPoint: 'pre_3d',
    resources: allResources,
    helpers: ['noise'],
    inputs: [
      { type: 'asset', uniformName: 'pic' },
      { type: 'feedback', uniformName: 'f' },
      { type: 'depth_mask', uniformName: 'd' },
    ],
  });
  const lines = source.split('\n');
  // The text ends in a line feed, so the split yields one empty string more than there are lines.
  expect(lines).toHaveLength(lineCount + 1);
  // Section rules, which start with `─`, are exempt from the width.
  expect(lines.filter((line) => /^\/\/ [^─]/.test(line) && line.length > 76)).toEqual([]);
  expect(macros).toEqual(['out_colour', 'uv', 'time', 'frameSize']);
  // The full stop right after "for" also shows that no clause about other attach points was added.
  expect(source).toContain(
    '\n\n// 3 more built-ins apply at this attach point and were not asked for. ',
  );
});
