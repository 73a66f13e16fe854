import { Field, type FieldProps } from '../../ui/controls/Field';
import styles from './pieces.module.css';

/** The kit's field, whose control takes the width that the panel has. */
export function FieldRow(props: Omit<FieldProps, 'layout'>) {
  return (
    <div className={styles.fieldRow}>
      <Field {...props} />
    </div>
  );
}
