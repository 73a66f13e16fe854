/*
 * Builds the performance page of the open filter. Manifest and assets are first reduced to static
 * facts, which feed the cost rows, and the facts together with the runtime statistics then give
 * the verdict and the score. The verdict fills the cards and the warnings, while the live timing
 * section reads the engine by itself. Without an open filter a hint takes the place of the page.
 */
import { useMemo } from 'react';
import { useProjectStore } from '../../document/store/projectStore';
import { StatusPill } from '../../ui/controls/StatusPill';
import { LayerCosts } from './LayerCosts';
import { LiveTiming } from './LiveTiming';
import { layerCostRows } from './layerCostRows';
import { levelLabel, levelTone, scoreBandColours } from './levelDisplay';
import { PerformanceSummaryCard } from './PerformanceSummaryCard';
import styles from './PerformanceView.module.css';
import { PerformanceWarnings } from './PerformanceWarnings';
import { collectPerformanceFacts } from './performanceFacts';
import { type PerformanceScore, performanceScore } from './performanceScore';
import { type PerformanceVerdict, performanceVerdict } from './performanceVerdict';
import { useRatedStats } from './ratedStats';
import type { PerformanceLevel } from './thresholds';

/**
 * The unknown level has no sentence, so callers must rule it out before looking one up.
 */
const levelSummary: Readonly<Record<Exclude<PerformanceLevel, 'unknown'>, string>> = {
  good: 'No performance concerns',
  warning: 'A few things worth a look',
  high: 'Likely to affect performance on some devices',
};

/** How heavy the open filter is on a device, and where the weight comes from. */
export function PerformanceView() {
  const manifest = useProjectStore(({ project }) => project?.manifest);
  const assets = useProjectStore(({ project }) => project?.assets);
  const { stats, isComputersOwn } = useRatedStats();
  // Collecting facts builds a package report, so it runs again only when manifest or assets become
  // different objects. A change made in place would not be noticed here.
  const facts = useMemo(
    () => (manifest && assets ? collectPerformanceFacts(manifest, assets) : undefined),
    [manifest, assets],
  );
  const rows = useMemo(
    () => (manifest && facts ? layerCostRows(manifest, facts) : []),
    [manifest, facts],
  );
  // This return has to stay below the hooks, which React needs in the same order on every render.
  // The test of facts also narrows its type for the code that follows.
  if (!manifest || !assets || !facts) {
    return <p className={styles.empty}>Open or create a filter to see its performance.</p>;
  }
  // Verdict and score are worked out on each render, so they follow the statistics while the
  // memoised facts stay put.
  const verdict = performanceVerdict(facts, stats, isComputersOwn);
  return (
    <div className={styles.view}>
      <div className={styles.column}>
        <Header verdict={verdict} score={performanceScore(facts, stats)} />
        <div className={styles.cards}>
          {verdict.summary.map((row) => (
            <PerformanceSummaryCard key={row.resource} row={row} />
          ))}
        </div>
        <LayerCosts rows={rows} />
        {verdict.warnings.length > 0 && (
          <PerformanceWarnings warnings={verdict.warnings} manifest={manifest} assets={assets} />
        )}
        <LiveTiming />
      </div>
    </div>
  );
}

interface HeaderProps {
  readonly verdict: PerformanceVerdict;
  readonly score: PerformanceScore;
}

/**
 * An unknown overall level leaves the sentence empty but still shows the pill. The "static only"
 * remark appears when the score had no runtime measurement to go on.
 */
function Header({ verdict: { overall }, score }: HeaderProps) {
  return (
    <header className={styles.header}>
      <div className={styles.headline}>
        <h2 className={styles.title}>Performance</h2>
        <p className={styles.sentence}>{overall !== 'unknown' && levelSummary[overall]}</p>
      </div>
      <div className={styles.score}>
        <p className={styles.points}>
          <span className={styles.value} style={{ color: scoreBandColours[score.band] }}>
            {score.value}
          </span>
          /100
        </p>
        <p className={styles.band}>
          {score.label}
          {!score.measuredRuntime && ' · static only'}
        </p>
      </div>
      <StatusPill tone={levelTone[overall]}>{levelLabel[overall]}</StatusPill>
    </header>
  );
}
