import { blankLuaTokens, scanLua } from '../../document/parameters/luaTokens';
import { lineNumberAt } from '../../document/parameters/sourceText';
import type { ScriptLanguage } from '../../workbench/code-editor/codeView';

const languages: ReadonlyMap<string, ScriptLanguage> = new Map([
  ['lua', 'lua'],
  ['frag', 'glsl'],
  ['vert', 'glsl'],
  ['glsl', 'glsl'],
  ['fsh', 'glsl'],
  ['vsh', 'glsl'],
]);

export function scriptLanguageOf(fileName: string): ScriptLanguage {
  const extension = fileName.slice(fileName.lastIndexOf('.') + 1).toLowerCase();
  return languages.get(extension) ?? 'plain';
}

/**
 * Leaves only code, each character in its place. Literals in long brackets are read as code, so that
 * a call written in one is checked, too.
 */
export function blankLuaCommentsAndStrings(source: string, keepStrings = false): string {
  return blankLuaTokens(source, scanLua(source), keepStrings ? ['comment'] : ['comment', 'string']);
}

/** The global functions that lines of a script define, with their lines, counted from 1. */
export function definedFunctions(script: string): Map<string, number> {
  const definition = /^[ \t]*function\s+([A-Za-z_]\w*)\s*\(/gm;
  return new Map(
    Array.from(script.matchAll(definition), ({ 1: name, index }) => [
      name!,
      lineNumberAt(script, index),
    ]),
  );
}
