/*
 * Words a shader value for the author, as a short summary for lists or as a longer description.
 * Both take the start from startText and the range from rangeText, so they agree on the numbers.
 */
import type { ShaderValue } from './shaderDraft';
import { valueKind } from './valueKinds';

export function formatValueNumber(value: number, kind: ShaderValue['kind']): string {
  // For example, 2.5 reads 3 as an int and 2.50 as a float.
  return kind === 'int' ? String(Math.round(value)) : value.toFixed(2);
}

/** The starting value in a word or two. */
function startText(value: ShaderValue): string {
  // Float and int are what is left for the default branch.
  switch (value.kind) {
    case 'bool':
      return value.default ? 'on' : 'off';
    case 'vec2':
      return value.default.map((part) => part.toFixed(2)).join(', ');
    case 'colour':
    case 'texture':
      return value.default;
    default:
      return formatValueNumber(value.default, value.kind);
  }
}

/**
 * A missing bound reads as 0 or 1, so a value with just a maximum of 5 shows 0 – 5.
 */
function rangeText({ min = 0, max = 1 }: { readonly min?: number; readonly max?: number }): string {
  return `${min} – ${max}`;
}

/** For lists of values. */
export function valueSummary(value: ShaderValue): string {
  const start = startText(value);
  // An empty file name means that no image has been chosen.
  if (value.kind === 'texture') return start || 'none yet';
  return value.kind === 'float' || value.kind === 'int' ? `${rangeText(value)} · ${start}` : start;
}

/** A sentence or three on what the value is and who may change it. */
export function valueDescription(value: ShaderValue): string {
  const who = value.appPublic
    ? ' Your app can set it too.'
    : ' Studio-only — your app cannot set it.';
  const reaction = value.reactionDrivable ? ' A reaction can drive it.' : '';
  return `${valueKind(value.kind).control} · ${startDetail(value)}.${who}${reaction}`;
}

function startDetail(value: ShaderValue): string {
  const start = startText(value);
  // The texture's file name is left out of the description.
  if (value.kind === 'texture') return 'the app supplies the image';
  if (value.kind === 'bool') return `starts ${start}`;
  const startsAt = `starts at ${start}`;
  return value.kind === 'float' || value.kind === 'int'
    ? `${rangeText(value)}, ${startsAt}`
    : startsAt;
}
