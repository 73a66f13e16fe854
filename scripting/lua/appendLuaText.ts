import { definedFunctions } from './luaSource';
import type { LuaTemplate } from './luaTemplates';

/** Puts an addition at the end of a script, after one blank line. */
export function appendLuaText(script: string, addition: string): string {
  const kept = script.trimEnd();
  return kept === '' ? addition : `${kept}\n\n${addition}`;
}

export function luaTemplateFunctionNames({ lua }: LuaTemplate): string[] {
  return [...definedFunctions(lua.join('\n')).keys()];
}

/** Functions of the template that the script has, too: Lua would keep only the later ones. */
export function findCallbackCollisions(template: LuaTemplate, script: string): string[] {
  const taken = definedFunctions(script);
  return luaTemplateFunctionNames(template).filter((name) => taken.has(name));
}
