/*
 * Renders a labelled row with a two-way switch, translating between the caller's boolean and the
 * control's 'on' and 'off'. It holds no state, so the caller must store what onChange reports for
 * the switch to move.
 */
import { SegmentedControl } from '../../../ui/controls/SegmentedControl';
import styles from './OnOffRow.module.css';

interface OnOffRowProps {
  readonly label: string;
  readonly on: boolean;
  readonly onChange: (on: boolean) => void;
}

const states = [
  { value: 'on', label: 'On' },
  { value: 'off', label: 'Off' },
] as const;

export function OnOffRow({ label, on, onChange }: OnOffRowProps) {
  return (
    <div className={styles.row}>
      <span className={styles.label}>{label}</span>
      <SegmentedControl
        aria-label={label}
        value={on ? 'on' : 'off'}
        onChange={(value) => onChange(value === 'on')}
        items={states}
      />
    </div>
  );
}
