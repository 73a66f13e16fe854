/*
 * Turns a package's facts and the engine's loop statistics into a score from 0 to 100 with a band.
 * performanceScore starts at 100 and takes off one penalty per rated measure plus one for the
 * frame rate. The penalties are piecewise linear, with bends at the limits shared with the
 * verdict, and their sum is rounded and clamped before the band is picked. Missing statistics
 * count as zero and cost nothing, so a package that has not run can still score 100.
 */
import type { EngineLoopStats } from '../../bridge/engine/kelvraNative';
import type { PerformanceFacts } from './performanceFacts';
import { hasMeasuredRuntime } from './performanceVerdict';
import { frameRateLimits, PERF_THRESHOLDS, type RatedMeasure } from './thresholds';

export type ScoreBand = 'excellent' | 'good' | 'fair' | 'poor';

export interface PerformanceScore {
  /** 0 to 100. */
  readonly value: number;
  readonly band: ScoreBand;
  readonly label: string;
  readonly measuredRuntime: boolean;
}

/**
 * Sorted from the highest `from` down, because scoreBand takes the first entry that fits.
 */
const bands: readonly {
  readonly from: number;
  readonly band: ScoreBand;
  readonly label: string;
}[] = [
  { from: 90, band: 'excellent', label: 'Excellent' },
  { from: 75, band: 'good', label: 'Good' },
  { from: 50, band: 'fair', label: 'Fair' },
  { from: 0, band: 'poor', label: 'Needs work' },
];

/** Points lost at the measure's high threshold, and at twice that or more. */
const penalties: Readonly<Record<RatedMeasure, readonly [atHigh: number, largest: number]>> = {
  textureEdge: [12, 22],
  textureVram: [12, 22],
  triangles: [12, 22],
  packageBytes: [10, 18],
  renderPasses: [10, 18],
  fillKilopixels: [10, 18],
};

export function performanceScore(
  facts: PerformanceFacts,
  stats: EngineLoopStats | null | undefined,
): PerformanceScore {
  const penalty =
    thresholdPenalty('textureEdge', facts.maxTextureEdge) +
    thresholdPenalty('textureVram', facts.textureDecodedBytes) +
    thresholdPenalty('triangles', facts.totalTriangles) +
    thresholdPenalty('packageBytes', facts.packageBytes) +
    thresholdPenalty('renderPasses', stats?.native?.renderPasses ?? 0) +
    thresholdPenalty('fillKilopixels', stats?.native?.renderKilopixels ?? 0) +
    fpsPenalty(stats?.fps ?? 0);
  // The largest penalties add up to 160, hence the floor at 0. Rounding comes before the band, so
  // 89.6 becomes 90 and is excellent.
  const value = Math.max(0, Math.round(100 - penalty));
  return { value, ...scoreBand(value), measuredRuntime: hasMeasuredRuntime(stats) };
}

export function thresholdPenalty(measure: RatedMeasure, value: number): number {
  const { warning, high } = PERF_THRESHOLDS[measure];
  const [atHigh, largest] = penalties[measure];
  if (value <= warning) return 0;
  // A texture edge of 3072 lies halfway between 2048 and 4096 and loses 6 of the 12 points.
  if (value <= high) return (atHigh * (value - warning)) / (high - warning);
  // At 6144 the overshoot is half of `high`, so the loss is 12 + 10 * 0.5 = 17; from 8192 on it
  // stays at 22.
  return atHigh + (largest - atHigh) * Math.min(1, (value - high) / high);
}

/** Nothing is lost for a rate that was not measured. */
export function fpsPenalty(fps: number): number {
  const { warning: smooth, high: poor } = frameRateLimits;
  if (fps <= 0 || fps >= smooth) return 0;
  // At 30 fps this gives 18 * 20 / 25 = 14.4.
  if (fps >= poor) return (18 * (smooth - fps)) / (smooth - poor);
  // Continues from 18 at 25 fps towards 40 near zero; 10 fps loses 31.2.
  return 18 + (22 * (poor - fps)) / poor;
}

function scoreBand(value: number): Pick<PerformanceScore, 'band' | 'label'> {
  const { band, label } = bands.find(({ from }) => value >= from) ?? bands[3]!;
  return { band, label };
}
