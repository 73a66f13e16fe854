/*
 * Covers what the validator can still tell without a WebGL2 context: that nothing was compiled,
 * that a known crash pattern is refused, and that the version directive is missing.
 */
import { expect, it } from 'vitest';
import { validateFragmentShader } from './validateFragmentShader';

/**
 * On its second line, `order` inside the brackets starts at column 32, which is where the finding
 * must point.
 */
const arrayIndexedByConstant = `const int order[2] = int[2](1, 0);
void main() { float x = points[order[0]].x; }`;

it('says plainly that nothing was compiled where there is no WebGL2', () => {
  const result = validateFragmentShader('#version 300 es\nvoid main() {}');
  expect(result).toMatchObject({ ok: true, compiled: false, unavailable: expect.any(String) });
  expect(result.diagnostics).toHaveLength(1);
  expect(result.diagnostics[0]!.message).toMatch(/^not compiled: .*Treat this as NOT VALIDATED\.$/);
});

it('still refuses what crashes a phone, and warns of a missing version', () => {
  const result = validateFragmentShader(`// header\n${arrayIndexedByConstant}`, {
    authorSource: arrayIndexedByConstant,
    headerLineCount: 40,
  });
  expect(result).toMatchObject({ ok: false, compiled: false, headerLineCount: 1 });
  expect(result.diagnostics[0]).toMatchObject({
    severity: 'error',
    line: 2,
    column: 32,
    generatedLine: 3,
    symbol: 'order',
    source: 'precheck',
    ruleId: 'adreno_const_array_double_indirection',
  });
  expect(result.diagnostics[1]!.message).toMatch(/^no #version directive/);
});
