/*
 * Pins down the text-based checks that work on shader source without a GLSL compiler: the precheck
 * for constant arrays, comment blanking, sampler lookup, the check of what the runtime would add,
 * reserved names, symbol names and helper detection. The tests are independent of each other; many
 * cases guard against false hits in comments or in longer words such as myconst.
 */
import { expect, test } from 'vitest';
import { headerSymbolFromName } from '../contract/symbolFromName';
import { adrenoPrecheck } from './adrenoPrecheck';
import { blankGlslComments, declaredSampler } from './glslText';
import { normalizeFragmentCheck } from './normalizeFragment';
import { requestedHelperNames } from './requestedHelpers';
import { reservedShaderNames } from './reservedNames';

const table = 'const int order[3] = int[3](7, 8, 9);\n';

// Each row holds a label, a source and the array expected to be reported, or undefined if the
// source should pass. What counts is a constant array read inside the index brackets of another
// array; reading one elsewhere, as in float(order[i]), is fine.
test.each([
  ['a loop index', `${table}vec2 p = u_landmarks2D[order[i]];`, 'order'],
  ['a literal index', `${table}vec2 p = u_landmarks2D[ order [0] + 1];`, 'order'],
  ['the second index of two', `${table}float x = grid[i][order[0]];`, 'order'],
  ['a length after the type', 'const int[] t = int[](1, 2);\nfloat x = a[t[0]];', 't'],
  ['a conversion', `${table}float x = float(order[i]);`, undefined],
  ['an index that is closed before', `${table}float x = a[0] + float(order[i]);`, undefined],
  ['a constant vector', 'const vec3 v = vec3(1.0); float x = a[int(v[0])];', undefined],
  ['a comment', `${table}// a[order[0]]\n/* a[order[1]] */`, undefined],
  ['no constant', 'myconst int t[1] = int[1](0); float x = a[t[0]];', undefined],
])('a constant array in %s', (_, source, symbol) => {
  const result = adrenoPrecheck(source);
  // Only an unsafe result carries a symbol, so safe ones are mapped to undefined for the
  // comparison.
  expect(result.safe ? undefined : result.symbol).toBe(symbol);
});

test('the precheck points at the use', () => {
  expect(adrenoPrecheck(`${table}/* é\n */ x = a[order[0]];`)).toMatchObject({
    line: 3,
    column: 11,
  });
});

test('comments go blank in place', () => {
  const source = 'a/*b\nc*/d // e\nf /* g\nh';
  // Each comment character becomes a space and line breaks stay, which keeps positions valid in
  // the blanked text. The last comment is never closed and runs to the end of the source.
  expect(blankGlslComments(source)).toBe('a   \n   d     \nf     \n ');
});

test('a sampler declaration is found outside comments only', () => {
  const source =
    '// uniform sampler2D clip;\nuniform highp sampler2DArray clip ;\nmyuniform sampler2D no;';
  expect(declaredSampler(source, 'clip')).toBe('sampler2DArray');
  // myuniform only ends in the keyword, so it must not count as a declaration.
  expect(declaredSampler(source, 'no')).toBeUndefined();
});

test('what the runtime would add to a source', () => {
  expect(normalizeFragmentCheck('#version 300 es\nout vec4 fragColor;')).toBeUndefined();
  expect(normalizeFragmentCheck('void main() {}')).toBe(
    'NormalizeFragment would rewrite this source: it is missing "#version" (the SDK prepends "#version 300 es") and "out vec4 fragColor" (the SDK prepends a precision line and it).',
  );
  // With a version line and a precision line but no output declaration, the message has to mention
  // mid-file.
  expect(normalizeFragmentCheck('#version 300 es\nprecision highp float;')).toContain('mid-file');
});

test('names are reserved where something binds them', () => {
  const has = (attachPoint: 'pre_3d' | 'post_3d' | 'face_mask', names: string) =>
    names.split(' ').map((name) => reservedShaderNames(attachPoint).has(name));
  // The same name can be free at one attach point and taken at another: u_hasFace is free on the
  // mask but reserved in post_3d.
  expect(has('face_mask', 'u_texture v_uv inputImageTexture u_hasFace')).toEqual([
    true,
    true,
    true,
    false,
  ]);
  expect(has('post_3d', 'u_hasFace u_landmarks3D strength')).toEqual([true, false, false]);
  // Apart from bound uniforms, main, the keyword smooth and the built-in function length are
  // reserved too. glow shows that an ordinary word stays free.
  expect(has('pre_3d', 'strength u_viewMatrix main smooth length glow')).toEqual([
    true,
    true,
    true,
    true,
    true,
    false,
  ]);
});

test('a display name becomes a symbol', () => {
  expect(headerSymbolFromName(' Glow Strength')).toBe('glowStrength');
  // A double space leaves one space in the result, which is then no GLSL identifier. Callers have
  // to check the symbol before they declare it, as refuse() does in the values section.
  expect(headerSymbolFromName('Edge  Glow')).toBe('edge glow');
});

// A call requests a helper unless the author defines the same signature. An overload with other
// parameters doesn't replace it: noise(vec3) here calls the two-component version, which must
// still be supplied. An explicit helpers list takes the place of the search in the source.
test.each([
  ['called', 'x = noise(uv);', undefined, ['noise']],
  ['only mentioned', '// noise\n', undefined, []],
  [
    'defined by the author',
    'float noise(const in vec2 a) { return 0.; } x = noise(uv);',
    undefined,
    [],
  ],
  ['overloaded by the author', 'float noise(vec3 a) { return noise(a.xy); }', undefined, ['noise']],
  ['listed otherwise', 'noise(uv)', ['blurScene'], ['blurScene']],
] as const)('a helper that is %s', (_, source, helpers, expected) => {
  const names = requestedHelperNames({ attachPoint: 'pre_3d', source, helpers });
  expect([...names]).toEqual(expected);
});
