import { Check } from 'lucide-react';
import type { ComponentProps, ReactNode } from 'react';
import { icon } from '../icons/icon';
import styles from './Checkbox.module.css';
import { classNames } from './classNames';
import { useFieldControl } from './fieldContext';

export interface CheckboxProps
  extends Omit<ComponentProps<'button'>, 'onChange' | 'onClick' | 'children' | 'type'> {
  readonly checked: boolean;
  readonly onChange: (checked: boolean) => void;
  readonly label: ReactNode;
}

const TickIcon = icon(Check, 12, { strokeWidth: 3 });

/** A yes/no choice, named by its own label. */
export function Checkbox({
  checked,
  onChange,
  label,
  disabled,
  id,
  className,
  ...rest
}: CheckboxProps) {
  const field = useFieldControl(id);
  // Otherwise the label of the field around it would name it.
  const textId = `${field.id}-text`;
  return (
    // biome-ignore lint/a11y/useSemanticElements: a disabled one must stay focusable
    <button
      aria-labelledby={textId}
      aria-describedby={field.describedBy}
      {...rest}
      type="button"
      role="checkbox"
      id={field.id}
      aria-checked={checked}
      aria-disabled={disabled || undefined}
      className={classNames(styles.checkbox, className)}
      onClick={() => !disabled && onChange(!checked)}
    >
      <span className={styles.box}>{checked && <TickIcon />}</span>
      <span id={textId} className={styles.label}>
        {label}
      </span>
    </button>
  );
}
