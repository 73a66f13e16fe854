import { ExactNumberField } from '../../ui/controls/ExactNumberField';
import { useFieldControl } from '../../ui/controls/fieldContext';
import type { NumberFieldProps } from '../../ui/controls/NumberField';
import styles from './InspectorVector.module.css';

interface InspectorVectorProps<Vector extends readonly number[]>
  extends Pick<NumberFieldProps, 'step' | 'min' | 'max' | 'disabled'> {
  /** Each box is named by it and its axis. */
  readonly label: string;
  readonly value: Vector;
  /** Gets all of them, one new. */
  readonly onChange: (value: Vector) => void;
}

const axes = ['X', 'Y', 'Z', 'W'] as const;

/** Two to four typed numbers that belong together. */
export function InspectorVector<Vector extends readonly number[]>({
  label,
  value,
  onChange,
  ...rules
}: InspectorVectorProps<Vector>) {
  const field = useFieldControl();
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset has a frame and a legend of its own
    <div role="group" aria-labelledby={field.labelId} className={styles.vector}>
      {axes.slice(0, value.length).map((axis, index) => (
        <ExactNumberField
          key={axis}
          {...rules}
          id={index === 0 ? field.id : `${field.id}-${axis}`}
          aria-labelledby={undefined}
          aria-label={`${label} ${axis}`}
          prefix={axis}
          className={styles.box}
          value={value[index]!}
          onChange={(next) => onChange(value.with(index, next) as readonly number[] as Vector)}
        />
      ))}
    </div>
  );
}
