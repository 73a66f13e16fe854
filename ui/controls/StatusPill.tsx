import type { ComponentProps } from 'react';
import { classNames } from './classNames';
import styles from './StatusPill.module.css';

export type StatusTone = 'good' | 'warning' | 'error' | 'neutral' | 'accent';

export const statusToneColours: Readonly<Record<StatusTone, string>> = {
  good: 'var(--good)',
  warning: 'var(--t-beauty)',
  error: 'var(--bad)',
  neutral: 'var(--dim)',
  accent: 'var(--accent)',
};

export interface StatusPillProps extends ComponentProps<'span'> {
  readonly tone?: StatusTone;
  /** A tag is a small grey caption, whatever the tone. */
  readonly shape?: 'status' | 'tag';
}

/** A state in a word, with a dot in its colour. */
export function StatusPill({
  tone = 'neutral',
  shape = 'status',
  className,
  style,
  children,
  ...rest
}: StatusPillProps) {
  const colour = shape === 'status' ? { color: statusToneColours[tone] } : undefined;
  return (
    <span
      {...rest}
      className={classNames(styles[shape], className)}
      style={{ ...colour, ...style }}
    >
      {shape === 'status' && <span aria-hidden className={styles.dot} />}
      {children}
    </span>
  );
}
