/*
 * Judges a template's needs against a project's manifest and finds what could fill the template's
 * blanks. Each need goes through checkRecipeNeed, which deals with a closed project itself and
 * otherwise lets answerTo pick the check for that kind. A check tells whether the need is met,
 * explains it in a sentence for the user and may list candidate names. The first candidate then
 * becomes the starting value of the slot. No result is kept here, so callers must check again when
 * the manifest changes.
 */
import { asList, asObject, nonEmptyStringOr, stringOr } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { assetKeysOfType } from '../../document/manifest/assetKeys';
import { isGame } from '../../document/manifest/gameType';
import { defaultHudParamNames, type GameUiSlot } from '../../document/parameters/gameUiSlots';
import { chainPasses } from '../../document/parameters/indexParameterUses';
import { listParameterDecls } from '../../document/parameters/parameterDeclaration';
import { paramRefsIn } from '../../document/parameters/paramRefs';
import {
  type LuaTemplate,
  needFallback,
  needSlot,
  type RecipeNeed,
  type SlotValues,
} from './luaTemplates';

/**
 * A value that can go into the code as it is, with an optional remark to show beside it.
 */
export interface RecipeNeedOption {
  readonly value: string;
  readonly note?: string;
}

export interface RecipeNeedStatus {
  readonly need: RecipeNeed;
  readonly met: boolean;
  /** What the author gets, or what would go wrong. */
  readonly detail: string;
  /** What could fill the need's slot. */
  readonly options: readonly RecipeNeedOption[];
}

/**
 * Typed as a full record over GameUiSlot, so a slot added there needs a word here before the code
 * compiles.
 */
export const hudSlotWords: Readonly<Record<GameUiSlot, string>> = {
  scoreText: 'score',
  counterText: 'counter',
  statusText: 'status',
  countdownText: 'countdown',
};

/**
 * The wording doesn't depend on whether the need is met, so it serves as row text, as control
 * label and in the list of missing things. Only freeText brings its own label.
 */
export function describeRecipeNeed(need: RecipeNeed): string {
  switch (need.kind) {
    case 'game':
      return 'The package is a game (type: "game")';
    case 'faceTracking':
      return 'Face tracking is on';
    case 'uniform':
      return `A ${need.type} value a shader pass reads`;
    case 'texture':
      return 'An image asset';
    case 'uiText':
      return `A text layer for the game ${hudSlotWords[need.ui]}`;
    case 'freeText':
      return need.label;
  }
}

/**
 * Keeps the order of the template's needs, one status for each, met or not.
 */
export function checkRecipeNeeds(
  { requires }: LuaTemplate,
  manifest: FilterManifest | null,
): RecipeNeedStatus[] {
  return requires.map((need) => checkRecipeNeed(need, manifest));
}

export function checkRecipeNeed(
  need: RecipeNeed,
  manifest: FilterManifest | null,
): RecipeNeedStatus {
  // Without a project even a freeText need counts as unmet, so nothing can be written until one is
  // open.
  if (!manifest) return { need, met: false, detail: 'No project is open.', options: [] };
  // Checks may leave options out; the default turns that into an empty list, so readers of a
  // status can use its length without a test.
  const { options = [], ...answer } = answerTo(need, manifest);
  return { need, options, ...answer };
}

type Answer = Pick<RecipeNeedStatus, 'met' | 'detail'> & Partial<Pick<RecipeNeedStatus, 'options'>>;

/**
 * Every kind has a case and there is no default, so a new kind must get its own check here.
 */
function answerTo(need: RecipeNeed, manifest: FilterManifest): Answer {
  switch (need.kind) {
    case 'game':
      return checkGame(manifest);
    case 'faceTracking':
      // Only a literal true counts. Missing metadata, a missing flag or the text "true" all read
      // as off.
      return manifest.metadata?.faceTrackingRequired === true
        ? { met: true, detail: 'The tracker runs, so the face callbacks fire.' }
        : {
            met: false,
            detail:
              'Face tracking is off, so onFaceFound and onFaceLost are never called. Any reaction to the face that you make with “Add reaction”, under the preview, turns it on.',
          };
    case 'uniform':
      return checkUniform(need.type, manifest);
    case 'texture':
      return checkTexture(manifest);
    case 'uiText':
      return checkUiText(need.ui, manifest);
    case 'freeText':
      return { met: true, detail: '' };
  }
}

function checkGame(manifest: FilterManifest): Answer {
  const { type } = manifest;
  if (isGame(manifest)) return { met: true, detail: 'This package is a game, so its Lua runs.' };
  // Quotes the type back to the user: a type of "filter" reads as this package is "filter", and a
  // package without one is called untyped.
  const named = stringOr(type) ? `"${type}"` : 'untyped';
  const detail = `Lua runs only for type: "game" — this package is ${named}, so a script here would ship and never execute.`;
  return { met: false, detail };
}

function checkUniform(type: 'float' | 'int' | 'bool', manifest: FilterManifest): Answer {
  const names = passUniformNamesOfType(manifest, type);
  // Picks the ending of the setter named in the messages: bool becomes Bool, which gives
  // kelvra.render.setBool.
  const call = { float: 'Float', int: 'Int', bool: 'Bool' }[type];
  if (names.length === 0) {
    const detail = `No shader pass declares a ${type} uniform, and that name IS the binding — kelvra.render.set${call} would return false every frame. Add one to a pass, then declare it in Values your app can set.`;
    return { met: false, detail };
  }
  // Being declared as a parameter doesn't decide whether the need is met; it only changes the
  // note. If passes have floats glow and amount and only glow is declared, both are offered, and
  // amount carries the remark that the app cannot set it.
  const declared = new Set(listParameterDecls(manifest).map(({ decl }) => decl.name));
  return {
    met: true,
    detail: `kelvra.render.set${call} writes the pass uniform of the same name.`,
    options: names.map((value) => ({
      value,
      note: declared.has(value) ? 'declared' : 'not declared — the app cannot set it',
    })),
  };
}

function checkTexture(manifest: FilterManifest): Answer {
  const keys = assetKeysOfType(manifest, 'texture');
  return keys.length > 0
    ? {
        met: true,
        detail: 'kelvra.sprite.create draws a declared texture asset.',
        options: keys.map((value) => ({ value })),
      }
    : {
        met: false,
        detail:
          'No asset has type "texture". kelvra.sprite.create returns nil for anything else, so nothing would be drawn.',
      };
}

function checkUiText(slot: GameUiSlot, manifest: FilterManifest): Answer {
  // The need is met only if some text layer shows the very parameter this slot writes; other text
  // layers don't help. The need has no slot in the code, so the name offered here is for show and
  // never fills a blank.
  const name = gameUiSlotParam(manifest, slot);
  return textLayerParamNames(manifest).includes(name)
    ? { met: true, detail: `A text layer reads $PARAM(${name}).`, options: [{ value: name }] }
    : {
        met: false,
        detail: `game.ui.${slot} names "${name}", and no text layer reads $PARAM(${name}) — the call succeeds and nothing is drawn. Add a text layer with that text, or point the slot at one that exists.`,
      };
}

/** What fills the slots before the author chooses. */
export function defaultRecipeValues(
  template: LuaTemplate,
  manifest: FilterManifest | null,
): SlotValues {
  // The first option wins over the need's fallback. For tap-value, passes with floats amount and
  // glow give { param: "amount" }; with no float uniform, or no project, the result is { param:
  // "glowAmount" }. Needs without a slot add no entry, and freeText has no options, so it starts
  // from its fallback.
  return Object.fromEntries(
    checkRecipeNeeds(template, manifest).flatMap(({ need, options }) => {
      const slot = needSlot(need);
      return slot === null ? [] : [[slot, options[0]?.value ?? needFallback(need)]];
    }),
  );
}

/**
 * Only the manifest's spelling is lowercased, so pass the type in lower case: "float" also finds a
 * uniform written as "Float". A name used by several passes comes back once, at its first place,
 * and empty names are dropped.
 */
export function passUniformNamesOfType(manifest: FilterManifest, type: string): string[] {
  const names = chainPasses(manifest)
    .flatMap(({ uniforms }) => asList(uniforms).map(asObject))
    .filter((uniform) => stringOr(uniform.type).toLowerCase() === type)
    .map(({ name }) => stringOr(name));
  return [...new Set(names)].filter((name) => name !== '');
}

/** The parameters that text layers show. */
export function textLayerParamNames(manifest: FilterManifest): string[] {
  const texts = asList(manifest.layers)
    .map(asObject)
    .filter(({ type }) => type === 'text')
    .flatMap(({ text }) => paramRefsIn(stringOr(text)));
  return [...new Set(texts)];
}

/** The parameter that a text slot of the game writes. */
export function gameUiSlotParam(manifest: FilterManifest, slot: GameUiSlot): string {
  // A manifest that names no parameter for the slot gets the default HUD name, so a game without
  // ui settings is checked against that name.
  const { ui } = asObject(manifest.game);
  return nonEmptyStringOr(asObject(ui)[slot], defaultHudParamNames[slot]);
}
