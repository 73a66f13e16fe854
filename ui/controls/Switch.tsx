/*
 * Draws a button with the switch role that keeps no state of its own: a click proposes the
 * opposite of `checked`, and the switch turns once the caller passes that back. `useFieldControl`
 * supplies its id, label and description.
 */
import type { ComponentProps } from 'react';
import { classNames } from './classNames';
import { useFieldControl } from './fieldContext';
import styles from './Switch.module.css';

export interface SwitchProps
  extends Omit<ComponentProps<'button'>, 'onChange' | 'onClick' | 'children' | 'type'> {
  readonly checked: boolean;
  /**
   * Not called while disabled: the button gets only `aria-disabled`, so the click handler itself
   * holds back.
   */
  readonly onChange: (checked: boolean) => void;
}

/** An on/off setting that applies at once. */
export function Switch({ checked, onChange, disabled, id, className, ...rest }: SwitchProps) {
  const field = useFieldControl(id);
  return (
    <button
      aria-labelledby={field.labelId}
      aria-describedby={field.describedBy}
      {...rest}
      type="button"
      role="switch"
      id={field.id}
      aria-checked={checked}
      aria-disabled={disabled || undefined}
      className={classNames(styles.switch, className)}
      onClick={() => !disabled && onChange(!checked)}
    >
      <span className={styles.track}>
        <span className={styles.knob} />
      </span>
    </button>
  );
}
