/*
 * Pairs a number box with its label, hint and unit, so that durations share a step of 50 and a
 * minimum of 0.
 */
import { Field } from '../../../ui/controls/Field';
import { NumberInput } from '../../../ui/controls/NumberInput';
import styles from './TriggerBindingEditor.module.css';

interface MillisecondsFieldProps {
  readonly label: string;
  readonly hint: string;
  readonly value: number;
  /**
   * Gets the number as the box reports it; repeats are not filtered here.
   */
  readonly onChange: (value: number) => void;
}

export function MillisecondsField({ label, hint, value, onChange }: MillisecondsFieldProps) {
  return (
    <Field label={label} hint={hint}>
      <NumberInput
        value={value}
        onChange={onChange}
        step={50}
        min={0}
        className={styles.milliseconds}
      />
      <span className={styles.unit}>ms</span>
    </Field>
  );
}
