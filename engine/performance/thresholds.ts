export type PerformanceLevel = 'good' | 'warning' | 'high' | 'unknown';

const mebibyte = 1024 * 1024;

/** From `warning` on a value is worth a look, from `high` on it hurts. */
export const PERF_THRESHOLDS = {
  textureEdge: { warning: 2048, high: 4096 },
  textureVram: { warning: 64 * mebibyte, high: 192 * mebibyte },
  packageBytes: { warning: 10 * mebibyte, high: 30 * mebibyte },
  triangles: { warning: 150_000, high: 500_000 },
  renderPasses: { warning: 26, high: 40 },
  fillKilopixels: { warning: 28_000, high: 60_000 },
} as const;

export type RatedMeasure = keyof typeof PERF_THRESHOLDS;

/** Frames per second below which a rate is worth a look, or hurts. */
export const frameRateLimits = { warning: 50, high: 25 } as const;

export function rateMeasure(measure: RatedMeasure, value: number): PerformanceLevel {
  const { warning, high } = PERF_THRESHOLDS[measure];
  if (value >= high) return 'high';
  return value >= warning ? 'warning' : 'good';
}

export function rateFrameRate(fps: number): PerformanceLevel {
  if (!(fps > 0)) return 'unknown';
  if (fps < frameRateLimits.high) return 'high';
  return fps < frameRateLimits.warning ? 'warning' : 'good';
}

const order: readonly PerformanceLevel[] = ['unknown', 'good', 'warning', 'high'];

export function worstLevel(...levels: readonly PerformanceLevel[]): PerformanceLevel {
  return order[Math.max(...levels.map((level) => order.indexOf(level)))] ?? 'good';
}
