import { pluralize } from '../../base/pluralize';
import type { ShaderResource } from '../draft/shaderDraft';
import { glslIdentifiers } from '../header/glslText';
import type { GlslDiagnostic } from '../validate/glslDiagnostic';
import { validateAsShipped } from '../validate/validateAsShipped';
import {
  type EditedShader,
  includesHeader,
  isVertexShader,
  shippedHeaderRequest,
} from './editedShader';
import { fixForSymbol, headerGatedFunctions, shippedHeader } from './headerGatedFunctions';

export interface ShaderProblem {
  /** In the author's file, from 1. */
  readonly line?: number;
  readonly severity: 'error' | 'warning';
  readonly message: string;
  /** Switching this on would bring what is missing. */
  readonly resource?: ShaderResource;
}

export interface ShaderCheckResult {
  /** Nothing speaks against saving the text. */
  readonly ok: boolean;
  /** By line; those without one first. */
  readonly problems: readonly ShaderProblem[];
  /** "Compiled", "Checked" or how many errors there are. */
  readonly label: string;
  readonly compiled: boolean;
  /** What was looked at, and what was not. */
  readonly footnote: string;
}

/** Checks the shader that the package would hold, in terms of the author's own text. */
export function checkShaderDraft(shader: EditedShader): ShaderCheckResult {
  if (isVertexShader(shader)) {
    return {
      ok: true,
      problems: [],
      label: 'Checked',
      compiled: false,
      footnote:
        'Not compiled — this is a vertex shader, and Studio compiles fragment shaders only.',
    };
  }
  const request = shippedHeaderRequest(shader);
  const { diagnostics, compiled, unavailable } = validateAsShipped(shader.text, request);
  const missing = diagnostics.length > 0 ? findMissingFunctions(shader) : [];
  const problems = diagnostics.map((diagnostic) => rewriteDiagnostic(diagnostic, shader, missing));
  if (!compiled) problems.push(...declaredSymbolCheck(shader));
  problems.sort((a, b) => (a.line ?? 0) - (b.line ?? 0));
  const errors = problems.filter(({ severity }) => severity === 'error').length;
  return {
    ok: errors === 0,
    problems,
    label: errors > 0 ? pluralize(errors, 'error') : compiled ? 'Compiled' : 'Checked',
    compiled,
    footnote: compiled
      ? 'Compiled against this machine’s GL, plus the Adreno precheck the SDK runs before every driver compile.'
      : `Not compiled${unavailable ? ` — ${unavailable}` : ''}. Studio’s static checks only: the Adreno precheck and the declared-symbol check.`,
  };
}

function rewriteDiagnostic(
  diagnostic: GlslDiagnostic,
  shader: EditedShader,
  missing: readonly MissingFunction[],
): ShaderProblem {
  const { line, severity, origin, symbol } = diagnostic;
  const message = explain(diagnostic, shader, missing);
  const isElsewhere = origin === 'header' && !/generated header/i.test(message);
  return {
    line: line ?? undefined,
    severity,
    message: isElsewhere ? `${message} (in Studio’s generated header, not your file)` : message,
    resource: fixForSymbol(symbol, shader),
  };
}

function explain(
  diagnostic: GlslDiagnostic,
  shader: EditedShader,
  missing: readonly MissingFunction[],
): string {
  const { origin, symbol, raw, message } = diagnostic;
  // Drivers blame the arguments of a function that isn't there at all.
  const called = missing.find(({ name }) => origin === 'author' && name === symbol);
  if (called) return undeclaredMessage(called);
  const repeated = /redefin/i.test(raw) ? headerNameIn(diagnostic, shader) : undefined;
  return repeated
    ? `‘${repeated}’ comes with the generated header. Leave this declaration out, or give it another name.`
    : message;
}

/** The name that the author's line declares a second time; drivers tell what it stands for instead. */
function headerNameIn({ line, symbol }: GlslDiagnostic, shader: EditedShader): string | undefined {
  if (line === null || !symbol || !includesHeader(shader)) return undefined;
  const written = glslIdentifiers(shader.text.split('\n')[line - 1] ?? '');
  const { symbols } = shippedHeader(shader);
  const known = symbols.find((each) => [each.symbol, ...each.backedBy].includes(symbol));
  if (!known) return undefined;
  return written.has(known.symbol) ? known.symbol : symbol;
}

/** Stands in for the compiler: calls of functions that the header leaves out. */
export function declaredSymbolCheck(shader: EditedShader): ShaderProblem[] {
  const lines = shader.text.split('\n').map((line) => (/^\s*\/\//.test(line) ? '' : line));
  return findMissingFunctions(shader).flatMap((missing) => {
    const call = new RegExp(`\\b${missing.name}\\s*\\(`);
    const place = lines.findIndex((line) => call.test(line));
    if (place < 0) return [];
    return [
      {
        line: place + 1,
        severity: 'error' as const,
        message: undeclaredMessage(missing),
        resource: fixForSymbol(missing.name, shader),
      },
    ];
  });
}

interface MissingFunction {
  readonly name: string;
  readonly reason: string;
}

/** What a header could declare, and neither this shader's nor its own text does. */
function findMissingFunctions(shader: EditedShader): readonly MissingFunction[] {
  if (!includesHeader(shader)) return [];
  const { symbols, omitted } = shippedHeader(shader);
  const declared = new Set(symbols.map(({ symbol }) => symbol));
  const isMask = shader.entry.attach === 'mask';
  const gated = headerGatedFunctions.map(({ name, words }) => {
    const reason = isMask
      ? `A shader on the face mask can’t read ${words}.`
      : `The generated header only writes it when this pass reads ${words}.`;
    return [name, reason] as const;
  });
  // Nothing that can be turned on brings these here, and the header knows why.
  const impossible = omitted
    .filter(({ reason }) => reason !== 'not-requested')
    .map(({ symbol, detail }) => [symbol, detail] as const);
  return Array.from(new Map([...gated, ...impossible]), ([name, reason]) => ({
    name,
    reason,
  })).filter(({ name }) => !declared.has(name) && !defines(shader.text, name));
}

const undeclaredMessage = ({ name, reason }: MissingFunction) =>
  `‘${name}’ isn’t declared. ${reason}`;

const defines = (text: string, name: string) =>
  new RegExp(`\\b(?:bool|int|float|vec[234]|mat4)\\s+${name}\\s*\\(`).test(text);
