/*
 * Draws the top of the Beauty panel: a tag that counts what would be saved, the comparison choice
 * and the reset button. The three parts read the shared beauty state through selectors and write
 * through the same change function. That function is found in the editing context, so the header
 * belongs inside the panel's provider.
 */
import { useState } from 'react';
import { pluralize } from '../../../base/pluralize';
import { Button } from '../../../ui/controls/Button';
import { SegmentedControl } from '../../../ui/controls/SegmentedControl';
import { StatusPill } from '../../../ui/controls/StatusPill';
import { beautyToManifest } from '../beautySettings';
import { type BeautyState, defaultBeautyState, isBeautyNeutral } from '../beautyState';
import styles from './BeautyPanel.module.css';
import { useBeauty, useBeautyEditing } from './beautyEditing';

type Compare = BeautyState['compare'];

const compareOptions = [
  { value: 'on', label: 'On' },
  { value: 'split', label: 'Split' },
  { value: 'off', label: 'Off' },
] as const satisfies readonly { value: Compare; label: string }[];

/**
 * Being a full record, this stops compiling if a compare mode is added without a caption.
 */
const compareCaptions: Readonly<Record<Compare, string>> = {
  on: 'Beauty · skin, makeup, lenses, reshape',
  split: 'Beauty · split down the middle',
  off: 'Beauty hidden · bare face',
};

export function BeautyHeader() {
  return (
    <header className={styles.header}>
      <div className={styles.heading}>
        <span aria-hidden className={styles.dot} />
        <h2 className={styles.title}>Beauty</h2>
        <PackageTag />
        <p className={styles.subtitle}>Skin, makeup, lenses, reshape</p>
      </div>
      <CompareChoice />
      <ResetBeauty />
    </header>
  );
}

function PackageTag() {
  // Counts top-level manifest keys: skin smoothing plus an eye colour with its intensity and rgb
  // makes 2. A state with no manifest block counts as 0.
  const count = useBeauty((state) => Object.keys(beautyToManifest(state) ?? {}).length);
  return (
    <StatusPill shape="tag" tone={count > 0 ? 'good' : 'neutral'}>
      {count > 0 ? `${pluralize(count, 'key')} in the package` : 'Nothing in the package'}
    </StatusPill>
  );
}

function CompareChoice() {
  const { change } = useBeautyEditing();
  const compare = useBeauty((state) => state.compare);
  // The cast holds because the values come from compareOptions, which is checked against Compare.
  return (
    <div className={styles.compare}>
      <SegmentedControl
        aria-label="Compare against the bare face"
        value={compare}
        onChange={(value) => change((state) => ({ ...state, compare: value as Compare }))}
        items={compareOptions}
      />
      <span className={styles.compareCaption}>{compareCaptions[compare]}</span>
    </div>
  );
}

function ResetBeauty() {
  const { change } = useBeautyEditing();
  // Neutrality ignores the compare mode and the reshape engine, so changing just those leaves the
  // button disabled.
  const isNeutral = useBeauty(isBeautyNeutral);
  const [isArmed, setArmed] = useState(false);
  // Both lines see the value from the current render: the first press arms, the second disarms and
  // resets. The compare mode is carried over, while the reshape engine falls back to its default
  // by being absent.
  const press = () => {
    setArmed(!isArmed);
    if (isArmed) change(({ compare }) => ({ ...defaultBeautyState(), compare }));
  };
  // Losing focus disarms the button, so a confirmation can't wait unnoticed. The question also
  // gives way to the plain label if the state has become neutral in the meantime.
  return (
    <div className={styles.reset}>
      <Button
        reasonOnHover
        variant={isArmed ? 'destructive' : 'quiet'}
        disabled={isNeutral}
        disabledReason="Beauty is already untouched."
        onClick={press}
        onBlur={() => setArmed(false)}
      >
        {isArmed && !isNeutral ? 'Reset skin, makeup, lenses and reshape?' : 'Reset Beauty'}
      </Button>
    </div>
  );
}
