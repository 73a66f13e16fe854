import type { ComponentProps, MouseEvent } from 'react';
import { classNames } from './classNames';
import styles from './IconButton.module.css';

export interface IconButtonProps extends Omit<ComponentProps<'button'>, 'type'> {
  /** The accessible name. */
  readonly label: string;
  /** The mode or tool that the button stands for is on. */
  readonly selected?: boolean;
  readonly type?: 'button' | 'submit';
}

/** A square button that shows only an icon. */
export function IconButton({
  label,
  selected = false,
  disabled = false,
  type = 'button',
  onClick,
  className,
  ...rest
}: IconButtonProps) {
  const tone = disabled ? 'off' : selected ? 'selected' : 'default';

  // The click travels on, so that a row reacts wherever it is pressed.
  const click = (event: MouseEvent<HTMLButtonElement>) => {
    if (disabled) event.preventDefault();
    else onClick?.(event);
  };

  return (
    <button
      {...rest}
      type={type}
      aria-label={label}
      aria-pressed={selected || undefined}
      aria-disabled={disabled || undefined}
      className={classNames(styles.button, styles[tone], className)}
      onClick={click}
    />
  );
}
