/*
 * Reads the values stored in a manifest for one shader into the shape that the draft's value
 * editing uses. The placement picks the list: the mask's values, the hair's uniforms or those of
 * the pass. Each entry gets its identity and flags from readValue and its kind, default and range
 * from readContent, with fallbacks for members that are absent or of the wrong type.
 */
import {
  asList,
  asObject,
  booleanOr,
  finiteOr,
  isObject,
  type JsonObject,
  nonEmptyStringOr,
  stringOr,
} from '../../base/json';
import { mirrorInputXUniform } from '../../document/manifest/chainPasses';
import { rgbToHex } from '../../document/parameters/rgbHex';
import type { ShaderValue, ShaderValueContent, ShaderValueKind } from '../draft/shaderDraft';
import { glslTypeOfKind, newValueContent, rangeDefaultsForKind } from '../draft/valueKinds';
import { type EditedShader, faceMaskOf, hairOf } from './editedShader';

/** A value as the manifest has it. */
export type StoredValue = ShaderValue & {
  /** The type that the runtime writes: a colour may be stored with its alpha. */
  readonly glslType: string;
};

/**
 * Several stored types share the colour kind, so the kind alone can't tell vec3 from vec4. A type
 * that isn't listed is read as a float.
 */
const kindsByType: ReadonlyMap<unknown, ShaderValueKind> = new Map([
  ['float', 'float'],
  ['int', 'int'],
  ['bool', 'bool'],
  ['vec2', 'vec2'],
  ['vec3', 'colour'],
  ['vec4', 'colour'],
  ['color', 'colour'],
]);

export function storedValues({ entry, manifest }: EditedShader): StoredValue[] {
  const isMask = entry.attach === 'mask';
  const stored = isMask
    ? faceMaskOf(manifest).values
    : entry.attach === 'hair'
      ? hairOf(manifest).uniforms
      : entry.pass?.uniforms;
  // The place is counted after the filters, so the mirror uniform doesn't take a number in the
  // fallback ids. Masks keep a value of that name.
  return asList(stored)
    .filter(isObject)
    .filter(({ name }) => isMask || name !== mirrorInputXUniform.name)
    .map((value, place) => readValue(value, place, isMask));
}

function readValue(stored: JsonObject, place: number, isMask: boolean): StoredValue {
  const { type, displayName, appPublic, reactionDrivable } = stored;
  const symbol = stringOr(isMask ? stored.symbol : stored.name);
  const content = readContent(stored, isMask);
  // A stored vec4 must stay vec4 here, though its kind is colour; "color" gets the type of its
  // kind.
  const ownType = type === 'vec4' || type === 'vec3' ? type : glslTypeOfKind(content.kind);
  return {
    // Not a random one: it must stay the same for as long as the file is open.
    id: nonEmptyStringOr(isMask ? stored.id : stored.stableId, `val_${place}_${symbol}`),
    name: nonEmptyStringOr(displayName, symbol),
    symbol,
    appPublic: booleanOr(appPublic, !isMask),
    reactionDrivable: booleanOr(reactionDrivable, false),
    origin: 'starter',
    glslType: ownType,
    ...content,
  };
}

function readContent(stored: JsonObject, isMask: boolean): ShaderValueContent {
  const kind = kindsByType.get(stored.type) ?? 'float';
  // The value is used only where the default is null or absent; a default of 0 or false stands.
  const initial = isMask ? stored.default : (stored.default ?? stored.value);
  switch (kind) {
    case 'bool':
      return { kind, default: Boolean(initial) };
    case 'colour':
      return Array.isArray(initial) ? { kind, default: rgbToHex(initial) } : newValueContent(kind);
    case 'vec2':
      return Array.isArray(initial)
        ? { kind, default: [finiteOr(initial[0], 0), finiteOr(initial[1], 0)] }
        : newValueContent(kind);
    default: {
      // A stored bound wins over the kind's own, one at a time: with a max of 2 and no min, only
      // the min is filled in. A stored step is read for masks alone.
      const { min, max, step } = asObject(rangeDefaultsForKind(kind)) as Record<string, number>;
      return {
        kind: kind as 'float' | 'int',
        default: finiteOr(initial, 0),
        min: finiteOr(stored.min, min ?? 0),
        max: finiteOr(stored.max, max ?? 1),
        step: isMask ? finiteOr(stored.step, step) : step,
      };
    }
  }
}
