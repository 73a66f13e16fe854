/*
 * Runs the validator against a real WebGL2 context. Shaders are compiled behind a plain header and
 * behind a spliced one, to see that findings land on the author's lines, and the shared context is
 * lost on purpose, both between validations and during one.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { spliceGeneratedHeader } from '../header/splice';
import { parseDriverLog } from './driverLog';
import { validateFragmentShader } from './validateFragmentShader';
import { acquireValidationContext, resetValidationContext } from './validationContext';

const header = '#version 300 es\nprecision highp float;\nout vec4 fragColor;\n';
const sound = 'void main() {\n  fragColor = vec4(1.0);\n}\n';
const broken = 'void main() {\n  fragColor = vec4(glow);\n}\n';

// The context is shared by the whole page, so a lost or spied-on one would otherwise carry over
// into the next test.
afterEach(resetValidationContext);

it("compiles a shader and points at the author's own line", () => {
  expect(validateFragmentShader(header + sound)).toEqual({
    ok: true,
    diagnostics: [],
    compiled: true,
    headerLineCount: 0,
  });
  const result = validateFragmentShader(header + broken, { authorSource: broken });
  expect(result).toMatchObject({ ok: false, compiled: true });
  expect(result.diagnostics[0]).toMatchObject({
    line: 2,
    generatedLine: 5,
    symbol: 'glow',
    message: "'glow' isn't declared",
    format: 'angle',
  });
});

it('finds the line in a file whose header is spliced in below a comment', () => {
  const author = `// Glow\n#include "kelvra_generated.glsl"\n${broken}`;
  const spliced = spliceGeneratedHeader(author, { attachPoint: 'post_3d' });
  const { lineOffset, lineMap } = spliced;
  const result = validateFragmentShader(spliced.source, {
    authorSource: author,
    headerLineCount: lineOffset,
    lineMap,
  });
  expect(result.diagnostics[0]).toMatchObject({ line: 4, symbol: 'glow', origin: 'author' });

  const { generatedLine } = result.diagnostics[0]!;
  // The same mistake in the wording of Mesa and NVIDIA, at the line number that the real compiler
  // just gave, so the line map is tried with those formats too.
  const logs = [
    `0:${generatedLine}(8): error: \`glow' undeclared`,
    `0(${generatedLine}) : error C1503: undefined variable "glow"`,
  ];
  for (const log of logs) {
    expect(parseDriverLog(log, true, { lineMap })).toMatchObject([
      { line: 4, message: "'glow' isn't declared" },
    ]);
  }
});

it('makes a new context after the old one was lost', () => {
  const { gl } = acquireValidationContext();
  expect(acquireValidationContext().gl).toBe(gl);
  // The stored context is now lost, so the next validation must replace it instead of reporting a
  // failure.
  gl!.getExtension('WEBGL_lose_context')!.loseContext();
  expect(validateFragmentShader(header + sound)).toMatchObject({ ok: true, compiled: true });
  expect(acquireValidationContext().gl).not.toBe(gl);
});

it('does not blame the shader for a context that is lost while it compiles', () => {
  const { gl } = acquireValidationContext();
  // The loss happens inside the compile call, after the context was handed out as usable. The
  // validator can notice it just by asking again afterwards, and then reports that nothing was
  // compiled.
  vi.spyOn(gl!, 'compileShader').mockImplementationOnce(() =>
    gl!.getExtension('WEBGL_lose_context')!.loseContext(),
  );
  expect(validateFragmentShader(header + sound)).toMatchObject({
    ok: true,
    compiled: false,
    unavailable: 'the WebGL2 context was lost',
  });
});
