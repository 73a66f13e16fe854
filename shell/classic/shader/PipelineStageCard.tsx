import type { ReactNode } from 'react';
import styles from './PipelineStageView.module.css';

interface PipelineStageCardProps {
  readonly icon: ReactNode;
  readonly title: string;
  /** "active" does work for this filter; "fixed" can't change its place. */
  readonly tone: 'active' | 'fixed' | 'muted';
  readonly children: ReactNode;
}

export function PipelineStageCard({ icon, title, tone, children }: PipelineStageCardProps) {
  return (
    <li className={styles[tone]}>
      <span className={styles.title}>
        {icon}
        {title}
      </span>
      {children}
    </li>
  );
}
