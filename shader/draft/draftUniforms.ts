/*
 * Converts the draft's values into the two forms in which a filter declares them: pass uniforms,
 * also used for the hair block, and face mask values. Both forms take the default from
 * storedDefault and the limits from rangeOf, so rounding and colour conversion are the same in
 * each. Image values drop out of both.
 */
import type { JsonObject } from '../../base/json';
import type { PassUniform } from '../../document/filterManifest';
import { hexToRgb } from '../../document/parameters/rgbHex';
import type { ShaderValue } from './shaderDraft';

/** "#4CC2FF" becomes [0.298, 0.761, 1]; unreadable text is black. */
export function valueColourToVec3(text: string): number[] {
  return hexToRgb(text).map((channel) => Number(channel.toFixed(3)));
}

/** What the runtime is told of a value; nothing for an image, which is an input. */
export function valueUniform(value: ShaderValue) {
  const stored = storedDefault(value);
  if (!stored) return undefined;
  const { symbol, name, appPublic, reactionDrivable, id } = value;
  return {
    name: symbol,
    ...stored,
    ...rangeOf(value),
    displayName: name,
    appPublic,
    reactionDrivable,
    stableId: id,
  };
}

/** The author's values as a pass or the hair block declares them. */
export function draftPassUniforms(values: readonly ShaderValue[]): PassUniform[] {
  return values.flatMap((value) => {
    const uniform = valueUniform(value);
    if (!uniform) return [];
    // The default is taken out so that it can be written twice: a float of 0.4 is declared with
    // value 0.4 and default 0.4.
    const { name, type, default: initial, ...rest } = uniform;
    return [{ name, type, value: initial, default: initial, ...rest }];
  });
}

/** The author's values as the face mask declares them. */
export function faceMaskValues(values: readonly ShaderValue[]): JsonObject[] {
  return values.flatMap((value) => {
    const stored = storedDefault(value);
    if (!stored) return [];
    const { id, symbol, kind, name, appPublic, reactionDrivable } = value;
    // The mask calls a colour 'color' where a pass says 'vec3'; the default is the same three
    // numbers.
    const type = kind === 'colour' ? 'color' : stored.type;
    // Not every kind has a step. If there is none, this is false, and spreading false adds no key.
    const step = 'step' in value && value.step !== undefined && { step: value.step };
    return [
      {
        id,
        symbol,
        type,
        default: stored.default,
        ...rangeOf(value),
        ...step,
        displayName: name,
        appPublic,
        reactionDrivable,
      },
    ];
  });
}

function storedDefault(value: ShaderValue) {
  switch (value.kind) {
    case 'texture':
      return undefined;
    case 'int':
      // A fractional default can't stand for an int, so 2.6 is stored as 3.
      return { type: 'int', default: Math.round(value.default) };
    case 'colour':
      return { type: 'vec3', default: valueColourToVec3(value.default) };
    // For float, bool and vec2 the kind is also the type name.
    default:
      return { type: value.kind, default: value.default };
  }
}

function rangeOf(value: ShaderValue): { min?: number; max?: number } {
  if (value.kind !== 'float' && value.kind !== 'int') return {};
  const { min, max } = value;
  // Compares with undefined so that a limit of 0 is kept, while a missing limit leaves no key
  // behind.
  return { ...(min !== undefined && { min }), ...(max !== undefined && { max }) };
}
