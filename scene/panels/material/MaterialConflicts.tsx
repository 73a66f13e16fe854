/*
 * Warns when several rules claim the same material and offers to reduce them to one. The conflicts
 * are worked out anew from the rules and material names on each render, so the warning goes away
 * by itself once the rules no longer overlap. It changes nothing itself: a click only passes the
 * chosen target to the host.
 */
import { Fragment } from 'react';
import { WarningNote } from '../../../scripting/triggers/views/Notes';
import { Button } from '../../../ui/controls/Button';
import { findMaterialConflicts, type MaterialRules } from '../../materialFx';
import styles from './MaterialFxPanel.module.css';

interface MaterialConflictsProps {
  readonly config: MaterialRules | undefined;
  readonly materialNames: readonly string[];
  readonly onKeepOnly: (target: string) => void;
}

/** Says which of several rules for one material counts. */
export function MaterialConflicts(props: MaterialConflictsProps) {
  const { config, materialNames, onKeepOnly } = props;
  const conflicts = findMaterialConflicts(config, materialNames);
  // The config check also narrows the type for Object.keys below. That list has a button for each
  // rule there is, whether or not the rule is part of a conflict.
  if (!config || conflicts.length === 0) return null;
  return (
    <WarningNote>
      <p>
        <strong>More than one rule targets the same material.</strong> Only one of them is used: an
        exact name beats "*", and edits to the others are ignored on device.
      </p>
      <ul className={styles.conflicts}>
        {conflicts.map(({ material, targets, winner }) => (
          <li key={material}>
            {material} is claimed by{' '}
            {targets.map((target, index) => (
              <Fragment key={target}>
                {index > 0 && ', '}
                {target === winner ? <strong>{target} (wins)</strong> : <s>{target}</s>}
              </Fragment>
            ))}
          </li>
        ))}
      </ul>
      <div className={styles.buttons}>
        {Object.keys(config).map((target) => (
          <Button key={target} onClick={() => onKeepOnly(target)}>
            Keep only {target}
          </Button>
        ))}
      </div>
    </WarningNote>
  );
}
