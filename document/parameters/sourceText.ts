import { blanked, blankGlslComments } from '../../shader/header/glslText';
import { blankLuaTokens, scanLua } from './luaTokens';

export interface TextEdit {
  readonly start: number;
  readonly end: number;
  readonly value: string;
}

/** Comments become spaces; offsets and line numbers stay. */
export function blankComments(source: string, language: 'lua' | 'glsl'): string {
  if (language === 'glsl') return blankGlslComments(source);
  return blankLuaTokens(source, scanLua(source, { longStrings: true }), ['comment']);
}

/** A shader without comments and the members of its structs, which are no variables. */
export function shaderCode(source: string): string {
  return blankGlslComments(source).replace(
    /(\bstruct\b[^{;]*\{)([^}]*)/g,
    (_, head: string, members: string) => head + blanked(members),
  );
}

/** Where a shader uses the name as a variable: `uv.x` has nothing to do with a parameter `x`. */
export function findIdentifierOffsets(
  source: string,
  name: string,
  code = shaderCode(source),
): number[] {
  if (!/^\w+$/.test(name) || !code.includes(name)) return [];
  const pattern = new RegExp(`(?<!\\w)(?<!\\.\\s*)${name}(?!\\w)`, 'g');
  return [...code.matchAll(pattern)].map(({ index }) => index);
}

export function renameIdentifier(source: string, from: string, to: string): string {
  const edits = findIdentifierOffsets(source, from).map((start) => ({
    start,
    end: start + from.length,
    value: to,
  }));
  return applyTextEdits(source, edits);
}

/** The edits must not overlap. */
export function applyTextEdits(text: string, edits: readonly TextEdit[]): string {
  let edited = '';
  let position = 0;
  for (const { start, end, value } of edits.toSorted((a, b) => a.start - b.start)) {
    edited += text.slice(position, start) + value;
    position = end;
  }
  return edited + text.slice(position);
}

/** Counts from 1. */
export function lineNumberAt(text: string, offset: number): number {
  return text.slice(0, offset).split('\n').length;
}
