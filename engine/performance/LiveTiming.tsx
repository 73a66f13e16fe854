/*
 * Shows the timings that the running preview reports: a list of headline figures, then bars per
 * face model, then bars per render pass. Everything below the heading depends on the preview
 * running and its statistics carrying a native part; until then two lines of advice stand in their
 * place. The chosen model set lives in the preview source store, so the switch writes there and
 * the new value comes back through the selector. The same statistics object feeds the readouts and
 * both groups of bars, which keeps their figures from one sample.
 */
import type { EngineLoopStats, NativeSplit } from '../../bridge/engine/kelvraNative';
import { usePreviewSource } from '../previewSource';
import { useEnginePreview } from '../useEnginePreview';
import styles from './LiveTiming.module.css';
import { ModelSetSwitch } from './ModelSetSwitch';
import { ModelTimings } from './ModelTimings';
import { PassBreakdown } from './PassBreakdown';
import { PerformanceSection } from './PerformanceSection';

/** What the running engine measured, refreshed with its statistics. */
export function LiveTiming() {
  const running = useEnginePreview((preview) => preview.running);
  const stats = useEnginePreview((preview) => preview.stats);
  // A non-null notDrawn marks the computer's own preview engine. It hides the model switch, adds
  // the note about whose timing this is, and suppresses the note about untimed passes.
  const isPreviewEngine = useEnginePreview((preview) => preview.notDrawn !== null);
  const modelSet = usePreviewSource((source) => source.modelSet);
  // The setter is taken from the store's current state, not through a selector, so it adds no
  // subscription of its own.
  const { setModelSet } = usePreviewSource.getState();
  return (
    <PerformanceSection
      title="Live engine timing"
      control={
        isPreviewEngine ? undefined : <ModelSetSwitch value={modelSet} onChange={setModelSet} />
      }
    >
      {running && stats?.native ? (
        <div className={styles.block}>
          {isPreviewEngine && (
            <p className={styles.note}>This computer’s preview, not a phone’s.</p>
          )}
          <Readouts stats={stats} native={stats.native} />
          <ModelTimings native={stats.native} modelSet={modelSet} />
          {stats.native.passTimed === false && !isPreviewEngine && (
            <p className={styles.note}>{untimedNote(stats.native.passTimingReason)}</p>
          )}
          {stats.native.passBreakdown && stats.native.passBreakdown.length > 0 && (
            <PassBreakdown native={stats.native} passes={stats.native.passBreakdown} />
          )}
        </div>
      ) : (
        <div className={styles.hint}>
          <p>Run the preview to measure the live frame rate and per-pass cost.</p>
          <p>The summary and per-layer facts above are read from the filter and are current now.</p>
        </div>
      )}
    </PerformanceSection>
  );
}

const untimedNotes = new Map([
  ['disjoint', 'GPU clock reported unreliable this frame — showing fill instead of time.'],
  ['no-ext-fns', 'This GPU backend does not expose per-pass timing — showing fill instead.'],
]);

/**
 * A reason that the map doesn't list falls back to the measuring message. The caller asks only
 * when passTimed is exactly false, so an engine that leaves the field out shows no note.
 */
const untimedNote = (reason: string | null | undefined) =>
  untimedNotes.get(reason ?? '') ?? 'Measuring GPU time per pass…';

interface ReadoutsProps {
  readonly stats: EngineLoopStats;
  readonly native: NativeSplit;
}

/**
 * Fill arrives in thousands of pixels and is shown in whole millions: 12,400 kilopixels become 12
 * MP. The memory entry is left out when the statistics hold none.
 */
function Readouts({ stats: { fps, frame, memory }, native }: ReadoutsProps) {
  return (
    <dl className={styles.readouts}>
      <EngineTimingStat label="Frame rate" value={`${fps} fps`} />
      <EngineTimingStat label="Frame time" value={`${frame.toFixed(1)} ms`} />
      <EngineTimingStat label="ML inference" value={`${native.modelsMs.toFixed(2)} ms`} />
      <EngineTimingStat label="Render passes" value={`${native.renderPasses}`} />
      <EngineTimingStat label="Fill" value={`${Math.round(native.renderKilopixels / 1000)} MP`} />
      <EngineTimingStat
        label="Output"
        value={`${native.framebufferWidth}×${native.framebufferHeight}`}
      />
      {memory && <EngineTimingStat label="Memory" value={`${memory.rssMiB} MiB`} />}
    </dl>
  );
}

function EngineTimingStat({ label, value }: { readonly label: string; readonly value: string }) {
  return (
    <div className={styles.stat}>
      <dt>{label}</dt>
      <dd>{value}</dd>
    </div>
  );
}
