import type { Vec3 } from '../../base/json';
import { useFieldControl } from '../../ui/controls/fieldContext';
import type { NumberFieldProps } from '../../ui/controls/NumberField';
import { InspectorNumber } from './InspectorNumber';
import styles from './InspectorVector.module.css';

interface InspectorVectorProps extends Pick<NumberFieldProps, 'step' | 'min' | 'max' | 'disabled'> {
  /** Each box is named by it and its axis. */
  readonly label: string;
  readonly value: Vec3;
  /** Gets all three, one of them new. */
  readonly onChange: (value: Vec3) => void;
}

const axes = ['X', 'Y', 'Z'] as const;

/** Three typed numbers that belong together. */
export function InspectorVector({ label, value, onChange, ...rules }: InspectorVectorProps) {
  const field = useFieldControl();
  return (
    // biome-ignore lint/a11y/useSemanticElements: a fieldset has a frame and a legend of its own
    <div role="group" aria-labelledby={field.labelId} className={styles.vector}>
      {axes.map((axis, index) => (
        <InspectorNumber
          key={axis}
          {...rules}
          id={index === 0 ? field.id : `${field.id}-${axis}`}
          aria-labelledby={undefined}
          aria-label={`${label} ${axis}`}
          prefix={axis}
          className={styles.box}
          value={value[index]!}
          onChange={(next) => onChange(value.with(index, next) as unknown as Vec3)}
        />
      ))}
    </div>
  );
}
