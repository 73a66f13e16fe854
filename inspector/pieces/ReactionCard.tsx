import { type ReactNode, useEffect, useRef } from 'react';
import type { ManifestPointer } from '../../document/filterManifest';
import { joinPointer } from '../../document/manifest/pointer';
import { useShellUi } from '../../workbench/shellUi';
import styles from './ReactionCard.module.css';

interface ReactionCardProps {
  /** The layer that reacts. */
  readonly owner: ManifestPointer;
  readonly index: number;
  readonly action?: ReactNode;
  readonly children?: ReactNode;
}

/** One reaction of a layer, set apart from the next; in view when the author comes for it. */
export function ReactionCard({ owner, index, action, children }: ReactionCardProps) {
  const card = useRef<HTMLFieldSetElement>(null);
  const selection = useShellUi((shell) => shell.selection);
  const pointer = joinPointer(owner, 'triggers', index);
  useEffect(() => {
    if (selection?.detail === pointer) card.current?.scrollIntoView({ block: 'start' });
  }, [selection, pointer]);
  const title = `Reaction ${index + 1}`;
  return (
    <fieldset ref={card} aria-label={title} className={styles.card}>
      <div className={styles.caption}>
        <span className={styles.title}>{title}</span>
        {action}
      </div>
      {children}
    </fieldset>
  );
}
