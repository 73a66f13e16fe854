/*
 * Passes its props on to a Checkbox and gives it the permission style from the add-value dialog's
 * own stylesheet.
 */
import { Checkbox } from '../../ui/controls/Checkbox';
import styles from './AddValueDialog.module.css';

interface PermissionCheckRowProps {
  readonly checked: boolean;
  readonly onChange: (checked: boolean) => void;
  readonly label: string;
}

export function PermissionCheckRow(props: PermissionCheckRowProps) {
  return <Checkbox {...props} className={styles.permission} />;
}
