import type { ReactNode } from 'react';
import { classNames } from '../../ui/controls/classNames';
import styles from './pieces.module.css';

interface ValueTextProps {
  readonly mono?: boolean;
  readonly children: ReactNode;
}

/** A value that can only be read, in the place of a control. */
export function ValueText({ mono = false, children }: ValueTextProps) {
  return <span className={classNames(styles.value, mono && styles.mono)}>{children}</span>;
}
