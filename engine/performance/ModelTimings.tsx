/*
 * Lists how long the face models took on the CPU, leaving out stages that didn't run. The models
 * get bars drawn against the slowest of them, and the supporting steps follow as plain figures,
 * because they take no part in that scale. The closing note gives the engine's own total, not a
 * sum of the rows.
 */
import type { NativeSplit } from '../../bridge/engine/kelvraNative';
import { modelSetLabels, type PreviewModelSet } from '../previewSource';
import styles from './LiveTiming.module.css';
import { TimingBar } from './TimingBar';

interface ModelTimingsProps {
  readonly native: NativeSplit;
  readonly modelSet: PreviewModelSet;
}

const modelRows = [
  ['Face detect', 'locateMs'],
  ['Face mesh', 'meshMs'],
  ['Blendshapes', 'expressionMs'],
  ['Segmentation', 'matteMs'],
  ['Hair matte', 'hairMs'],
] as const;

const sideFigures = [
  ['Tensor build', 'tensorMs'],
  ['Solve + smooth', 'submitMs'],
  ['Crop draw', 'cropDrawMs'],
  ['Crop read', 'cropReadMs'],
] as const;

type TimingKey = (typeof modelRows | typeof sideFigures)[number][1];

/** Anything below this is a stage that did not run. */
const shownFromMs = 0.005;

export function ModelTimings({ native, modelSet }: ModelTimingsProps) {
  // Two decimals are printed, so a stage under the limit would read as 0.00 ms. With no stage
  // above it the whole section disappears.
  const hasRun = ([, key]: readonly [string, TimingKey]) => native[key] > shownFromMs;
  const models = modelRows.filter(hasRun);
  const figures = sideFigures.filter(hasRun);
  if (models.length === 0 && figures.length === 0) return null;
  // The small floor keeps the scale finite and above zero when only side figures remain. With
  // models at 4 ms and 1 ms, the bars fill 100% and 25% of the track.
  const longest = Math.max(0.000001, ...models.map(([, key]) => native[key]));
  return (
    <section className={styles.group}>
      <h4 className={styles.heading}>Face models — CPU inference · {modelSetLabels[modelSet]}</h4>
      {models.map(([label, key]) => (
        <TimingBar
          key={key}
          label={label}
          value={native[key]}
          scale={longest}
          figure={`${native[key].toFixed(2)} ms`}
        />
      ))}
      {figures.length > 0 && (
        <p className={styles.figures}>
          {figures.map(([label, key]) => (
            <span key={key}>
              {label} <b>{native[key].toFixed(2)} ms</b>
            </span>
          ))}
        </p>
      )}
      <p className={styles.note}>
        TFLite CPU time per model on this machine — {native.modelsMs.toFixed(2)} ms total across
        stages. The number to compare between model builds.
      </p>
    </section>
  );
}
