/*
 * Ranks the render passes of a frame from costliest to cheapest and draws a bar for each. One
 * flag, isTimed, decides the cost, the scale, the labels, the figures and the wording, so a list
 * never mixes milliseconds with pixels.
 */
import type { EnginePass, NativeSplit } from '../../bridge/engine/kelvraNative';
import styles from './LiveTiming.module.css';
import { TimingBar } from './TimingBar';

interface PassBreakdownProps {
  readonly native: NativeSplit;
  readonly passes: readonly EnginePass[];
}

/** By GPU time where the engine could take it, else by the pixels that each pass fills. */
export function PassBreakdown({ native, passes }: PassBreakdownProps) {
  const isTimed = native.passTimed === true;
  const costOf = ({ ms, kilopixels }: EnginePass) => (isTimed ? ms : kilopixels) ?? 0;
  // Sorts a copy, which leaves the caller's read-only list as it was. A pass without the chosen
  // figure costs 0.
  const sorted = passes.toSorted((a, b) => costOf(b) - costOf(a));
  // At least 1, so that a frame without fill doesn't divide by zero.
  const frameFill = Math.max(1, native.renderKilopixels);
  // Timed bars are relative to the slowest pass, fill bars to the whole frame: 500 of 2,000
  // kilopixels give a 25% bar and the figure 25%.
  const scale = isTimed ? Math.max(0.000001, ...sorted.map(costOf)) : frameFill;
  return (
    <section className={styles.group}>
      <h4 className={styles.heading}>{isTimed ? 'By stage — GPU time' : 'Passes by fill'}</h4>
      {sorted.map((pass, index) => (
        <TimingBar
          key={index}
          label={isTimed ? timedName(pass) : `${pass.count}× ${pass.w}×${pass.h}`}
          value={costOf(pass)}
          scale={scale}
          figure={
            isTimed
              ? `${costOf(pass).toFixed(2)} ms`
              : `${Math.round((costOf(pass) / frameFill) * 100)}%`
          }
        />
      ))}
      <p className={styles.note}>
        {isTimed
          ? 'Real GPU time per stage, measured on this machine. “shader pass” = your chain passes; “other” = uncategorised engine work.'
          : 'Ranked by pixels filled, not GPU time — a full-frame pass dwarfs a small face crop.'}
      </p>
    </section>
  );
}

const timedName = ({ label, count }: EnginePass) =>
  `${label || 'other'}${count > 1 ? ` ×${count}` : ''}`;
