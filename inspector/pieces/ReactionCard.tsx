import type { ReactNode } from 'react';
import styles from './ReactionCard.module.css';

interface ReactionCardProps {
  readonly title: string;
  readonly action?: ReactNode;
  readonly children?: ReactNode;
}

/** One reaction of a layer, set apart from the next. */
export function ReactionCard({ title, action, children }: ReactionCardProps) {
  return (
    <fieldset aria-label={title} className={styles.card}>
      <div className={styles.caption}>
        <span className={styles.title}>{title}</span>
        {action}
      </div>
      {children}
    </fieldset>
  );
}
