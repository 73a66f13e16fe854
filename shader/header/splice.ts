import { generateShaderHeader } from './generate';
import type { GeneratedHeader } from './generatedHeader';
import { blanked, declaredUniform, uniformStatements } from './glslText';
import type { HeaderRequest } from './headerRequest';

/** Finds a whole line that stands for the generated header. */
export const headerIncludePattern =
  /(?<![^\n])[ \t]*#include[ \t]+"kelvra_(?:generated|mask)\.glsl"[ \t]*\r?(?![^\n])/;

export interface SplicedShader {
  /** The full shader: header first, then the author's text. */
  readonly source: string;
  /** Header lines in front of the author's first line. */
  readonly lineOffset: number;
  readonly authorStartLine: number;
  readonly authorSource: string;
  readonly header: GeneratedHeader;
  /** From a line of `source` to the author's own; nothing for lines of the header. */
  readonly lineMap: (line: number) => number | undefined;
}

/** Puts a fresh header before the author's text, in place of its first include line. */
export function spliceGeneratedHeader(authorSource: string, request: HeaderRequest): SplicedShader {
  const header = generateShaderHeader({ ...request, source: request.source ?? authorSource });
  const lineOffset = header.lineCount;
  const lines = withoutRedeclarations(authorSource, header.source).split('\n');
  const marker = lines.findIndex((line) => headerIncludePattern.test(line));
  if (marker >= 0) lines.splice(marker, 1);
  return {
    source: header.source + lines.join('\n'),
    lineOffset,
    authorStartLine: lineOffset + 1,
    authorSource,
    header,
    lineMap(line) {
      const own = line - lineOffset;
      if (own < 1) return undefined;
      return marker >= 0 && own > marker ? own + 1 : own;
    },
  };
}

/** The shader as a package ships it: one without an include line brings all it needs itself. */
export function shaderAsShipped(
  authorSource: string,
  request: HeaderRequest,
): Omit<SplicedShader, 'header'> {
  if (headerIncludePattern.test(authorSource)) return spliceGeneratedHeader(authorSource, request);
  return {
    source: authorSource,
    lineOffset: 0,
    authorStartLine: 1,
    authorSource,
    lineMap: (line) => line,
  };
}

/**
 * GLSL refuses a second declaration of a uniform, and the header's readers need theirs first. The
 * author's equal ones turn blank; one of another type stays, for the compiler to point at.
 */
function withoutRedeclarations(authorSource: string, headerSource: string): string {
  const typeOf = new Map(
    uniformStatements(headerSource).map(({ type, names }) => {
      const uniform = declaredUniform(type, names);
      return [uniform.name, uniform.type];
    }),
  );
  let result = '';
  let copied = 0;
  for (const { start, end, type, names, namesStart } of uniformStatements(authorSource)) {
    const declarators = names.split(',');
    const kept = declarators.filter((declarator) => {
      const uniform = declaredUniform(type, declarator);
      return typeOf.get(uniform.name) !== uniform.type;
    });
    if (kept.length === declarators.length) continue;
    const statement = authorSource.slice(start, end);
    const rest = kept.map((declarator) => declarator.replace(/\s+/g, '')).join(', ');
    result += authorSource.slice(copied, start);
    result += kept.length
      ? `${authorSource.slice(start, namesStart)}${rest};${blanked(names).replace(/ /g, '')}`
      : blanked(statement);
    copied = end;
  }
  return result + authorSource.slice(copied);
}
