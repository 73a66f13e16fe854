import type { ReactNode } from 'react';
import { classNames } from '../controls/classNames';
import styles from './ToneBadge.module.css';

interface ToneBadgeProps {
  /** "gate" marks what a filter asks of the runtime. */
  readonly tone?: string;
  readonly children: ReactNode;
}

export function ToneBadge({ tone, children }: ToneBadgeProps) {
  return (
    <span className={classNames(styles.badge, tone === 'gate' && styles.gate)}>{children}</span>
  );
}
