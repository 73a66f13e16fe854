/** The types offered for a new parameter. */
export const parameterTypeOptions = [
  {
    value: 'float',
    label: 'decimal',
    hint: 'A number with a fraction — 0 to 1, an angle, a strength.',
  },
  { value: 'int', label: 'number', hint: 'A whole number — a score, a count.' },
  { value: 'bool', label: 'on / off', hint: 'A switch.' },
  { value: 'string', label: 'text', hint: 'Drives a text layer that reads $PARAM(name).' },
  { value: 'vec3', label: 'colour', hint: 'Three channels, 0 to 1, bound to a vec3 uniform.' },
] as const;

/** What a declaration in the legacy home can drive. */
export const legacyBindingOptions = [
  { value: 'float', property: 'opacity', label: 'opacity' },
  { value: 'color', property: 'tintColor', label: 'tint colour' },
  { value: 'bool', property: 'enabled', label: 'on / off' },
] as const;

/** The layer property that a legacy declaration of the type drives. */
export function legacyPropertyOf(type: unknown): string | undefined {
  return legacyBindingOptions.find(({ value }) => value === type)?.property;
}

const startValues: Readonly<Record<string, unknown>> = {
  bool: false,
  string: '',
  vec2: [0, 0],
  vec3: [1, 1, 1],
  vec4: [1, 1, 1, 1],
  color: undefined,
};

export function defaultForParameterType(type: string): unknown {
  return Object.hasOwn(startValues, type) ? startValues[type] : 0;
}
