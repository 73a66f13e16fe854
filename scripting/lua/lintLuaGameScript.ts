/*
 * Judges the text of a Lua game script by patterns, without running it, and reports findings with
 * a message and mostly a line. Comments and strings are blanked once up front, and each rule is a
 * generator that searches the variant it needs. Blanking keeps each character in its place, so an
 * offset found in a blanked text gives the right line of the source. The rules on calls, callbacks
 * and the missing step need the script alone; those on textures and head-anchored models compare
 * it with the manifest.
 */
import { asObject, isObject } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { assetKeysOfType } from '../../document/manifest/assetKeys';
import { lineNumberAt } from '../../document/parameters/sourceText';
import { luaRuntimeApi, luaRuntimeCallbacks, luaRuntimeMembers } from './luaRuntime';
import { blankLuaCommentsAndStrings } from './luaSource';
import { isNearMiss } from './nearMiss';

export interface LuaLintIssue {
  readonly severity: 'error' | 'warning';
  /** Counts from 1; absent when the finding belongs to no line. */
  readonly line?: number;
  readonly message: string;
}

interface LuaScript {
  readonly source: string;
  /** Without comments and strings. */
  readonly code: string;
  /** Without comments. */
  readonly uncommented: string;
}

/** What would go wrong on the device, rule by rule. Without a manifest only the text is judged. */
export function lintLuaGameScript(source: string, manifest?: FilterManifest): LuaLintIssue[] {
  if (source.trim() === '') return [];
  const script: LuaScript = {
    source,
    code: blankLuaCommentsAndStrings(source),
    uncommented: blankLuaCommentsAndStrings(source, true),
  };
  return [
    ...unknownCalls(script),
    ...misspeltCallbacks(script),
    ...missingStep(script),
    ...(manifest
      ? [...unknownTextures(script, manifest), ...movedHeadModels(script, manifest)]
      : []),
  ];
}

function error({ source }: LuaScript, offset: number, message: string): LuaLintIssue {
  return { severity: 'error', line: lineNumberAt(source, offset), message };
}

function* unknownCalls(script: LuaScript): Generator<LuaLintIssue> {
  // The second name is optional, so a namespace taken as a value, as in local ui = kelvra.ui,
  // passes. The lookbehind keeps out longer names that merely end in kelvra.
  for (const match of script.code.matchAll(/(?<!\w)kelvra\.(\w+)(?:\.(\w+))?/g)) {
    const [, namespace = '', name] = match;
    if (luaRuntimeMembers.has(namespace)) continue;
    // Asks for an own key, since a plain lookup would also find inherited names such as
    // constructor.
    if (!Object.hasOwn(luaRuntimeApi, namespace)) {
      const meant = Object.keys(luaRuntimeApi).find((known) => isNearMiss(known, namespace));
      const hint = meant ? ` — did you mean kelvra.${meant}?` : '';
      yield error(script, match.index, `kelvra.${namespace} is not part of the API${hint}`);
      continue;
    }
    const functions = luaRuntimeApi[namespace]!;
    if (name === undefined || functions.includes(name)) continue;
    const meant = functions.find((known) => isNearMiss(known, name));
    const hint = meant ? ` — did you mean ${meant}?` : '';
    yield error(script, match.index, `kelvra.${namespace}.${name} does not exist${hint}`);
  }
}

function* misspeltCallbacks(script: LuaScript): Generator<LuaLintIssue> {
  // Local functions match as well, but M.onTab does not, as the name has to follow the keyword
  // directly.
  for (const match of script.code.matchAll(/(?<!\w)function\s+(on\w+)\s*\(/g)) {
    const name = match[1]!;
    if (luaRuntimeCallbacks.includes(name)) continue;
    const meant = luaRuntimeCallbacks.find((known) => isNearMiss(known, name));
    // A script may have helpers of its own that begin with "on"; a name is reported just when it
    // is close to a known callback.
    if (!meant) continue;
    const message = `${name}() is never called by the runtime — did you mean ${meant}()?`;
    yield error(script, match.index, message);
  }
}

function* missingStep({ code }: LuaScript): Generator<LuaLintIssue> {
  if (/(?<!\w)function\s+onUpdate\s*\(/.test(code)) return;
  const message = 'No onUpdate(dt) — the game will render but never simulate.';
  // Carries no line, as something missing has no place in the text.
  yield { severity: 'warning', message };
}

/** The texture may follow one plain argument, such as the sprite that takes it. */
const textureCall =
  /(?<!\w)kelvra\.(?:sprite\.(?:create|acquire|setAsset)|particles\.emit)\s*\(\s*(?:[A-Za-z_][\w.]*\s*,\s*)?["']([^"']+)["']/g;

function* unknownTextures(script: LuaScript, manifest: FilterManifest): Generator<LuaLintIssue> {
  const textures = assetKeysOfType(manifest, 'texture');
  // With no texture declared there is nothing to compare with, so the rule stays silent.
  if (textures.length === 0) return;
  const accepted = new Set(textures);
  // The texture names are strings, so this needs the text that still has them.
  for (const match of script.uncommented.matchAll(textureCall)) {
    const name = match[1]!;
    if (accepted.has(name)) continue;
    // Counts as accepted from here on, so that a wrong name is reported once, at its first call.
    accepted.add(name);
    const message = `"${name}" is not a texture in this package, so the sprite is never created and nothing draws. Declared textures: ${textures.join(', ')}.`;
    yield error(script, match.index, message);
  }
}

/**
 * Takes the key in either kind of quotes and the table's text up to the first closing brace. A
 * table passed in a variable does not match.
 */
const transformCall =
  /(?<!\w)kelvra\.model\.setTransform\s*\(\s*(?:"([^"\n]*)"|'([^'\n]*)')\s*,\s*\{([^}]*)\}/g;
const positionFields = ['x', 'y', 'posX', 'posY'];

function* movedHeadModels(script: LuaScript, manifest: FilterManifest): Generator<LuaLintIssue> {
  // Kept as an array because it is gone through again for each head-moved asset; an iterator would
  // be used up after the first.
  const calls = [...script.uncommented.matchAll(transformCall)];
  for (const [key, entry] of Object.entries(asObject(manifest.assets))) {
    if (!isObject(entry) || !isMovedByHead(entry)) continue;
    for (const { 1: doubleQuoted, 2: singleQuoted, 3: body = '', index } of calls) {
      // Compared as plain text, so a key with a bracket, such as "hat (1", needs no escaping.
      if ((doubleQuoted ?? singleQuoted) !== key) continue;
      // The field has to be a whole name: x = 2 counts, the end of maxx = 2 does not.
      const fields = positionFields.filter((field) =>
        new RegExp(`(?:^|[,{\\s])${field}\\s*=`).test(body),
      );
      if (fields.length === 0) continue;
      const message = `"${key}" is head-anchored, so the SDK owns its position — but this writes ${fields.join('/')}. The two will fight and the model will drift off the head. Remove them, or read the resolved placement with kelvra.model.getWorldTransform("${key}").`;
      yield error(script, index, message);
    }
  }
}

/** In reference mode the engine only reports the head, and the script places the model. */
function isMovedByHead({ headAnchor, gameWorld }: Readonly<Record<string, unknown>>): boolean {
  const { enabled, mode } = asObject(headAnchor);
  return enabled === true && mode !== 'reference' && Boolean(gameWorld);
}
