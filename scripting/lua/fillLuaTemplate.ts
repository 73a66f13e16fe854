import { blankLuaTokens, scanLua } from '../../document/parameters/luaTokens';
import {
  type LuaTemplate,
  needFallback,
  needSlot,
  type SlotValues,
  slottedNeeds,
} from './luaTemplates';

const slotMark = /\$\{([A-Za-z]\w*)\}/g;

/** The template's code with its blanks filled; what isn't given takes the need's own text. */
export function fillLuaTemplate(template: LuaTemplate, given: SlotValues = {}): string {
  const values = new Map(Object.entries(given));
  for (const need of slottedNeeds(template)) {
    const slot = needSlot(need)!;
    values.set(slot, values.get(slot) ?? needFallback(need));
  }
  const source = `${template.lua.join('\n')}\n`;
  // Whatever is neither comment nor text is code, where no value may stand.
  const comments = blankLuaTokens(source, scanLua(source), ['comment']);
  return source.replace(slotMark, (mark, slot: string, offset: number) => {
    const value = values.get(slot);
    if (value === undefined) return mark;
    return comments[offset] === ' ' ? inComment(value) : inString(value);
  });
}

/** A line break would end the comment, and run the rest as code. */
function inComment(value: string): string {
  return value.replace(/\s+/g, ' ');
}

function inString(value: string): string {
  return value
    .replace(/[\\"]/g, '\\$&')
    .replaceAll('\n', '\\n')
    .replaceAll('\r', '\\r')
    .replaceAll('\0', '\\0');
}

export interface LuaPreview {
  readonly lines: readonly string[];
  /** More lines would have followed. */
  readonly truncated: boolean;
}

/** The beginning of the code proper, without blank lines. */
export function previewLuaTemplate(
  template: LuaTemplate,
  values: SlotValues = {},
  atMost = 4,
): LuaPreview {
  const lines = fillLuaTemplate(template, values).split('\n');
  const first = lines.findIndex((line) => /^function\s/.test(line));
  const [head = '', ...rest] = lines.slice(Math.max(first, 0));
  const shown = [head, ...rest.filter((line) => line.trim() !== '')];
  return { lines: shown.slice(0, atMost), truncated: shown.length > atMost };
}
