/*
 * Shows status pills, the empty state, the skeleton, a progress bar and the brand mark with fixed
 * props. Nothing here holds state, so the bar stays at 40 percent and the action button has no
 * handler.
 */
import { BrandMark } from '../controls/BrandMark';
import { Button } from '../controls/Button';
import { EmptyState } from '../controls/EmptyState';
import { ProgressBar } from '../controls/ProgressBar';
import { Skeleton } from '../controls/Skeleton';
import { StatusPill, type StatusTone } from '../controls/StatusPill';
import styles from './Gallery.module.css';
import { Samples } from './Samples';

/**
 * Pairs a tone with its sample text. The tone is also the React key, so a tone may appear only
 * once. The tuple type keeps the first element a StatusTone; without it both elements would be
 * inferred as plain strings and the tone prop would be rejected.
 */
const states: readonly (readonly [StatusTone, string])[] = [
  ['good', 'Ready to ship'],
  ['warning', '2 warnings'],
  ['error', 'Blocked'],
  ['neutral', 'Not saved'],
  ['accent', 'Running'],
];

export function FeedbackSamples() {
  return (
    <Samples title="States and placeholders">
      <div className={styles.column}>
        {states.map(([tone, text]) => (
          <StatusPill key={tone} tone={tone}>
            {text}
          </StatusPill>
        ))}
        <StatusPill shape="tag">Beta</StatusPill>
      </div>
      <EmptyState
        title="No reactions yet"
        hint="They make the filter answer a blink or a smile."
        action={<Button>Add a reaction</Button>}
      />
      <Skeleton />
      <div style={{ width: 160 }}>
        <ProgressBar label="Exporting" percent={40} smallest={0} />
      </div>
      <div className={styles.column}>
        <BrandMark size={28} />
        <BrandMark size={28} lockup />
      </div>
    </Samples>
  );
}
