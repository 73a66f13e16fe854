/*
 * Describes the kinds of value a shader can declare: their label, GLSL type, first default, slider
 * range and control. The small getters go through valueKind, so they share its fallback for a kind
 * that isn't in the table.
 */
import type { ShaderValueContent, ShaderValueKind } from './shaderDraft';

interface ValueRange {
  readonly min: number;
  readonly max: number;
  readonly step: number;
}

interface ValueKindEntry {
  readonly kind: ShaderValueKind;
  readonly label: string;
  readonly glslType: string;
  readonly default: ShaderValueContent['default'];
  /**
   * Set for float and int alone; rangeDefaultsForKind returns undefined for the others.
   */
  readonly range?: ValueRange;
  /** How authors meet it. */
  readonly control: string;
}

/** In the order offered. */
export const VALUE_KINDS: readonly ValueKindEntry[] = [
  {
    kind: 'float',
    label: 'Number',
    glslType: 'float',
    default: 0.5,
    range: { min: 0, max: 1, step: 0.01 },
    control: 'A slider on the layer',
  },
  {
    kind: 'int',
    label: 'Whole number',
    glslType: 'int',
    default: 2,
    range: { min: 0, max: 10, step: 1 },
    control: 'A stepper on the layer',
  },
  {
    kind: 'bool',
    label: 'On or off',
    glslType: 'bool',
    default: false,
    control: 'A switch on the layer',
  },
  {
    kind: 'colour',
    label: 'Colour',
    glslType: 'vec3',
    default: '#4CC2FF',
    control: 'A colour swatch on the layer',
  },
  {
    kind: 'vec2',
    label: 'Position',
    glslType: 'vec2',
    default: [0.5, 0.5],
    control: 'A pair of numbers on the layer',
  },
  {
    kind: 'texture',
    label: 'Image',
    glslType: 'sampler2D',
    default: '',
    control: 'An image slot on the layer',
  },
];

/** What nobody here knows is treated as a number. */
export function valueKind(kind: ShaderValueKind): ValueKindEntry {
  // The fallback goes by position, so the float entry has to stay first.
  return VALUE_KINDS.find((entry) => entry.kind === kind) ?? VALUE_KINDS[0]!;
}

export const glslTypeOfKind = (kind: ShaderValueKind) => valueKind(kind).glslType;
export const kindLabel = (kind: ShaderValueKind) => valueKind(kind).label;
export const rangeDefaultsForKind = (kind: ShaderValueKind) => valueKind(kind).range;

/** What a new value of the kind begins with; its range is a matter of its own. */
export function newValueContent(kind: ShaderValueKind): ShaderValueContent {
  // The cast is needed because the compiler can't tell that the default belongs to this kind. A
  // vec2 default is the table's own array, not a copy, so changing it in place would alter every
  // later Position value.
  return { kind, default: valueKind(kind).default } as ShaderValueContent;
}
