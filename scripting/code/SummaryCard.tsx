/*
 * Draws a title and one line of detail for parts of the panel that only report something.
 */
import { ChevronRight } from 'lucide-react';
import { icon } from '../../ui/icons/icon';
import styles from './CodePanel.module.css';

/**
 * Made once at module level, so the component type stays the same between renders.
 */
const ChevronIcon = icon(ChevronRight, 13);

interface SummaryCardProps {
  readonly title: string;
  readonly detail: string;
}

/** A card that can't be opened. */
export function SummaryCard({ title, detail }: SummaryCardProps) {
  return (
    <div className={styles.summary}>
      <div>
        <b>{title}</b>
        <p className={styles.note}>{detail}</p>
      </div>
      <ChevronIcon />
    </div>
  );
}
