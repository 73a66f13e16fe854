import { type MouseEvent, type ReactNode, useId, useMemo } from 'react';
import { classNames } from './classNames';
import styles from './Field.module.css';
import { FieldContext } from './fieldContext';

export interface FieldProps {
  readonly label: ReactNode;
  readonly hint?: string;
  readonly error?: string;
  readonly layout?: 'row' | 'stacked';
  /** The one control that the label and the message belong to. */
  readonly children: ReactNode;
}

/** A control with its label and, under it, a hint or an error. */
export function Field({ label, hint, error, layout = 'row', children }: FieldProps) {
  const base = useId();
  const controlId = `${base}-control`;
  const labelId = `${base}-label`;
  const messageId = `${base}-message`;
  const message = error || hint;
  const invalid = Boolean(error);

  const context = useMemo(
    () => ({ controlId, labelId, describedBy: message ? messageId : undefined, invalid }),
    [controlId, labelId, messageId, message, invalid],
  );

  // A label's own click would also press a switch or open a select.
  const focusControl = (event: MouseEvent) => {
    event.preventDefault();
    document.getElementById(controlId)?.focus();
  };

  return (
    <div className={classNames(styles.field, layout === 'row' ? styles.row : styles.stacked)}>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: the keyboard reaches the control itself */}
      <label id={labelId} htmlFor={controlId} className={styles.label} onClick={focusControl}>
        {label}
      </label>
      <FieldContext value={context}>
        <div className={styles.control}>{children}</div>
      </FieldContext>
      {message && (
        <p id={messageId} className={classNames(styles.message, invalid && styles.error)}>
          {message}
        </p>
      )}
    </div>
  );
}
