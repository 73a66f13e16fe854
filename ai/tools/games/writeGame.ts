/*
 * Puts a Lua game into the open project and makes a project first if there is none. The script is
 * parsed and linted before it is installed; then come the script asset, the game type, text layers
 * for the slots it writes, and a note. Loading the parser and the font takes time, so the opening
 * noted at the start is compared again before the script goes in.
 */
import { type JsonObject, stringOr } from '../../../base/json';
import type { AiToolResult } from '../../../bridge/aiRecords';
import { addManifestAssetEntry } from '../../../document/manifest/assetEntries';
import { textFilesOf } from '../../../document/parameters/textFiles';
import { findGameScript } from '../../../document/rules/gameScript';
import { currentOpening } from '../../../document/session/openProject';
import { editManifest } from '../../../document/store/editManifest';
import { continueUndoStep, useProjectStore } from '../../../document/store/projectStore';
import { addHudTextLayers } from '../../../import/add-layer/addHudTextLayers';
import { newMainScript } from '../../../import/add-layer/addScript';
import { fontForNewText } from '../../../import/assets/fonts';
import { findHudTextSlots } from '../../../scripting/lua/findHudTextSlots';
import { lintLuaGameScript } from '../../../scripting/lua/lintLuaGameScript';
import { loadLuaParser } from '../../../scripting/lua/luaSyntax';
import { writeAiNote } from '../aiNotes';
import { findingText } from '../findingText';
import { findRunningScript } from '../gameScript';
import { openProject, otherProject } from '../openFilter';
import { ensureProject } from '../projects/projectTools';
import { textIn } from '../toolArguments';
import { defaultBlinkGame } from './blinkGame';

/** Anything shorter is no game: models send an empty text when they mean none. */
const minScriptLength = 20;

export async function writeGame(args: JsonObject): Promise<AiToolResult> {
  if (!(await ensureProject(stringOr(args.title, 'Game')))) {
    return { error: 'Could not create a project to host the game.' };
  }
  // Noted only after ensureProject, which may itself have opened the project.
  const opening = currentOpening();
  const title = textIn(args.title) ?? 'Game';
  const lua = stringOr(args.lua);
  // The trimmed length has to exceed the limit: 21 characters are taken as written, 20 still give
  // the built-in game.
  const script = lua.trim().length > minScriptLength ? lua : defaultBlinkGame(title);
  const parse = await loadLuaParser();
  // The built-in game passes the same checks. Findings below the severity of an error don't stop
  // the call and are returned as warnings.
  const findings = [...parse(script), ...lintLuaGameScript(script)];
  const errors = findings.filter(({ severity }) => severity === 'error');
  if (errors.length > 0) {
    return {
      error: 'The Lua has errors — fix them and call write_game again.',
      diagnostics: errors.map(findingText),
    };
  }
  const before = openProject();
  await fontForNewText();
  if (currentOpening() !== opening) return otherProject;
  // The step is continued only if loading the font changed the project; otherwise there is no font
  // edit for the script to join.
  if (openProject() !== before) continueUndoStep();
  installScript(script);
  useProjectStore.getState().setManifestType('game');
  continueUndoStep();
  const textSlots = findHudTextSlots(script).map(({ slot }) => slot);
  // The game is already installed here, so a failure to add text layers counts as 0 layers and not
  // as a failed call.
  const textLayers = await addHudTextLayers(textSlots).catch(() => 0);
  if (currentOpening() === opening) writeAiNote('game script', args.summary);
  return { ok: true, game: title, textSlots, textLayers, warnings: findings.map(findingText) };
}

/** Makes it the script that runs: a second one beside it would never be heard of. */
function installScript(text: string): void {
  const project = openProject()!;
  const { addAsset, setAssetText } = useProjectStore.getState();
  const present = findRunningScript(project);
  if (present) setAssetText(present.id, text);
  const script = present ?? newMainScript(text);
  if (!present) addAsset(script);
  // The project is the one read before the edits, so this asks whether the manifest already led to
  // a script. If not, an entry is added, for a script that was present as well as for a new one.
  const isNamed = findGameScript(project.manifest, textFilesOf(project.assets, 'script'));
  if (!isNamed) editManifest((manifest) => addManifestAssetEntry(manifest, script));
}
