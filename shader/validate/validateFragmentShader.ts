/*
 * Judges a complete fragment shader from three sources: a text check for a pattern that Adreno
 * GPUs can't take, a warning about a missing version directive, and a real compile where WebGL2 is
 * available. The size of the header is settled first, because the text check and the driver log
 * both need it to map lines. Findings are gathered in that order, and one error among them makes
 * the result not ok. A compiler that can't run adds a warning, so `ok` has to be read together
 * with `compiled`.
 */
import { messageOf } from '../../base/messageOf';
import { adrenoPrecheck, adrenoRuleId } from '../header/adrenoPrecheck';
import { type LineSource, mapDiagnosticLine } from './diagnosticLine';
import { parseDriverLog } from './driverLog';
import type { GlslDiagnostic } from './glslDiagnostic';
import { acquireValidationContext } from './validationContext';

/**
 * The inherited header count is a fallback, used when `authorSource` is absent or can't be found
 * in the full text.
 */
export interface ValidationOptions extends LineSource {
  /** The author's text, as it stands in the full shader. */
  readonly authorSource?: string;
}

export interface ValidationResult {
  /** No finding is an error. Says nothing about the compiler unless `compiled` is true. */
  readonly ok: boolean;
  readonly diagnostics: readonly GlslDiagnostic[];
  /** The compiler ran, whether or not the shader compiled. */
  readonly compiled: boolean;
  /** Why the compiler did not run. */
  readonly unavailable?: string;
  /**
   * The count that was used for mapping, which can differ from the one passed in.
   */
  readonly headerLineCount: number;
}

/** Checks a full fragment shader as far as this machine can, in terms of the author's file. */
export function validateFragmentShader(
  source: string,
  options: ValidationOptions = {},
): ValidationResult {
  const headerLineCount = countHeaderLines(source, options);
  const lines: LineSource = { headerLineCount, lineMap: options.lineMap };
  const diagnostics = [...precheck(source, lines), ...versionWarning(source)];
  // Runs even after the text check found an error, so the author sees both kinds of finding at
  // once.
  const outcome = compile(source, lines);
  diagnostics.push(...outcome.diagnostics);
  return {
    ok: !diagnostics.some(({ severity }) => severity === 'error'),
    diagnostics,
    compiled: outcome.unavailable === undefined,
    ...(outcome.unavailable !== undefined && { unavailable: outcome.unavailable }),
    headerLineCount,
  };
}

function countHeaderLines(source: string, options: ValidationOptions): number {
  const { authorSource, headerLineCount = 0 } = options;
  // An empty text counts as absent; indexOf would find it at 0 and report no header at all.
  const start = authorSource ? source.indexOf(authorSource) : -1;
  // Counts the line breaks ahead of the author's text: three header lines split into four pieces,
  // which gives 3.
  if (start >= 0) return source.slice(0, start).split('\n').length - 1;
  // Brings the caller's number into range: 2.7 becomes 2, while a negative, NaN or infinite count
  // becomes 0.
  return Number.isFinite(headerLineCount) ? Math.max(Math.floor(headerLineCount), 0) : 0;
}

/**
 * Gives at most one finding, an error, because adrenoPrecheck reports a single place. The column
 * is dropped when the line can't be expressed in the author's file, where it would mean nothing.
 */
function precheck(source: string, lines: LineSource): GlslDiagnostic[] {
  const finding = adrenoPrecheck(source);
  if (finding.safe) return [];
  const { line, origin } = mapDiagnosticLine(finding.line, lines);
  return [
    {
      severity: 'error',
      line,
      column: line === null ? null : finding.column,
      message: finding.reason,
      raw: finding.reason,
      origin,
      source: 'precheck',
      generatedLine: finding.line,
      symbol: finding.symbol,
      ruleId: adrenoRuleId,
    },
  ];
}

function versionWarning(source: string): GlslDiagnostic[] {
  // The `m` flag accepts the directive at the start of any line, so comments above it don't cause
  // the warning.
  if (/^\s*#version/m.test(source)) return [];
  return [
    validatorWarning(
      'no #version directive, so this compiles as GLSL ES 1.00 here. The SDK prepends `#version 300 es` (NormalizeFragment), so the two disagree and errors below may be about the wrong language version.',
    ),
  ];
}

function validatorWarning(message: string, raw = ''): GlslDiagnostic {
  return {
    severity: 'warning',
    line: null,
    column: null,
    message,
    raw,
    origin: 'unknown',
    source: 'validator',
    generatedLine: null,
  };
}

interface CompileOutcome {
  readonly diagnostics: readonly GlslDiagnostic[];
  readonly unavailable?: string;
}

/**
 * A warning rather than an error, since the shader isn't at fault. Setting `unavailable` is what
 * makes the result say `compiled: false`.
 */
function notCompiled(reason: string, raw: string): CompileOutcome {
  const message = `not compiled: ${reason}. Treat this as NOT VALIDATED.`;
  return { diagnostics: [validatorWarning(message, raw)], unavailable: raw };
}

function compile(source: string, lines: LineSource): CompileOutcome {
  const context = acquireValidationContext();
  if (!context.gl) return notCompiled(context.reason, context.reason);
  try {
    const { failed, log } = compileLog(context.gl, source);
    // A failed compile is parsed even with an empty log, because parseDriverLog then supplies the
    // error. A successful one with a blank log has nothing to tell.
    return { diagnostics: failed || log.trim() ? parseDriverLog(log, failed, lines) : [] };
  } catch (error) {
    const text = messageOf(error);
    return notCompiled(`the validator failed (${text})`, text);
  }
}

/**
 * Throws when the context can't give an answer, and `compile` turns that into "not compiled"
 * instead of a failed shader.
 */
function compileLog(gl: WebGL2RenderingContext, source: string): { failed: boolean; log: string } {
  const shader = gl.createShader(gl.FRAGMENT_SHADER);
  if (!shader) throw new Error('no shader object could be created');
  try {
    gl.shaderSource(shader, source);
    gl.compileShader(shader);
    const failed = !gl.getShaderParameter(shader, gl.COMPILE_STATUS);
    const log = gl.getShaderInfoLog(shader) ?? '';
    // A lost context answers "failed" for every shader, which says nothing about this one.
    if (gl.isContextLost()) throw new Error('the WebGL2 context was lost');
    return { failed, log };
  } finally {
    // Runs on the throwing paths too; the context outlives this call, so shaders left behind would
    // pile up in it.
    gl.deleteShader(shader);
  }
}
