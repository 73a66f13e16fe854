/*
 * Holds the catalogue of Lua handlers that can be put into a project's script, each paired with
 * the needs the project must meet first. The code comes from raw .lua files, split into lines once
 * when the module loads. Some needs also carry a slot, which says what blank in the code they
 * fill, how to label it and what to use when the project offers nothing. The helpers at the end
 * read those fields off a need of whatever kind, so callers don't have to switch on it.
 */
import type { GameUiSlot } from '../../document/parameters/gameUiSlots';
import empty from './templates/empty.lua?raw';
import facePresence from './templates/facePresence.lua?raw';
import tapCounter from './templates/tapCounter.lua?raw';
import tapShowHide from './templates/tapShowHide.lua?raw';
import tapValue from './templates/tapValue.lua?raw';
import timer from './templates/timer.lua?raw';

/** What a project must have for a template's code to do anything. */
export type RecipeNeed =
  | { readonly kind: 'game' | 'faceTracking' }
  | (TemplateSlot & { readonly kind: 'uniform'; readonly type: 'float' | 'int' | 'bool' })
  | (TemplateSlot & { readonly kind: 'texture' | 'freeText' })
  | { readonly kind: 'uiText'; readonly ui: GameUiSlot };

/** A blank in the code that the need fills. */
interface TemplateSlot {
  /**
   * The name inside a blank: slot "label" fills "${label}" in the code.
   */
  readonly slot: string;
  readonly label: string;
  readonly fallback: string;
}

export interface LuaTemplate {
  /**
   * Selects the template in the sheet and keys the values typed for it, so two templates must not
   * share one.
   */
  readonly id: string;
  readonly name: string;
  readonly description: string;
  readonly requires: readonly RecipeNeed[];
  /** Lines of code; a blank to fill is written "${slot}". */
  readonly lua: readonly string[];
}

/** Slot names to the texts that fill them. */
export type SlotValues = Readonly<Record<string, string>>;

/**
 * Stands first in each template, because Lua runs only in a package that is a game.
 */
export const gameRequirement: RecipeNeed = { kind: 'game' };

/** Ready-made handlers of the runtime's events. */
export const luaTemplates: readonly LuaTemplate[] = [
  {
    id: 'tap-show-hide',
    name: 'When tapped, show or hide an image',
    description: 'A sprite drawn from one of your textures, faded in and out by a tap.',
    requires: [
      gameRequirement,
      { kind: 'texture', slot: 'texture', label: 'Image', fallback: 'sparkle' },
    ],
    lua: linesOf(tapShowHide),
  },
  {
    id: 'tap-value',
    name: 'When tapped, step a value',
    description: 'Cycles a runtime value your shader reads, easing between the steps.',
    requires: [gameRequirement, uniform('Value to drive', 'float', 'glowAmount')],
    lua: linesOf(tapValue),
  },
  {
    id: 'face-presence',
    name: 'When a face appears or is lost',
    description: 'Fades a value up while a face is tracked and back down when it goes.',
    requires: [
      gameRequirement,
      { kind: 'faceTracking' },
      uniform('Value to drive', 'float', 'facePresence'),
    ],
    lua: linesOf(facePresence),
  },
  {
    id: 'tap-counter',
    name: 'Count something and show it',
    description: 'Counts taps into a text layer, through the reusable game HUD.',
    requires: [
      gameRequirement,
      { kind: 'uiText', ui: 'scoreText' },
      { kind: 'uiText', ui: 'statusText' },
      { kind: 'freeText', slot: 'label', label: 'HUD label', fallback: 'SCORE' },
    ],
    lua: linesOf(tapCounter),
  },
  {
    id: 'timer',
    name: 'Every few seconds, do something',
    description: 'The accumulator that stands in for a timer, since the runtime has none.',
    requires: [gameRequirement, uniform('Value to toggle', 'bool', 'partyMode')],
    lua: linesOf(timer),
  },
  {
    id: 'empty',
    name: 'Empty handler',
    description: 'Just the shape of it, with every event the runtime really calls.',
    requires: [gameRequirement],
    lua: linesOf(empty),
  },
];

/**
 * The slot is "param" each time, so two of these needs in one template would share a single value.
 */
function uniform(label: string, type: 'float' | 'bool', fallback: string): RecipeNeed {
  return { kind: 'uniform', slot: 'param', label, type, fallback };
}

/**
 * Trimming the end first keeps the file's final newline from becoming an empty last line: "a\nb\n"
 * gives ["a", "b"].
 */
function linesOf(source: string): string[] {
  return source.trimEnd().split('\n');
}

/**
 * Null means the need only sets a condition and puts no text into the code, as with game,
 * faceTracking and uiText.
 */
export function needSlot(need: RecipeNeed): string | null {
  return 'slot' in need ? need.slot : null;
}

export function needFallback(need: RecipeNeed): string {
  return 'fallback' in need ? need.fallback : '';
}

export function slottedNeeds({ requires }: LuaTemplate): RecipeNeed[] {
  return requires.filter((need) => needSlot(need) !== null);
}
