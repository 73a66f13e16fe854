/*
 * Builds a new shader draft from a starter's code, values and resource needs. Callers that hold a
 * whole starter come through draftFromStarter, which repacks it as the flat request that
 * createShaderDraft takes. A starter's values carry their defaults as display text, so they are
 * parsed into typed defaults and ranges on the way. The draft gets fresh ids and starts without
 * inputs.
 */
import { maskValueSymbol } from '../contract/maskValues';
import type { StarterShader, StarterValue } from '../starters/starterShader';
import { defaultHistorySettings } from './history';
import { newId } from './newId';
import { resourceOfPlacement } from './resources';
import type { ShaderDraft, ShaderPlacement, ShaderValue, ShaderValueContent } from './shaderDraft';
import { newValueContent, rangeDefaultsForKind } from './valueKinds';

interface NewShader {
  readonly attach: ShaderPlacement;
  readonly starterId: string;
  /** Already a base name. */
  readonly starterFile: string;
  readonly starterName: string;
  readonly starterValues: readonly StarterValue[];
  readonly starterRequires: StarterShader['requires'];
  readonly code: readonly string[];
  /** Missing: the starter's. An empty name stays empty. */
  readonly name?: string;
}

export function createShaderDraft(request: NewShader): ShaderDraft {
  const { attach, starterRequires, starterValues } = request;
  const needed = resourceOfPlacement(attach);
  // The place may need a resource that the starter doesn't list. A key that occurs twice is
  // harmless, since the list becomes an object below.
  const on = needed ? [...starterRequires, needed] : starterRequires;
  return {
    id: newId('shader'),
    name: request.name ?? request.starterName,
    attach,
    starterId: request.starterId,
    file: request.starterFile,
    resources: Object.fromEntries(on.map((key) => [key, true])),
    values: starterValues.map(starterValueToDraftValue),
    inputs: [],
    history: defaultHistorySettings,
    code: request.code,
    created: false,
  };
}

export function starterValueToDraftValue({ name, kind, display }: StarterValue): ShaderValue {
  return {
    id: newId('val'),
    name,
    symbol: maskValueSymbol(name),
    appPublic: true,
    reactionDrivable: false,
    origin: 'starter',
    ...readDisplay(kind, display),
  };
}

/**
 * Falls back to the standard content of the kind for bool, texture and a colour that isn't written
 * as hex.
 */
function readDisplay(kind: StarterValue['kind'], display: string): ShaderValueContent {
  if (kind === 'float' || kind === 'int') {
    // Only unreadable text gives 0.5; a written 0 stays 0.
    const start = numberIn(display) ?? 0.5;
    // Room to go as far up again.
    const max = start > 1 ? Number((start * 2).toFixed(2)) : 1;
    // A display of "1.5" gives the range 0 to 3, and "0.3" gives 0 to 1.
    return { kind, default: start, min: 0, max, step: rangeDefaultsForKind(kind)?.step };
  }
  if (kind === 'colour' && display.startsWith('#')) return { kind, default: display };
  if (kind === 'vec2') {
    const [x, y] = display.split(',').map(numberIn);
    // A single number serves both axes: "0.4" becomes [0.4, 0.4], and empty text [0.5, 0.5].
    return { kind, default: [x ?? 0.5, y ?? x ?? 0.5] };
  }
  return newValueContent(kind);
}

function numberIn(text: string): number | undefined {
  // Reads the leading number and ignores what follows, so "12px" gives 12.
  const value = Number.parseFloat(text);
  return Number.isFinite(value) ? value : undefined;
}

/** The starter as it comes, under a name and file of the author's own if there are any. */
export function draftFromStarter(
  starter: StarterShader,
  attach: ShaderPlacement,
  { name, file = starter.file }: { readonly name?: string; readonly file?: string } = {},
): ShaderDraft {
  return createShaderDraft({
    attach,
    starterId: starter.id,
    starterFile: file,
    starterName: starter.name,
    starterValues: starter.values,
    starterRequires: starter.requires,
    code: starter.code,
    name,
  });
}
