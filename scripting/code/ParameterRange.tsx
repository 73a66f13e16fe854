/*
 * Draws the limits of a numeric parameter and, where the declaration has room for it, the step.
 * Missing limits are shown as 0 and 1, but nothing is written until a field is edited. An edit to
 * either end then writes both. The props type and numberStep are shared with the control for the
 * start value.
 */
import { useId } from 'react';
import { finiteOr } from '../../base/json';
import type { ParameterDeclaration } from '../../document/parameters/parameterDeclaration';
import { ExactNumberField } from '../../ui/controls/ExactNumberField';
import { Field } from '../../ui/controls/Field';
import styles from './CodePanel.module.css';

export interface ParameterFieldProps {
  readonly decl: ParameterDeclaration;
  readonly patch: (changes: Partial<ParameterDeclaration>) => void;
}

interface ParameterRangeProps extends ParameterFieldProps {
  /** Older declarations have no room for one. */
  readonly hasStep: boolean;
}

export function numberStep(type: string): number {
  return type === 'int' ? 1 : 0.01;
}

export function ParameterRange({ decl, patch, hasStep }: ParameterRangeProps) {
  const highestId = useId();
  // The stride that belongs to the kind. The range fields move by it, and it stands in for a
  // missing step: a float without one shows 0.01.
  const ownStep = numberStep(decl.type);
  const step = finiteOr(decl.step, ownStep);
  // These fallbacks are for display. With no range declared, setting the lowest to 5 writes 5 and
  // 6, because the other end becomes lowest + 1 and not the 1 on screen; setting the highest to 5
  // writes 0 and 5.
  const min = finiteOr(decl.min, 0);
  const max = finiteOr(decl.max, 1);
  return (
    <>
      <Field label="Range" hint="Both ends or neither — the SDK ignores half a range.">
        <ExactNumberField
          aria-label="Lowest"
          aria-labelledby={undefined}
          value={min}
          step={ownStep}
          onChange={(lowest) => patch({ min: lowest, max: finiteOr(decl.max, lowest + 1) })}
          className={styles.number}
        />
        <span className={styles.to}>to</span>
        <ExactNumberField
          id={highestId}
          aria-label="Highest"
          aria-labelledby={undefined}
          value={max}
          step={ownStep}
          onChange={(highest) => patch({ min: finiteOr(decl.min, 0), max: highest })}
          className={styles.number}
        />
      </Field>
      {hasStep && (
        <Field label="Step" hint="Studio's own stride. The SDK does not read it.">
          <ExactNumberField
            min={0}
            value={step}
            step={ownStep}
            onChange={(next) => patch({ step: next })}
            className={styles.number}
          />
        </Field>
      )}
    </>
  );
}
