/*
 * Lays out the path from face to model in three columns that read the same store. The first lists
 * the current scores, the second multiplies them by the weights in the bindings, and the third
 * shows the weights that the models last published, or sliders when the drive mode is manual.
 * Bindings and morph names arrive as props, while scores, ranges, pins and weights come from the
 * store, so scrubbing the take redraws the columns without the parent taking part.
 */
import { useState } from 'react';
import { ownMember } from '../../../base/json';
import { Button } from '../../../ui/controls/Button';
import { Checkbox } from '../../../ui/controls/Checkbox';
import { classNames } from '../../../ui/controls/classNames';
import { Slider } from '../../../ui/controls/Slider';
import { normaliseMorphName } from '../../models/morphNames';
import {
  type MorphBindings,
  morphBindingSource,
  morphBindingWeight,
} from '../../rig/morphBindings';
import type { ScoreRange } from './blendshapeClip';
import { useBlendshapeClipStore } from './blendshapeClipStore';
import styles from './ClipView.module.css';
import { PinIcon } from './PinnedSourcesStrip';
import { ScoreBar } from './ScoreBar';

interface BlendshapeFlowColumnsProps {
  readonly morphNames: readonly string[];
  readonly bindings: MorphBindings;
}

/** How the face's scores become a model's shapes: from the sources through the bindings to the morphs. */
export const BlendshapeFlowColumns = ({ morphNames, bindings }: BlendshapeFlowColumnsProps) => (
  <div className={styles.columns}>
    <Sources />
    <Bindings bindings={bindings} />
    <Morphs morphNames={morphNames} />
  </div>
);

/**
 * A score must exceed this to count as active, so exactly 0.02 is hidden. The checkbox's tooltip
 * spells out the same number and has to change with it.
 */
const restingScore = 0.02;

/**
 * Lists the scores of the moment, strongest first, with the pinned ones on top. The filter is
 * local state, so it starts switched on whenever the column mounts.
 */
function Sources() {
  const scores = useBlendshapeClipStore((take) => take.scores);
  const ranges = useBlendshapeClipStore((take) => take.ranges);
  const pinned = useBlendshapeClipStore((take) => take.pinned);
  const { togglePin } = useBlendshapeClipStore.getState();
  const [isActiveOnly, setActiveOnly] = useState(true);

  // With scores of 0.01, 0.3 and 0.5 and the filter on, this gives 0.5 then 0.3; the 0.01 stays
  // only if it is pinned.
  const rows = Object.entries(scores)
    .filter(([name, value]) => !isActiveOnly || value > restingScore || pinned.includes(name))
    .sort(([, one], [, other]) => other - one);
  // Pinned rows keep the order of pinning, so they don't jump about while the scores change. A pin
  // whose name has no current score matches no row and drops out. The second part leaves pinned
  // names out, as they would otherwise show twice under the same key.
  const shown = [
    ...pinned.flatMap((name) => rows.filter((row) => row[0] === name)),
    ...rows.filter(([name]) => !pinned.includes(name)),
  ];
  return (
    <section aria-label="Sources">
      <div className={styles.bar}>
        <h4>Sources (input)</h4>
        <span title="Hide sources resting below 0.02. Pinned sources stay visible either way.">
          <Checkbox label="active only" checked={isActiveOnly} onChange={setActiveOnly} />
        </span>
      </div>
      {shown.length === 0 && <p className={styles.hint}>Play a clip to see which sources fire.</p>}
      {shown.map(([name, value]) => {
        const isPinned = pinned.includes(name);
        const action = isPinned ? `Unpin ${name}` : `Pin ${name} to the strip above`;
        // Without a range the tooltip falls back to the bare name and the bar draws no marks.
        const range = ownMember(ranges, name) as ScoreRange | undefined;
        return (
          <div key={name} className={styles.row}>
            <button
              type="button"
              title={action}
              aria-label={action}
              data-pinned={isPinned}
              className={styles.pin}
              onClick={() => togglePin(name)}
            >
              <PinIcon />
            </button>
            <span
              className={styles.name}
              data-pinned={isPinned}
              title={
                range
                  ? `${name} — clip min ${range.min.toFixed(3)}, max ${range.max.toFixed(3)}`
                  : name
              }
            >
              {name}
            </span>
            <ScoreBar value={value} range={range} />
            <span className={styles.value}>{value.toFixed(3)}</span>
          </div>
        );
      })}
    </section>
  );
}

/**
 * Gives each binding its own row, so a morph with two sources takes two rows, and both show the
 * same published weight in brackets.
 */
function Bindings({ bindings }: Pick<BlendshapeFlowColumnsProps, 'bindings'>) {
  const scores = useBlendshapeClipStore((take) => take.scores);
  const resolved = useBlendshapeClipStore((take) => take.resolvedWeights);
  // Keyed by normalised name, and looked up the same way below, so that a source spelled
  // differently in a binding can still find its score. If two names normalise alike, the later one
  // wins.
  const byName = new Map(
    Object.entries(scores).map(([name, value]) => [normaliseMorphName(name), value]),
  );
  const rows = Object.entries(bindings).flatMap(([morph, bound]) =>
    bound.map((binding) => {
      const source = morphBindingSource(binding);
      // A source that the current scores lack counts as 0, so its row stays visible.
      const score = byName.get(normaliseMorphName(source)) ?? 0;
      return { morph, source, score, weight: morphBindingWeight(binding) };
    }),
  );
  // The figure after the arrow is this binding's own product, held within 0 and 1: a score of 0.70
  // with weight 2 makes 1.4 and shows 1.00. The bracketed figure is read from the published
  // weights instead, so the two can differ.
  return (
    <section aria-label="Bindings">
      <div className={styles.bar}>
        <h4>Bindings (source × weight → morph)</h4>
      </div>
      {rows.length === 0 && (
        <p className={styles.hint}>No bindings yet. Add them in the Blendshapes panel.</p>
      )}
      {rows.map(({ morph, source, score, weight }, index) => (
        <div key={index} className={classNames(styles.row, styles.binding)}>
          <span className={styles.name}>{source}</span>
          <span className={styles.value}>
            {score.toFixed(2)} × {weight} → {Math.min(Math.max(score * weight, 0), 1).toFixed(2)}
          </span>
          <span className={styles.morph}>
            {morph} ({((ownMember(resolved, morph) as number) ?? 0).toFixed(2)})
          </span>
        </div>
      ))}
    </section>
  );
}

/**
 * In manual mode each morph gets a slider that writes to manualWeights; in clip mode it gets a bar
 * that only displays resolvedWeights.
 */
function Morphs({ morphNames }: Pick<BlendshapeFlowColumnsProps, 'morphNames'>) {
  const driveMode = useBlendshapeClipStore((take) => take.driveMode);
  const isManual = driveMode === 'manual';
  // Picks one of two objects already in the store rather than building a new one, so a redraw
  // follows only when that object is replaced or the mode changes.
  const weights = useBlendshapeClipStore((take) =>
    isManual ? take.manualWeights : take.resolvedWeights,
  );
  const { setDriveMode, setManualWeight, clearManualWeights } = useBlendshapeClipStore.getState();
  return (
    <section aria-label="Model morphs">
      <div className={styles.bar}>
        <h4>Model morphs (output)</h4>
      </div>
      <div className={styles.bar}>
        {(['clip', 'manual'] as const).map((mode) => (
          <Button
            key={mode}
            variant={mode === driveMode ? 'primary' : 'secondary'}
            aria-pressed={mode === driveMode}
            onClick={() => setDriveMode(mode)}
          >
            {mode === 'clip' ? 'Clip' : 'Manual'}
          </Button>
        ))}
        {isManual && (
          <Button variant="quiet" title="Reset all morphs to 0" onClick={clearManualWeights}>
            reset
          </Button>
        )}
      </div>
      {morphNames.map((morph) => {
        // Morphs without an entry read as 0, which is how the reset button works: it empties the
        // map instead of writing zeros.
        const weight = (ownMember(weights, morph) as number) ?? 0;
        return (
          <div key={morph} className={styles.row}>
            <span className={styles.name} title={morph}>
              {morph}
            </span>
            {isManual ? (
              <Slider
                aria-label={morph}
                className={styles.scrub}
                value={weight}
                onChange={(value) => setManualWeight(morph, value)}
              />
            ) : (
              <ScoreBar value={weight} colour="var(--accent)" />
            )}
            <span className={styles.value}>{weight.toFixed(2)}</span>
          </div>
        );
      })}
    </section>
  );
}
