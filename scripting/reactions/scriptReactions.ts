/*
 * Lists the runtime events that the project's Lua files handle, one entry for each pair of file
 * and event, and says why a handler would not run. The game's main script is looked up once and
 * passed down, since both the pointer and the health of an entry depend on whether its file is
 * that script. A game whose script can't be found gets an extra entry at the front. Handlers are
 * found by function name alone, so a function counts as a handler when its name is a key of
 * scriptEventTriggers.
 */
import { asObject, isObject, stringOr } from '../../base/json';
import { fileBaseName } from '../../base/paths';
import type { FilterManifest, ManifestPointer } from '../../document/filterManifest';
import { isGame } from '../../document/manifest/gameType';
import type { ScriptFile } from '../../document/parameters/parameterUse';
import { isLuaFile } from '../../document/parameters/textFiles';
import { findGameScript, gameScriptPath } from '../../document/rules/gameScript';
import { definedFunctions } from '../lua/luaSource';
import { healthOf, type ReactionContext, type ReactionEntry } from './reactionEntry';

/** What the runtime calls a script for, in the order it is listed. */
export const scriptEventTriggers: ReadonlyMap<string, string> = new Map([
  ['onStart', 'The filter starts'],
  ['onUpdate', 'Every simulation step'],
  ['onRender', 'Every camera frame'],
  ['onTap', 'Tap'],
  ['onInput', 'The app sends an input'],
  ['onCollision', 'Two bodies collide'],
  ['onFaceFound', 'A face appears'],
  ['onFaceLost', 'Face tracking is lost'],
  ['onPause', 'The app goes to the background'],
  ['onResume', 'The app comes back'],
  ['onRestart', 'The app restarts the game'],
]);

/** The engine refuses a longer script. */
const longestScriptBytes = 512 * 1024;

/** Events that a script handles. */
export function collectScriptReactions(
  manifest: FilterManifest,
  { files }: ReactionContext,
): ReactionEntry[] {
  // Lua files other than the main script are kept too: their handlers are listed with the reason
  // they don't run.
  const scripts = files.filter(isLuaFile);
  const main = findGameScript(manifest, scripts);
  const missing = isGame(manifest) && !main ? [missingScript(manifest)] : [];
  const handled = scripts.flatMap((file) => {
    const functions = definedFunctions(file.text);
    // Going through the map's keys gives the listing order. A file that defines onTap above
    // onStart is still listed with onStart first.
    return [...scriptEventTriggers.keys()]
      .filter((event) => functions.has(event))
      .map((event) => scriptEntry(manifest, main, file, event, functions.get(event)));
  });
  return [...missing, ...handled];
}

/**
 * The path and the event together make the id, so the same event handled in two files gives two
 * separate entries. Only the main script gets a manifest pointer, because the manifest doesn't
 * name the others.
 */
function scriptEntry(
  manifest: FilterManifest,
  main: ScriptFile | undefined,
  file: ScriptFile,
  event: string,
  line: number | undefined,
): ReactionEntry {
  const name = fileBaseName(file.path);
  return {
    id: `script:${file.path}:${event}`,
    kind: 'script',
    trigger: scriptEventTriggers.get(event)!,
    effect: `Handled in ${name}`,
    detail: `${event}()`,
    owner: {
      route: 'script',
      path: file === main ? scriptPointer(manifest) : '',
      ref: file.id,
      label: name,
      file: file.path,
      line,
    },
    health: healthOf(scriptProblem(manifest, main, file, event)),
    automatic: false,
    notes: [],
  };
}

function scriptProblem(
  manifest: FilterManifest,
  main: ScriptFile | undefined,
  file: ScriptFile,
  event: string,
): string | undefined {
  // The checks run from the widest cause to the narrowest and the first match is the one reported.
  // A second Lua file in a package that isn't a game is told about the package type, since
  // becoming the main script would not make it run.
  if (!isGame(manifest)) {
    return 'This package is not a game, and GameRuntime::Create is only ever called for type: "game". The Lua ships inside the package and never executes.';
  }
  if (file !== main) {
    // Without a main script there is no path to show, so the message names the path where the
    // game's script is expected.
    const running = main?.path ?? gameScriptPath(manifest);
    return `Only ${running} is loaded. Nothing runs ${file.path} — the sandbox has no require, so a second Lua file is a file that ships and never executes.`;
  }
  if (isTooLong(file.text)) {
    return 'This script is over 512 KiB, which GameRuntime::Create refuses. The package does not load.';
  }
  const needsFace = event === 'onFaceFound' || event === 'onFaceLost';
  // Only the value true counts as on; a missing metadata block or a missing flag is treated as
  // off. Past this point the function returns undefined, which means no problem.
  if (needsFace && manifest.metadata?.faceTrackingRequired !== true) {
    return 'Face tracking is off, so the runtime never sees a face and this transition never happens. Any reaction to the face that you make with “Add reaction” turns it on.';
  }
}

/**
 * A script of exactly 512 KiB passes. The limit is 524,288 bytes, and a third of it is about
 * 174,762.7, so a text of 174,762 UTF-16 units takes at most 524,286 bytes and is never encoded. A
 * text of 300,000 ASCII characters is encoded, comes to 300,000 bytes and passes as well.
 */
function isTooLong(text: string): boolean {
  // A character takes up to three bytes, so most scripts need no counting.
  return (
    text.length > longestScriptBytes / 3 &&
    new TextEncoder().encode(text).length > longestScriptBytes
  );
}

/**
 * Stands in the list for a script that isn't there, so it has no file id or line to lead to. Its
 * owner points at the manifest instead.
 */
function missingScript(manifest: FilterManifest): ReactionEntry {
  const path = gameScriptPath(manifest);
  const name = fileBaseName(path);
  return {
    id: 'script:missing',
    kind: 'script',
    trigger: 'Nothing',
    effect: `${path} is missing`,
    owner: { route: 'script', path: scriptPointer(manifest), label: name, file: path },
    health: healthOf(
      `This package is a game and names ${path} as its script, but no such file is in it. GameRuntime::Create fails, and the package does not load at all.`,
    ),
    automatic: false,
    notes: [],
  };
}

function scriptPointer({ game }: FilterManifest): ManifestPointer {
  // Goes as deep as the manifest allows: to the script member when it names a file, to the game
  // block when it doesn't, and to an empty pointer when there is no game block.
  if (!isObject(game)) return '';
  return stringOr(asObject(game).script) ? '/game/script' : '/game';
}
