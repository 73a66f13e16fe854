/*
 * Shows the pinned sources as cards with their current score and their range over the take, or a
 * hint when nothing is pinned. The strip reads pins, scores and ranges from the store and looks
 * each pin up by name, so the cards keep the order of pinning and follow the scrubber. Unpinning
 * goes back through the store, which also saves the list.
 */
import { Pin } from 'lucide-react';
import { clampUnit } from '../../../base/colour';
import { ownMember } from '../../../base/json';
import { Button } from '../../../ui/controls/Button';
import { icon } from '../../../ui/icons/icon';
import type { ScoreRange } from './blendshapeClip';
import { useBlendshapeClipStore } from './blendshapeClipStore';
import styles from './ClipView.module.css';
import { ScoreBar } from './ScoreBar';

export const PinIcon = icon(Pin, 12);

/** The sources that the author watches while scrubbing. */
export function PinnedSourcesStrip() {
  const pinned = useBlendshapeClipStore((take) => take.pinned);
  const scores = useBlendshapeClipStore((take) => take.scores);
  const ranges = useBlendshapeClipStore((take) => take.ranges);
  const { togglePin, unpinAll } = useBlendshapeClipStore.getState();
  if (pinned.length === 0) {
    return (
      <p className={styles.hint}>
        <PinIcon className={styles.inlineIcon} /> Pin a source in the “Sources” column below to
        watch its exact value here while you scrub.
      </p>
    );
  }
  return (
    <div>
      <div className={styles.bar}>
        <span>Pinned ({pinned.length}) · value at scrubber · min/max over clip</span>
        <Button variant="quiet" title="Unpin all" onClick={unpinAll}>
          unpin all
        </Button>
      </div>
      <div className={styles.cards}>
        {pinned.map((name) => (
          <PinnedSourceCard
            key={name}
            name={name}
            value={ownMember(scores, name) as number | undefined}
            range={ownMember(ranges, name) as ScoreRange | undefined}
            onUnpin={() => togglePin(name)}
          />
        ))}
      </div>
    </div>
  );
}

interface PinnedSourceCardProps {
  readonly name: string;
  /**
   * Undefined when the current scores don't hold this name, as can happen because pins are stored
   * apart from any take. The card then shows a dash, while a real score of zero shows 0.000.
   */
  readonly value: number | undefined;
  readonly range: ScoreRange | undefined;
  readonly onUnpin: () => void;
}

/**
 * Draws from its props alone. A missing value still gives an empty bar, and a missing range gives
 * dashes for both ends.
 */
export function PinnedSourceCard({ name, value, range, onUnpin }: PinnedSourceCardProps) {
  const label = `Unpin ${name}`;
  return (
    <div className={styles.card}>
      <div className={styles.bar}>
        <strong className={styles.name}>{name}</strong>
        <button
          type="button"
          title={label}
          aria-label={label}
          data-pinned="true"
          onClick={onUnpin}
          className={styles.pin}
        >
          <PinIcon />
        </button>
      </div>
      <span className={styles.value} data-missing={value === undefined}>
        {value === undefined ? '—' : clampUnit(value).toFixed(3)}
      </span>
      <ScoreBar value={value ?? 0} range={range} />
      <span className={styles.hint}>
        min {range?.min.toFixed(3) ?? '—'} max {range?.max.toFixed(3) ?? '—'}
      </span>
    </div>
  );
}
