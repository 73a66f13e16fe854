import { Field, type FieldProps } from '../../ui/controls/Field';
import styles from './pieces.module.css';

export interface FieldRowProps extends Omit<FieldProps, 'label'> {
  readonly label: string;
  /** What assistive technology calls the control, where the short label says too little. */
  readonly name?: string;
}

/** The kit's field, whose control takes the width that the panel has. */
export function FieldRow({ label, name, ...rest }: FieldRowProps) {
  const fullLabel = name && (
    <>
      <span aria-hidden>{label}</span>
      <span className={styles.spokenName}>{name}</span>
    </>
  );
  return (
    <div className={styles.fieldRow}>
      <Field {...rest} label={fullLabel || label} />
    </div>
  );
}
