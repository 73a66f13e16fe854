import { lineNumberAt } from '../../document/parameters/sourceText';
import { hudSlotByUiCall } from './luaRuntime';
import { blankLuaCommentsAndStrings } from './luaSource';

/** A text on screen that a script writes. */
export interface HudTextSlot {
  /** The parameter that a text layer shows as "$PARAM(…)". */
  readonly slot: string;
  /** The call that writes it. */
  readonly via: string;
  /** Line of the first such call; counts from 1. */
  readonly line: number;
}

const uiCall = /(?<!\w)kelvra\.ui\.(\w+)\s*\(/g;
const setTextCall = /(?<!\w)kelvra\.render\.setText\s*\(/g;
const quotedName = /\s*["']([^"']+)["']/y;

export function findHudTextSlots(source: string): HudTextSlot[] {
  const code = blankLuaCommentsAndStrings(source);
  const found = new Map<string, HudTextSlot>();
  const record = (slot: string | undefined, via: string, offset: number) => {
    if (slot === undefined || found.has(slot)) return;
    found.set(slot, { slot, via, line: lineNumberAt(source, offset) });
  };
  for (const { 1: name = '', index } of code.matchAll(uiCall)) {
    record(hudSlotByUiCall.get(name), `kelvra.ui.${name}()`, index);
  }
  for (const { 0: call, index } of code.matchAll(setTextCall)) {
    quotedName.lastIndex = index + call.length;
    record(quotedName.exec(source)?.[1], 'kelvra.render.setText()', index);
  }
  return [...found.values()];
}
