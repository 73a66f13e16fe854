/*
 * Turns the text that a GLSL driver logs into findings that point at the author's own lines. The
 * log is cleaned and split, and each remaining line is tried against the known shapes; a match has
 * its line number mapped and its message reworded, and anything else is kept as unrecognised. A
 * failed compile ends up with at least one error, since callers judge a shader by severity.
 */
import { type LineSource, mapDiagnosticLine } from './diagnosticLine';
import type { DriverLogFormat, GlslDiagnostic } from './glslDiagnostic';

/**
 * A pattern must name the groups `severity`, `line` and `message`, which readLogLine reads without
 * a check; `column` may be absent.
 */
interface LogLineShape {
  readonly format: DriverLogFormat;
  readonly pattern: RegExp;
}

/** How the drivers word a finding. The first shape that fits a line holds. */
const logLineShapes: readonly LogLineShape[] = [
  {
    format: 'angle',
    pattern: /^\s*(?<severity>error|warning)\s*:\s*\d+\s*:\s*(?<line>\d+)\s*:\s*(?<message>.*)$/i,
  },
  {
    format: 'mesa',
    pattern:
      /^\s*\d+\s*:\s*(?<line>\d+)\s*\((?<column>\d+)\)\s*:\s*(?<severity>error|warning)\s*:\s*(?<message>.*)$/i,
  },
  {
    format: 'nvidia',
    pattern:
      /^\s*\d+\s*\((?<line>\d+)\)\s*:\s*(?<severity>error|warning)\b(?:\s*(?:C?\d+)?\s*:)?(?<message>.*)$/i,
  },
];

/**
 * Fits caret and tilde markers and, because of the star, empty lines too, so both drop out of the
 * log.
 */
const underline = /^[\s^~]*$/;

/** Turns a compiler's info log into findings about the author's file. */
export function parseDriverLog(
  log: string,
  compileFailed: boolean,
  lines: LineSource,
): GlslDiagnostic[] {
  // The NUL has to go first, or a log that is just a terminator would count as a line of text.
  // CRLF and a lone CR both become one line break.
  const text = log.replaceAll('\0', '').replace(/\r\n?/g, '\n');
  const diagnostics = text
    .split('\n')
    .map((line) => line.trimEnd())
    .filter((line) => !underline.test(line))
    .map((line) => readLogLine(line, lines) ?? unrecognised(line, line, compileFailed));

  // Without this, a failed compile with an empty log or with mere warnings would look like a
  // success to a caller that searches for errors.
  if (compileFailed && !diagnostics.some(({ severity }) => severity === 'error')) {
    const reason = text.trim()
      ? `the shader did not compile, and the driver's message was not in a recognised format: ${text.trim()}`
      : 'the shader did not compile, and the driver gave no reason';
    diagnostics.push(unrecognised(reason, text.trim(), true));
  }
  return diagnostics;
}

/**
 * Tries the shapes in order and gives null when none fits, which makes the caller fall back to
 * `unrecognised`.
 */
function readLogLine(raw: string, lines: LineSource): GlslDiagnostic | null {
  for (const { format, pattern } of logLineShapes) {
    const parts = pattern.exec(raw)?.groups;
    if (!parts) continue;
    const generatedLine = Number(parts.line);
    const { line, origin } = mapDiagnosticLine(generatedLine, lines);
    // The symbol is read from the driver's wording, before friendlyMessage replaces it.
    const symbol = quotedSymbol(parts.message!);
    const message = friendlyMessage(parts.message!.trim(), symbol);
    return {
      severity: parts.severity!.toLowerCase() === 'warning' ? 'warning' : 'error',
      line,
      column: line !== null && parts.column ? Number(parts.column) : null,
      message:
        origin === 'header' ? `${message} — in Studio's generated header, not your file` : message,
      raw,
      origin,
      source: 'driver',
      generatedLine,
      ...(symbol && { symbol }),
      format,
    };
  }
  return null;
}

/** A driver may chat about a shader that it accepted; only a failed compile makes that an error. */
function unrecognised(message: string, raw: string, compileFailed: boolean): GlslDiagnostic {
  // Searches the driver's own words, not `message`, which may be a sentence composed here around
  // them.
  const symbol = quotedSymbol(raw);
  return {
    severity: compileFailed ? 'error' : 'warning',
    line: null,
    column: null,
    message,
    raw,
    origin: 'unknown',
    source: 'driver',
    generatedLine: null,
    ...(symbol && { symbol }),
    format: 'unrecognised',
  };
}

/**
 * Finds the first quoted plain identifier: 'glow', `glow' as Mesa writes it, or "glow". A quoted
 * signature such as `mix(float)' gives undefined, because the bracket comes before the closing
 * quote.
 */
function quotedSymbol(message: string): string | undefined {
  const quoted = /['`]([A-Za-z_]\w*)'|"([A-Za-z_]\w*)"/.exec(message);
  return quoted?.[1] ?? quoted?.[2];
}

/** Functions of older shaders, as collections still have them, by their names today. */
const renamedFunctions: ReadonlyMap<string | undefined, string> = new Map([
  ['texture2D', 'texture'],
  ['textureCube', 'texture'],
  ['texture2DLod', 'textureLod'],
  ['texture2DLodEXT', 'textureLod'],
  ['textureCubeLodEXT', 'textureLod'],
]);

function friendlyMessage(message: string, symbol: string | undefined): string {
  // Comes before the test for undeclared names, so an undeclared 'texture2D' is answered with its
  // replacement `texture`. An undefined symbol finds no entry.
  const name = renamedFunctions.get(symbol);
  if (name) return `'${symbol}' is from an older GLSL: use ${name}(…)`;
  if (/undefined variable|\bundeclared\b/i.test(message)) {
    return symbol ? `'${symbol}' isn't declared` : message;
  }
  if (/syntax error/i.test(message)) return 'syntax error';
  // Needs a symbol to name; without one, the driver's message passes through with its signature
  // intact.
  if (symbol && /no matching (?:overloaded function|function for call)/i.test(message)) {
    return `no version of '${symbol}' takes these arguments`;
  }
  return message;
}
