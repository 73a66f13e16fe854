import { type ComponentProps, type MouseEvent, type ReactNode, useId } from 'react';
import styles from './Button.module.css';
import { classNames } from './classNames';
import { Spinner } from './Spinner';
import { Tooltip } from './Tooltip';

export type ButtonVariant = 'primary' | 'secondary' | 'quiet' | 'destructive';

export interface ButtonProps extends Omit<ComponentProps<'button'>, 'type'> {
  readonly variant?: ButtonVariant;
  /** The action is under way: the button shows it and takes no clicks. */
  readonly working?: boolean;
  /** Why the action isn't available now, shown under the button. */
  readonly disabledReason?: string;
  /** Shows that reason on hover and focus, where it would push away the controls that switch the button. */
  readonly reasonOnHover?: boolean;
  readonly icon?: ReactNode;
  readonly type?: 'button' | 'submit';
}

/** A text button. While off it stays focusable, so that its state can be found and read. */
export function Button(props: ButtonProps) {
  const {
    variant = 'secondary',
    working = false,
    disabled = false,
    disabledReason,
    reasonOnHover = false,
    icon,
    type = 'button',
    onClick,
    className,
    children,
    'aria-describedby': describedBy,
    ...rest
  } = props;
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

  if (reasonOnHover) {
    return <Tooltip text={disabled ? (disabledReason ?? '') : ''}>{button}</Tooltip>;
  }
  if (!('disabledReason' in props)) return button;
  // The frame stays while reasons come and go: a new button would lose the focus.
  return (
    <span className={disabledReason ? styles.explained : styles.unexplained}>
      {button}
      {disabledReason && (
        <span id={reasonId} className={styles.reason}>
          {disabledReason}
        </span>
      )}
    </span>
  );
}
