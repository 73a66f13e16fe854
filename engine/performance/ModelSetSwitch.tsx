/*
 * Lets the user pick which face model set the preview uses, holding no state itself: the parent
 * passes the value and receives each choice.
 */
import { SegmentedControl } from '../../ui/controls/SegmentedControl';
import { modelSetLabels, type PreviewModelSet } from '../previewSource';
import styles from './LiveTiming.module.css';

interface ModelSetSwitchProps {
  readonly value: PreviewModelSet;
  readonly onChange: (value: PreviewModelSet) => void;
}

/**
 * Object.entries types its keys as plain strings, hence the cast in onChange; the values come from
 * the keys of modelSetLabels.
 */
const items = Object.entries(modelSetLabels).map(([value, label]) => ({ value, label }));

export function ModelSetSwitch({ value, onChange }: ModelSetSwitchProps) {
  return (
    <div className={styles.switch}>
      <span>Models</span>
      <SegmentedControl
        aria-label="Face model set"
        value={value}
        items={items}
        onChange={(next) => onChange(next as PreviewModelSet)}
      />
    </div>
  );
}
