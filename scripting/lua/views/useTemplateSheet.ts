/*
 * Keeps the choices made in the template sheet and derives the rest from the project on each
 * render. Only the template, the typed values and the chosen script are state, so needs, defaults
 * and clashes follow changes to the project while the sheet is open.
 */
import { useMemo, useState } from 'react';
import type { ScriptFile } from '../../../document/parameters/parameterUse';
import { lineNumberAt } from '../../../document/parameters/sourceText';
import { textFilesOf } from '../../../document/parameters/textFiles';
import { findGameScript } from '../../../document/rules/gameScript';
import { useProjectStore } from '../../../document/store/projectStore';
import { useScriptEditorRequest } from '../../editor/scriptEditorRequest';
import { appendLuaText, findCallbackCollisions } from '../appendLuaText';
import { fillLuaTemplate } from '../fillLuaTemplate';
import { type LuaTemplate, luaTemplates, type SlotValues } from '../luaTemplates';
import { checkRecipeNeeds, defaultRecipeValues, describeRecipeNeed } from '../recipeNeeds';

/**
 * One shared list, because a fresh [] on each read would count as a change and defeat the memo on
 * scripts.
 */
const noAssets: readonly never[] = [];

/** What an open template sheet holds, and what follows from the project as it is now. */
export function useTemplateSheet() {
  const manifest = useProjectStore(({ project }) => project?.manifest ?? null);
  const assets = useProjectStore(({ project }) => project?.assets ?? noAssets);
  const scripts = useMemo(() => textFilesOf(assets, 'script'), [assets]);
  const [templateId, selectTemplate] = useState(luaTemplates[0]!.id);
  // Keyed by template id, then slot, so switching templates and coming back keeps what was typed.
  const [typed, setTyped] = useState<Readonly<Record<string, SlotValues>>>({});
  const [scriptId, chooseScript] = useState<string | null>(null);

  const template = luaTemplates.find(({ id }) => id === templateId)!;
  const main = manifest ? findGameScript(manifest, scripts) : undefined;
  // A chosen script that no longer exists gives way to the game's main script, then to the first
  // one.
  const target = scripts.find(({ id }) => id === scriptId) ?? main ?? scripts[0];
  const needs = checkRecipeNeeds(template, manifest);
  const missing = needs.filter(({ met }) => !met);
  // Typed values win over defaults, even an empty text: clearing the HUD label leaves it empty and
  // doesn't bring back SCORE.
  const valuesOf = ({ id, ...rest }: LuaTemplate): SlotValues => ({
    ...defaultRecipeValues({ id, ...rest }, manifest),
    ...typed[id],
  });

  return {
    manifest,
    scripts,
    main,
    template,
    selectTemplate,
    needs,
    missing,
    values: valuesOf(template),
    setValue: (slot: string, value: string) =>
      setTyped({ ...typed, [templateId]: { ...typed[templateId], [slot]: value } }),
    target,
    chooseScript,
    collisions: target ? findCallbackCollisions(template, target.text) : [],
    blockReason: blockReason(
      target,
      missing.map(({ need }) => describeRecipeNeed(need)),
    ),
    /** Adds the code to the end of the script and shows it there. */
    write: () => {
      if (!target) return;
      const code = fillLuaTemplate(template, valuesOf(template));
      const text = appendLuaText(target.text, code);
      useProjectStore.getState().setAssetText(target.id, text);
      // Counts back from the end, which relies on the code being the tail of the text: with 120
      // characters and 50 of code, it looks up the line at offset 70.
      const line = lineNumberAt(text, text.length - code.length);
      useScriptEditorRequest.getState().openEditor(target.id, line);
    },
  };
}

function blockReason(
  target: ScriptFile | undefined,
  missing: readonly string[],
): string | undefined {
  // A missing script is reported before unmet needs. Undefined means that writing may go ahead.
  if (!target)
    return 'No script to write into. Add one with + beside Scripts in the Code tab, under Everything.';
  return missing.length > 0 ? `Missing: ${missing.join('; ')}.` : undefined;
}
