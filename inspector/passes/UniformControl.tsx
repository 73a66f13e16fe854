/*
 * Picks a control by the uniform's type: a switch, a colour field, a pair of numbers, or a slider
 * for the rest. It holds no state; the new value goes to onChange in the form that the type is
 * stored in.
 */
import { asList, finiteOr, nonEmptyStringOr, vec2Or } from '../../base/json';
import type { PassUniform } from '../../document/filterManifest';
import { InspectorRgb } from '../fields/InspectorRgb';
import { InspectorVector } from '../fields/InspectorVector';
import { SliderRow } from '../fields/SliderRow';
import { SwitchRow } from '../fields/SwitchRow';
import { FieldRow } from '../pieces/FieldRow';

interface UniformControlProps {
  readonly uniform: PassUniform;
  /** Shown for a uniform without any name. */
  readonly fallbackLabel?: string;
  /** Gets a boolean, a list of numbers or a number, as the type has it. */
  readonly onChange: (value: unknown) => void;
}

/** One value of a shader, with the control that fits its type. */
export function UniformControl({ uniform, fallbackLabel = '', onChange }: UniformControlProps) {
  const { displayName, name, type } = uniform;
  // An empty display name falls through to the uniform's name, and an unusable name to the
  // fallback.
  const label = nonEmptyStringOr(displayName, undefined) ?? nonEmptyStringOr(name, fallbackLabel);
  // A set value wins over the default, even where it is 0 or false.
  const value = uniform.value ?? uniform.default;
  if (type === 'bool') {
    return <SwitchRow label={label} checked={Boolean(value)} onChange={onChange} />;
  }
  if (type === 'vec3' || type === 'vec4' || type === 'color') {
    // The colour field gives back three channels, so a fourth is kept aside and put back: [r, g,
    // b, 0.4] stays 0.4 at the end.
    const rest = asList(value).slice(3);
    return (
      <FieldRow label={label}>
        <InspectorRgb
          label={label}
          value={value}
          onChange={(channels) => onChange([...channels, ...rest])}
        />
      </FieldRow>
    );
  }
  if (type === 'vec2') {
    const pair = vec2Or(value, [0.5, 0.5] as const);
    return (
      <FieldRow label={label}>
        <InspectorVector label={label} step={0.01} value={pair} onChange={onChange} />
      </FieldRow>
    );
  }
  // Without limits of its own, an int runs from 0 to 10 in whole steps, and another number from 0
  // to 1 in steps of 0.01.
  const isWhole = type === 'int';
  const min = finiteOr(uniform.min, 0);
  return (
    <SliderRow
      exact
      label={label}
      min={min}
      max={finiteOr(uniform.max, isWhole ? 10 : 1)}
      step={isWhole ? 1 : finiteOr(uniform.step, 0.01)}
      value={finiteOr(value, min)}
      format={(shown) => shown.toFixed(isWhole ? 0 : 2)}
      onChange={(next) => onChange(isWhole ? Math.round(next) : next)}
    />
  );
}
