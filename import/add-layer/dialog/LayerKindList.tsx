/*
 * Draws the grouped kinds as one listbox with roving focus. The groups are flattened into a single
 * run of rows, and the position in that run decides which row holds the tab stop. Focusing a row
 * moves the tab stop to it, and selecting one hands its id to the caller. The script row alone
 * changes with the lock: it is either disabled with a reason or shown with a different blurb.
 */
import { useId } from 'react';
import { ListRow } from '../../../ui/controls/ListRow';
import { useRovingRows } from '../../../ui/controls/rovingRows';
import { StatusPill } from '../../../ui/controls/StatusPill';
import type { CatalogueKindId, LayerKindGroup } from '../layerKinds';
import styles from './AddLayerDialog.module.css';
import { scriptKindEverythingBlurb, scriptKindLockedTitle } from './scriptKind';

interface LayerKindListProps {
  readonly groups: readonly LayerKindGroup[];
  readonly isScriptLocked: boolean;
  readonly onChoose: (kind: CatalogueKindId) => void;
}

/** The kinds under their headings; one of them is in the tab order, and the arrows lead to the rest. */
export function LayerKindList({ groups, isScriptLocked, onChoose }: LayerKindListProps) {
  const listId = useId();
  // Arrow keys cross group borders, so rows are counted over all groups: in the full catalogue
  // "lut" opens the second group but has index 4, after the four background kinds.
  const shown = groups.flatMap(({ kinds }) => kinds);
  const { tabStop, setTabStop, handleKey } = useRovingRows({ count: shown.length });

  return (
    <div role="listbox" aria-label="Layer kinds" className={styles.list} onKeyDown={handleKey}>
      {groups.map(({ title, kinds }) => {
        const headingId = `${listId}-${title}`;
        return (
          // biome-ignore lint/a11y/useSemanticElements: a group of options, not of form fields
          <div key={title} role="group" aria-labelledby={headingId} className={styles.group}>
            <h3 id={headingId} className={styles.caption}>
              {title}
            </h3>
            {kinds.map((kind, place) => {
              // Only the script kind can be locked; the advanced flag plays no part in it.
              const isOff = kind.id === 'script' && isScriptLocked;
              // The catalogue blurb tells authors to switch Everything on, which no longer applies
              // once it is on, so the open row gets another text.
              const isOpenScript = kind.id === 'script' && !isScriptLocked;
              // Finds the entry by object identity, so the groups must hold the same objects as
              // the flattened list. Unlike place, which restarts at 0 in each group, this index
              // runs on.
              const index = shown.indexOf(kind);
              return (
                <ListRow
                  key={kind.id}
                  tabbable={index === tabStop}
                  posinset={place + 1}
                  setsize={kinds.length}
                  disabled={isOff}
                  title={isOff ? scriptKindLockedTitle : undefined}
                  className={styles.kind}
                  icon={<span className={styles.dot} style={{ background: `var(${kind.dot})` }} />}
                  label={
                    <span className={styles.label}>
                      {kind.label}
                      {kind.advanced && <StatusPill shape="tag">Advanced</StatusPill>}
                    </span>
                  }
                  secondary={
                    <span className={styles.blurb}>
                      {isOpenScript ? scriptKindEverythingBlurb : kind.blurb}
                    </span>
                  }
                  onFocus={() => setTabStop(index)}
                  onSelect={() => onChoose(kind.id)}
                />
              );
            })}
          </div>
        );
      })}
    </div>
  );
}
