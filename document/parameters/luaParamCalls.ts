import { applyTextEdits, blankComments } from './sourceText';

/** A script's call that sets a parameter; the offsets are those of its first argument. */
export interface LuaParamCall {
  readonly start: number;
  readonly end: number;
  /** Missing when the argument is anything but one literal text. */
  readonly name?: string;
  /** The argument as written. */
  readonly raw: string;
}

const setCall = /\bkelvra\.render\.(?:setFloat|setInt|setBool|setText)\s*\(\s*/g;

export function scanLuaParamCalls(source: string): LuaParamCall[] {
  const code = blankComments(source, 'lua');
  return [...code.matchAll(setCall)].map(({ 0: prefix, index }) =>
    readArgument(source, code, index + prefix.length),
  );
}

function readArgument(source: string, code: string, start: number): LuaParamCall {
  const literal = /(["'])((?:\\[\s\S]|(?!\1)[^\\\n])*)(\1?)/y;
  literal.lastIndex = start;
  const match = literal.exec(code);
  const end = match ? literal.lastIndex : start;
  if (match && !match[3]) return { start, end, raw: source.slice(start, end) };
  // With more behind the text, as in "lane" .. i, the name is only known when the script runs.
  const argumentEnd = /\s*(?:[,)]|$)/y;
  argumentEnd.lastIndex = end;
  if (match && argumentEnd.test(code)) {
    const name = match[2]!.replace(/\\([\s\S])/g, '$1');
    return { start, end, name, raw: source.slice(start, end) };
  }
  const stop = expressionEnd(code, end);
  return { start, end: stop, raw: source.slice(start, stop).trim() };
}

function expressionEnd(code: string, start: number): number {
  let depth = 0;
  for (let offset = start; offset < code.length; offset += 1) {
    const character = code[offset]!;
    if (character === '\n' || (depth === 0 && ',)'.includes(character))) return offset;
    if (character === '(') depth += 1;
    if (character === ')') depth -= 1;
  }
  return code.length;
}

export function renameLuaParamLiterals(source: string, from: string, to: string): string {
  const edits = scanLuaParamCalls(source)
    .filter(({ name }) => name === from)
    .map(({ start, end, raw }) => {
      const quote = raw.startsWith("'") ? "'" : '"';
      return { start, end, value: `${quote}${to}${quote}` };
    });
  return applyTextEdits(source, edits);
}
