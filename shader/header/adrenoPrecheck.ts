import { blankGlslComments } from './glslText';

export const adrenoRuleId = 'adreno_const_array_double_indirection';

export type AdrenoPrecheck =
  | { readonly safe: true }
  | {
      readonly safe: false;
      readonly reason: string;
      readonly symbol: string;
      readonly line: number;
      readonly column: number;
    };

/**
 * A constant array whose element indexes another array crashes the Adreno compiler on Android
 * phones, where no error can be caught. Finds that shape in the text.
 */
export function adrenoPrecheck(source: string): AdrenoPrecheck {
  const code = blankGlslComments(source);
  for (const symbol of constArrayNames(code)) {
    for (const { index } of code.matchAll(new RegExp(`\\b${symbol}\\b(?=\\s*\\[)`, 'g'))) {
      if (!standsInArrayIndex(code, index)) continue;
      const before = code.slice(0, index);
      return {
        safe: false,
        reason: `const array '${symbol}' is used as an index into another array (double indirection); this crashes the Adreno shader compiler inside glCompileShader`,
        symbol,
        line: before.split('\n').length,
        column: index - before.lastIndexOf('\n'),
      };
    }
  }
  return { safe: true };
}

/** `const int order[3] = int[3](…)`, or the same with the length after the type. */
function constArrayNames(code: string): string[] {
  const names: string[] = [];
  for (const [, declaration = ''] of code.matchAll(/\bconst\b(?=([^;]*);)/g)) {
    const equals = declaration.indexOf('=');
    if (equals < 0 || !/\[[^\]]*\]\(/.test(declaration.slice(equals))) continue;
    const head = /(\w+)\s*\[[^\]]*\]\s*(\w+)?/.exec(declaration.slice(0, equals));
    const name = head?.[2] ?? head?.[1];
    if (name && !/^\d/.test(name)) names.push(name);
  }
  return names;
}

/** Walks outward through the brackets around an offset, up to the statement's start. */
function standsInArrayIndex(code: string, offset: number): boolean {
  let depth = 0;
  for (let at = offset - 1; at >= 0; at--) {
    const character = code[at]!;
    if (character === ']') depth--;
    else if (character === '[') {
      depth++;
      if (depth > 0 && endsWithIdentifier(code, at)) return true;
    } else if (';{}'.includes(character)) return false;
  }
  return false;
}

function endsWithIdentifier(code: string, end: number): boolean {
  let at = end - 1;
  while (at >= 0 && /\s/.test(code[at]!)) at--;
  return at >= 0 && /\w/.test(code[at]!);
}
