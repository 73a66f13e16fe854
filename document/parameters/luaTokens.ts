import { blanked } from '../../shader/header/glslText';

/** A comment or a string literal of a Lua source; the offsets include its marks. */
export interface LuaToken {
  readonly kind: 'comment' | 'string';
  readonly start: number;
  readonly end: number;
}

const opening = /--(?:\[(=*)\[)?|["']|\[(=*)\[/g;
const restOfString: Readonly<Record<string, RegExp>> = {
  '"': /(?:\\[\s\S]|[^\\\n"])*"?/y,
  "'": /(?:\\[\s\S]|[^\\\n'])*'?/y,
};

/**
 * Everything in a Lua source that isn't code, in order. Literals in long brackets count only when
 * asked for; otherwise what stands in them is read as code.
 */
export function scanLua(source: string, { longStrings = false } = {}): LuaToken[] {
  const tokens: LuaToken[] = [];
  opening.lastIndex = 0;
  for (let match = opening.exec(source); match; match = opening.exec(source)) {
    const { 0: mark, 1: commentLevel, 2: stringLevel, index: start } = match;
    if (stringLevel !== undefined && !longStrings) {
      opening.lastIndex = start + 1;
      continue;
    }
    const level = commentLevel ?? stringLevel;
    const end =
      level === undefined
        ? endOfShort(source, mark, opening.lastIndex)
        : endAfter(source, `]${level}]`, opening.lastIndex);
    tokens.push({ kind: mark.startsWith('--') ? 'comment' : 'string', start, end });
    opening.lastIndex = end;
  }
  return tokens;
}

/** Replaces the tokens of these kinds by blanks; length and line breaks stay. */
export function blankLuaTokens(
  source: string,
  tokens: readonly LuaToken[],
  kinds: readonly LuaToken['kind'][],
): string {
  let text = '';
  let position = 0;
  for (const { kind, start, end } of tokens) {
    if (!kinds.includes(kind)) continue;
    text += source.slice(position, start);
    text += blanked(source.slice(start, end));
    position = end;
  }
  return text + source.slice(position);
}

function endOfShort(source: string, mark: string, from: number): number {
  const rest = restOfString[mark];
  if (!rest) {
    const lineEnd = source.indexOf('\n', from);
    return lineEnd < 0 ? source.length : lineEnd;
  }
  rest.lastIndex = from;
  rest.exec(source);
  return rest.lastIndex;
}

function endAfter(source: string, close: string, from: number): number {
  const at = source.indexOf(close, from);
  return at < 0 ? source.length : at + close.length;
}
