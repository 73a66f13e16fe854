/*
 * Shows which text slots the running script writes to, and offers to create layers for those that
 * have none. The slots come from the manifest and the script's source, and `unread` narrows them
 * to the missing ones. Both lists are derived on render and not kept in state, so a new manifest
 * prop is enough to update the marks and the button.
 */
import { useMemo, useState } from 'react';
import { pluralize } from '../../base/pluralize';
import type { FilterManifest } from '../../document/filterManifest';
import { useProjectStore } from '../../document/store/projectStore';
import { addHudTextLayers, unread } from '../../import/add-layer/addHudTextLayers';
import { Button } from '../../ui/controls/Button';
import { classNames } from '../../ui/controls/classNames';
import { StatusPill } from '../../ui/controls/StatusPill';
import { toast } from '../../ui/notices/toast';
import styles from './CodePanel.module.css';
import { gameTextsOf } from './gameTexts';
import { PanelNote } from './PanelSection';

interface GameTextBoxProps {
  readonly manifest: FilterManifest;
  /** Source of the script that runs. */
  readonly script: string;
}

/** The texts that a game writes, and whether any layer shows them. */
export function GameTextBox({ manifest, script }: GameTextBoxProps) {
  const [isWorking, setWorking] = useState(false);
  // Scans the source again only when the manifest or the script changes; a change of the working
  // state alone does not repeat it.
  const texts = useMemo(() => gameTextsOf(manifest, script), [manifest, script]);
  if (texts.length === 0) return null;
  const missing = unread(
    manifest,
    texts.map(({ param }) => param),
  );

  const create = async () => {
    setWorking(true);
    try {
      const added = await addHudTextLayers(missing);
      // When nothing was added, the store is read afresh, because the manifest prop in this
      // closure dates from the render before the await. The notice appears only if none of the
      // slots is missing any more; if some still are, no notice is shown from here.
      if (added > 0) {
        const title = `Added ${pluralize(added, 'text layer')}`;
        toast.success(title, 'Position and style them on the Layout screen.');
      } else if (unread(useProjectStore.getState().project?.manifest ?? {}, missing).length === 0) {
        toast.info('Nothing to add', 'Every text slot the script uses already has a layer.');
      }
    } finally {
      // Also runs when addHudTextLayers throws, so the button does not stay in its working state.
      // The error itself is not caught here.
      setWorking(false);
    }
  };

  return (
    <div className={styles.card}>
      <div className={styles.cardTitle}>
        <b>Game text</b>
        {missing.length > 0 && <StatusPill tone="error">{missing.length} not shown</StatusPill>}
      </div>
      <PanelNote>
        The script writes text to these slots. Each one needs a text layer, or the call draws
        nothing.
      </PanelNote>
      <ul className={styles.slots}>
        {texts.map(({ param, via }) => {
          const isMissing = missing.includes(param);
          return (
            <li key={param}>
              <span
                aria-hidden
                className={classNames(styles.slotDot, isMissing && styles.slotMissing)}
              />
              <code>{param}</code>
              <span className={styles.slotCall}>
                {via}
                {isMissing && ' — no text layer'}
              </span>
            </li>
          );
        })}
      </ul>
      {missing.length > 0 && (
        <Button variant="primary" working={isWorking} onClick={create}>
          Create the {pluralize(missing.length, 'missing text layer')}
        </Button>
      )}
    </div>
  );
}
