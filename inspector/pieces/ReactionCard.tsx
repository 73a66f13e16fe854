import type { ReactNode } from 'react';
import type { ManifestPointer } from '../../document/filterManifest';
import { joinPointer } from '../../document/manifest/pointer';
import styles from './ReactionCard.module.css';
import { useWantedField } from './useWantedField';

interface ReactionCardProps {
  /** The layer that reacts. */
  readonly owner: ManifestPointer;
  readonly index: number;
  readonly action?: ReactNode;
  readonly children?: ReactNode;
}

/** One reaction of a layer, set apart from the next; it has the focus when the author comes for it. */
export function ReactionCard({ owner, index, action, children }: ReactionCardProps) {
  const card = useWantedField<HTMLFieldSetElement>(joinPointer(owner, 'triggers', index), {
    atTop: true,
  });
  const title = `Reaction ${index + 1}`;
  return (
    <fieldset ref={card} tabIndex={-1} aria-label={title} className={styles.card}>
      <div className={styles.caption}>
        <span className={styles.title}>{title}</span>
        {action}
      </div>
      {children}
    </fieldset>
  );
}
