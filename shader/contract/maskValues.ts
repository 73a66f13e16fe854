/*
 * Turns what an author types, or what a project has stored, into the typed values that a face-mask
 * shader declares. One table of kinds supplies labels, GLSL types, defaults and ranges, so
 * reading, creating and printing a value agree with each other. The name check and the creation of
 * a value derive the symbol by the same function, so the symbol that passed is the one declared.
 * Creation does not check the name itself, so the check has to come first.
 */
import { asList, asObject, nonEmptyStringOr, stringOr } from '../../base/json';
import { isGlslIdentifier } from '../header/glslText';
import { reservedShaderNames } from '../header/reservedNames';
import { faceMaskContract } from './faceMaskContract';
import { headerSymbolFromName } from './symbolFromName';

export type MaskValueType = 'float' | 'int' | 'bool' | 'color' | 'vec2' | 'vec3' | 'vec4';
export type MaskValueDefault = number | boolean | readonly number[];

/** A control that a face-mask shader declares on its layer. */
export interface MaskValue {
  readonly id: string;
  /**
   * The name in GLSL, derived from the display name when the value is made.
   */
  readonly symbol: string;
  readonly type: MaskValueType;
  readonly default: MaskValueDefault;
  readonly displayName: string;
  readonly appPublic: boolean;
  readonly reactionDrivable: boolean;
  /**
   * New values carry min, max and step only for float and int; the other types leave the three
   * out.
   */
  readonly min?: number;
  readonly max?: number;
  readonly step?: number;
}

interface MaskValueKind {
  readonly label: string;
  readonly glslType: string;
  readonly default: MaskValueDefault;
  readonly range?: { readonly min: number; readonly max: number; readonly step: number };
}

/**
 * The order of the keys is the order of the menu, so moving an entry moves its choice. color and
 * vec3 are both vec3 in GLSL and differ only in label and default.
 */
const kinds: Readonly<Record<MaskValueType, MaskValueKind>> = {
  float: {
    label: 'Number',
    glslType: 'float',
    default: 1,
    range: { min: 0, max: 1, step: 0.01 },
  },
  int: {
    label: 'Whole number',
    glslType: 'int',
    default: 1,
    range: { min: 0, max: 10, step: 1 },
  },
  bool: { label: 'On or off', glslType: 'bool', default: false },
  color: { label: 'Colour', glslType: 'vec3', default: [0.3, 0.76, 1] },
  vec2: { label: 'Position', glslType: 'vec2', default: [0.5, 0.5] },
  vec3: { label: 'Three numbers', glslType: 'vec3', default: [0, 0, 0] },
  vec4: { label: 'Four numbers', glslType: 'vec4', default: [0, 0, 0, 1] },
};

/** In menu order. */
export const maskValueTypes = Object.keys(kinds) as readonly MaskValueType[];

export const maskValueTypeLabels = Object.fromEntries(
  maskValueTypes.map((type) => [type, kinds[type].label]),
) as Readonly<Record<MaskValueType, string>>;

/** "Glow amount" becomes "glowAmount" and "3 rings" "v3Rings"; empty when nothing is left. */
export function maskValueSymbol(displayName: string): string {
  // The digit test comes last because stripping can bring a digit to the front: "?3 rings" becomes
  // "?3Rings", then "3Rings", then "v3Rings".
  return headerSymbolFromName(displayName)
    .replace(/[^A-Za-z0-9_]/g, '')
    .replace(/^(?=\d)/, 'v');
}

/** The values as the manifest has them, each in its place there. */
export const readMaskValues = (stored: unknown): MaskValue[] => asList(stored).map(readMaskValue);

function readMaskValue(stored: unknown): MaskValue {
  const value = asObject(stored);
  // A type that the table does not know reads as float, and the default is then judged as a
  // float's.
  const type = maskValueTypes.find((known) => known === value.type) ?? 'float';
  const { default: usual } = kinds[type];
  const symbol = stringOr(value.symbol);
  // The spread comes first so that the checked fields below overwrite what was stored. The
  // remaining fields, such as id and the range, pass through as they are.
  return {
    ...(value as unknown as MaskValue),
    type,
    symbol,
    displayName: nonEmptyStringOr(value.displayName, symbol),
    default: hasFormOf(value.default, usual) ? value.default : usual,
  };
}

/**
 * A list needs a finite number at each place that the usual default has: [1, 0] stored for a color
 * lacks the third, so the color falls back to 0.3, 0.76, 1. Extra numbers at the end do not
 * matter.
 */
const hasFormOf = (value: unknown, usual: MaskValueDefault): value is MaskValueDefault =>
  Array.isArray(usual)
    ? Array.isArray(value) && usual.every((_, index) => Number.isFinite(value[index]))
    : typeof value === typeof usual;

export type MaskValueNameCheck =
  | { readonly ok: true }
  | {
      readonly ok: false;
      readonly reason: 'empty' | 'reserved' | 'duplicate';
      readonly message: string;
    };

const boundNames = [...faceMaskContract.uniforms, ...faceMaskContract.varyings].map(
  ({ name }) => name,
);
const headerNames = ['maskUv', 'tint', 'opacity', 'time', 'out_colour', 'sampleMask'];

/**
 * The first rule that matches decides the message, so the two that name a particular owner come
 * before the general one about GLSL.
 */
export function checkMaskValueName(
  displayName: string,
  declared: readonly Pick<MaskValue, 'symbol'>[],
): MaskValueNameCheck {
  const symbol = maskValueSymbol(displayName);
  if (!symbol) return refuse('empty', 'Give it a name.');

  // Bound and header names are compared without regard to case, because the symbol has lost the
  // author's capitals: "MaskUv" becomes maskuv and must still collide with maskUv. The message
  // quotes the listed spelling.
  const spellings = [displayName.trim().toLowerCase(), symbol.toLowerCase()];
  const isTaken = (name: string) => spellings.includes(name.toLowerCase());
  const bound = boundNames.find(isTaken);
  if (bound) {
    return refuse(
      'reserved',
      `${bound} is one of the twenty names the runtime already uses on a face mask. Pick another.`,
    );
  }
  const written = headerNames.find(isTaken);
  if (written) {
    return refuse(
      'reserved',
      `${written} is written for you by the generated mask header. Pick another.`,
    );
  }
  if (!isGlslIdentifier(symbol) || reservedShaderNames('face_mask').has(symbol)) {
    return refuse('reserved', `Shaders use ${symbol} for something else. Pick another.`);
  }
  // This comparison is exact. When a value is renamed, the caller must leave that value out of the
  // list, or its own unchanged name counts as a duplicate.
  if (declared.some((value) => value.symbol === symbol)) {
    return refuse('duplicate', `This shader already declares ${symbol}.`);
  }
  return { ok: true };
}

function refuse(reason: 'empty' | 'reserved' | 'duplicate', message: string): MaskValueNameCheck {
  return { ok: false, reason, message };
}

/**
 * Gives type and name only, such as "vec3 glow", without a qualifier or semicolon.
 */
export function maskValueDeclaration({ type, symbol }: Pick<MaskValue, 'type' | 'symbol'>): string {
  return `${kinds[type].glslType} ${symbol}`;
}

export function formatMaskValueDefault({
  type,
  default: value,
}: Pick<MaskValue, 'type' | 'default'>): string {
  if (typeof value === 'boolean') return value ? 'on' : 'off';
  // A stored int may have a fraction, since only its being a number is checked; 1.6 shows as 2,
  // while a float of 0.3 shows as 0.30.
  if (typeof value === 'number') return type === 'int' ? `${Math.round(value)}` : value.toFixed(2);
  return value.map((component) => component.toFixed(2)).join(', ');
}

/**
 * Starts at zero on each load, so the id also takes the time: the counter separates values made in
 * the same millisecond, the time those made in different sessions.
 */
let made = 0;

/**
 * A list default is the table's own array, shared by the values of that type, so replace it and
 * never change it in place. For types without a range the last spread adds no keys at all.
 */
export function newMaskValue(displayName: string, type: MaskValueType): MaskValue {
  made += 1;
  const kind = kinds[type];
  return {
    id: `mv_${made.toString(36)}_${Date.now().toString(36)}`,
    symbol: maskValueSymbol(displayName),
    type,
    default: kind.default,
    displayName: displayName.trim(),
    appPublic: true,
    reactionDrivable: type === 'float' || type === 'int',
    ...kind.range,
  };
}
