import type { DiagnosticOrigin } from './glslDiagnostic';

/** What ties the lines of a full shader to the author's file. */
export interface LineSource {
  /** Header lines in front of the author's text. */
  readonly headerLineCount?: number;
  /** The author's line for a line of the full shader; nothing for a line of the header. */
  readonly lineMap?: (line: number) => number | null | undefined;
}

export interface AuthorLine {
  readonly line: number | null;
  readonly origin: DiagnosticOrigin;
}

/** Finds the author's line for a line of the full shader. */
export function mapDiagnosticLine(
  generatedLine: number | null | undefined,
  { headerLineCount = 0, lineMap }: LineSource,
): AuthorLine {
  if (generatedLine == null || !Number.isFinite(generatedLine) || generatedLine < 1) {
    return { line: null, origin: 'unknown' };
  }
  const line = lineMap ? mappedLine(lineMap, generatedLine) : generatedLine - headerLineCount;
  return line >= 1
    ? { line: Math.floor(line), origin: 'author' }
    : { line: null, origin: 'header' };
}

function mappedLine(lineMap: NonNullable<LineSource['lineMap']>, generatedLine: number): number {
  try {
    const line = lineMap(generatedLine);
    return Number.isFinite(line) ? line! : 0;
  } catch {
    return 0;
  }
}
