/*
 * Checks how the generated header and the author's shader are joined: which lines count as an
 * include line, how line numbers map back, and which repeated uniforms are removed. Assertions
 * start from lineOffset and not from a fixed number, so they hold when the header grows or
 * shrinks.
 */
import { expect, test } from 'vitest';
import { headerIncludePattern, shaderAsShipped, spliceGeneratedHeader } from './splice';

const request = { attachPoint: 'pre_3d' } as const;
const marker = '#include "kelvra_generated.glsl"';

// The include has to fill its line. Spaces, tabs and a carriage return around it are allowed,
// while a trailing comment, angle brackets or text in front rule it out.
test.each([
  [marker, true],
  ['a\r\n \t#include\t "kelvra_mask.glsl" \r\nb', true],
  [`${marker} // header`, false],
  ['#include <kelvra_mask.glsl>', false],
  [`x ${marker}`, false],
])('an include line in %j: %s', (text, expected) => {
  expect(headerIncludePattern.test(text)).toBe(expected);
});

test.each([
  ['on the first line', `${marker}\nb\nc\n`, [2, 3, 4]],
  ['below other text', `a\nb\n${marker}\nd\n${marker}`, [1, 2, 4, 5]],
  ['missing', 'a\nb', [1, 2]],
])('lines find their way back with the include line %s', (_, author, ownLines) => {
  const { source, lineOffset, lineMap } = spliceGeneratedHeader(author, request);
  const lines = source.split('\n');
  expect(lines.slice(lineOffset)).toEqual(ownLines.map((line) => author.split('\n')[line - 1]));
  expect(lines.map((_, index) => lineMap(index + 1)).slice(lineOffset)).toEqual(ownLines);
  expect([lineMap(0), lineMap(1), lineMap(lineOffset)]).toEqual([undefined, undefined, undefined]);
});

test('repeated declarations go, and only they', () => {
  // pic is declared twice with the header's type, once beside own. clip is a sequence, so the
  // header declares a sampler2DArray and the author's sampler2D differs.
  const author = `${marker}
uniform sampler2D pic,
  own; // both
uniform sampler2D pic; float x;
uniform sampler2D clip;`;
  const spliced = spliceGeneratedHeader(author, {
    ...request,
    inputs: [
      { type: 'asset', uniformName: 'pic' },
      { type: 'sequence', uniformName: 'clip' },
    ],
  });
  // Line breaks inside a shortened statement survive, so own moves up while its comment stays on
  // the next line. The removed pic statement leaves 22 spaces, which keeps float x in its column.
  // clip stays because its type differs.
  expect(spliced.source.split('\n').slice(spliced.lineOffset)).toEqual([
    'uniform sampler2D own;',
    ' // both',
    '                       float x;',
    'uniform sampler2D clip;',
  ]);
  expect(spliced.authorSource).toBe(author);
});

// Without an include line the text and its line numbers come back unchanged; the marker alone is
// enough to bring in the header.
test('a shader without an include line ships as it is', () => {
  const own = '#version 300 es\nvoid main() {}';
  const { source, lineMap } = shaderAsShipped(own, request);
  expect([source, lineMap(2)]).toEqual([own, 2]);
  expect(shaderAsShipped(marker, request).source).toContain('Kelvra Studio');
});
