/*
 * Changes the skin, makeup and eye settings of the open project. Each change reads the whole
 * beauty state from the manifest, replaces just the parts that the call names, and writes the
 * whole state back in one edit. Values left out of the call therefore keep what they had.
 */
import { clampFinite, type JsonObject } from '../../../base/json';
import type { AiToolResult } from '../../../bridge/aiRecords';
import { editManifest } from '../../../document/store/editManifest';
import { beautyFromManifest, writeBeautyToManifest } from '../../../face/beauty/beautySettings';
import type { BeautyState } from '../../../face/beauty/beautyState';
import type { MakeupLayer } from '../../../face/beauty/makeupPresets';
import { noProject, openProject } from '../openFilter';
import { hexColourIn } from '../toolArguments';
import { BEAUTY_AXES } from './beautyAxes';
import { skinValues } from './skinValues';

/**
 * The second item is the intensity for a colour that comes without one: lipstick sent as a colour
 * alone gets 0.85.
 */
const makeupKinds = [
  ['lipstick', 0.85],
  ['eyeshadow', 0.8],
  ['blush', 0.7],
] as const;
const defaultEyeIntensity = 0.7;

export function setBeauty(args: JsonObject): AiToolResult {
  const state = readBeauty();
  if (!state) return noProject;
  // Testing for the key and not for a truthy value lets a 0 through, which is how an axis is
  // turned off.
  const levels = BEAUTY_AXES.filter((axis) => Object.hasOwn(args, axis)).map((axis) => [
    axis,
    clampFinite(args[axis], 0, 1),
  ]);
  // A colour that can't be read as hex keeps the one already set.
  const foundationColour = hexColourIn(args.foundationColour) ?? state.skin.foundationColour;
  writeBeauty({
    ...state,
    skin: { ...state.skin, ...Object.fromEntries(levels), foundationColour },
  });
  // The project is opened again because the answer has to come from the manifest after the edit.
  return { ok: true, applied: skinValues(openProject()!.manifest) };
}

export function setMakeup(args: JsonObject): AiToolResult {
  const state = readBeauty();
  if (!state) return noProject;
  const changed = makeupKinds.map(([kind, intensity]) => [
    kind,
    changeMakeup(state.makeup[kind], args[kind], readIntensity(args, kind, intensity)),
  ]);
  const makeup: BeautyState['makeup'] = { ...state.makeup, ...Object.fromEntries(changed) };
  const eyes = changeEyes(state.eyes, args);
  writeBeauty({ ...state, makeup, eyes });
  return {
    ok: true,
    makeup: makeupKinds.map(([kind]) => kind).filter((kind) => makeup[kind].enabled),
    eyeColor: eyes.enabled ? eyes.colour : null,
  };
}

/** Adds the Beauty layer with some smoothing, for without any setting there would be no layer. */
export function addBeautyLayer(): void {
  const state = readBeauty();
  if (!state) return;
  const { skin } = state;
  // Only smoothing is looked at, so a state with other skin values but no smoothing gets 0.4 as
  // well.
  writeBeauty(skin.smoothing === 0 ? { ...state, skin: { ...skin, smoothing: 0.4 } } : state);
}

interface Intensity {
  readonly isGiven: boolean;
  readonly value: number;
}

/**
 * `isGiven` keeps a sent intensity apart from the usual one, so that a call without colour or
 * intensity changes nothing.
 */
function readIntensity(args: JsonObject, kind: string, usual: number): Intensity {
  const name = `${kind}Intensity`;
  const isGiven = Object.hasOwn(args, name);
  return { isGiven, value: isGiven ? clampFinite(args[name], 0, 1) : usual };
}

function changeMakeup(layer: MakeupLayer, colour: unknown, intensity: Intensity): MakeupLayer {
  const tint = hexColourIn(colour);
  if (!tint && !intensity.isGiven) return layer;
  // Zero wins over a colour sent with it: the layer goes off and keeps its old tint and intensity.
  if (intensity.value === 0) return { ...layer, enabled: false };
  const changed = { ...layer, enabled: true, intensity: intensity.value };
  if (!tint) return changed;
  // Gloss has no colour of its own.
  const finish = layer.finish === 'gloss' ? 'colour' : layer.finish;
  return { ...changed, tint, colourIndex: -1, finish };
}

function changeEyes(eyes: BeautyState['eyes'], args: JsonObject): BeautyState['eyes'] {
  const colour = hexColourIn(args.eyeColor);
  const { isGiven, value } = readIntensity(args, 'eyeColor', defaultEyeIntensity);
  if (!colour && !isGiven) return eyes;
  // An intensity alone turns the eyes on in the colour they had. Unlike makeup, a 0 is stored as
  // the intensity too, and a new colour is kept even then.
  return { enabled: value > 0, intensity: value, colour: colour ?? eyes.colour };
}

function readBeauty(): BeautyState | undefined {
  const project = openProject();
  return project ? beautyFromManifest(project.manifest.metadata?.beauty) : undefined;
}

function writeBeauty(state: BeautyState): void {
  editManifest((manifest) => writeBeautyToManifest(manifest, state));
}
