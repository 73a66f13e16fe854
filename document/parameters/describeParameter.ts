/*
 * Puts a parameter's declaration into short words: a label for its type, and a line with its
 * range, step and start value. The parts that don't apply are skipped, but the start always closes
 * the line, so it is never empty.
 */
import { finiteOr, stringOr } from '../../base/json';
import type { ParameterDeclaration } from './parameterDeclaration';
import { rgbToHex } from './rgbHex';

const typeLabels: Readonly<Record<string, string>> = {
  float: 'decimal',
  int: 'number',
  bool: 'on / off',
  string: 'text',
  color: 'colour',
  vec3: 'colour',
  vec4: 'colour + alpha',
  vec2: 'pair',
};

export function parameterTypeLabel({ type }: ParameterDeclaration): string {
  // `hasOwn` keeps a type named like an inherited member, such as "toString", from finding that
  // member; an unknown type is shown as it is.
  return Object.hasOwn(typeLabels, type) ? typeLabels[type]! : String(type);
}

/** "0 – 1 · step 0.01 · starts 0.25" */
export function describeParameter(declaration: ParameterDeclaration): string {
  const { type, min, max, step } = declaration;
  const parts: string[] = [];
  // A range needs both bounds; with one of them missing, neither is shown.
  if (typeof min === 'number' && typeof max === 'number' && type !== 'bool' && type !== 'string') {
    parts.push(`${formatParamNumber(min)} – ${formatParamNumber(max)}`);
  }
  if (typeof step === 'number' && (type === 'float' || type === 'int')) {
    parts.push(`step ${formatParamNumber(step)}`);
  }
  return [...parts, describeStart(declaration)].join(' · ');
}

function describeStart({ type, default: start }: ParameterDeclaration): string {
  switch (type) {
    case 'bool':
      return start ? 'starts on' : 'starts off';
    case 'string':
      return stringOr(start) ? `starts “${start}”` : 'starts empty';
    case 'vec3':
    case 'vec4':
      return Array.isArray(start) ? `starts ${rgbToHex(start)}` : 'no start value';
    case 'color':
      return 'set by the app';
    case 'vec2':
      return Array.isArray(start)
        ? `starts ${start.map(formatParamNumber).join(', ')}`
        : 'no start value';
    // Takes "float" and "int", and also types unknown here.
    default:
      return `starts ${formatParamNumber(start)}`;
  }
}

/** At most six decimals, and none that say nothing. */
export function formatParamNumber(value: unknown): string {
  // `toFixed` rounds and pads, and `Number` drops the padding: 0.25 goes through "0.250000" back
  // to "0.25".
  return String(Number(finiteOr(value, 0).toFixed(6)));
}
