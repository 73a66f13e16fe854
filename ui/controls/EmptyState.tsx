/*
 * Draws a box with a title and, when given, a hint and an action below it. Other div props pass to
 * the box, but its title and children are left out so that the title can be any node.
 */
import type { ComponentProps, ReactNode } from 'react';
import { classNames } from './classNames';
import styles from './EmptyState.module.css';

export interface EmptyStateProps extends Omit<ComponentProps<'div'>, 'title' | 'children'> {
  readonly title: ReactNode;
  readonly hint?: ReactNode;
  /** Typically a `Button`. */
  readonly action?: ReactNode;
}

/** What stands in place of an empty list. */
export function EmptyState({ title, hint, action, className, ...rest }: EmptyStateProps) {
  return (
    <div {...rest} className={classNames(styles.box, className)}>
      <p className={styles.title}>{title}</p>
      {hint && <p className={styles.hint}>{hint}</p>}
      {action && <div className={styles.action}>{action}</div>}
    </div>
  );
}
