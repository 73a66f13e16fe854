import { type ComponentProps, type MouseEvent, type ReactNode, useId } from 'react';
import styles from './Button.module.css';
import { classNames } from './classNames';
import { Spinner } from './Spinner';

export type ButtonVariant = 'primary' | 'secondary' | 'quiet' | 'destructive';

export interface ButtonProps extends Omit<ComponentProps<'button'>, 'type'> {
  readonly variant?: ButtonVariant;
  /** The action is under way: the button shows it and takes no clicks. */
  readonly working?: boolean;
  /** Why the action isn't available now, shown under the button. */
  readonly disabledReason?: string;
  readonly icon?: ReactNode;
  readonly type?: 'button' | 'submit';
}

/** A text button. While off it stays focusable, so that its state can be found and read. */
export function Button({
  variant = 'secondary',
  working = false,
  disabled = false,
  disabledReason,
  icon,
  type = 'button',
  onClick,
  className,
  children,
  'aria-describedby': describedBy,
  ...rest
}: ButtonProps) {
  const reasonId = useId();
  const off = disabled || working;

  const click = (event: MouseEvent<HTMLButtonElement>) => {
    if (!off) return onClick?.(event);
    event.preventDefault();
    event.stopPropagation();
  };

  const button = (
    <button
      {...rest}
      type={type}
      aria-disabled={off || undefined}
      aria-busy={working || undefined}
      aria-describedby={disabledReason ? reasonId : describedBy}
      className={classNames(
        styles.button,
        disabled ? styles.off : styles[variant],
        !disabled && working && styles.working,
        className,
      )}
      onClick={click}
    >
      {working ? <Spinner /> : icon}
      {children}
    </button>
  );

  if (!disabledReason) return button;
  return (
    <span className={styles.explained}>
      {button}
      <span id={reasonId} className={styles.reason}>
        {disabledReason}
      </span>
    </span>
  );
}
