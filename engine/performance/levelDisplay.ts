/*
 * Holds the words, tones and colours for levels and score bands, so that tags, warnings and the
 * header agree. The Record types make the compiler demand an entry for every new level or band.
 */
import type { StatusTone } from '../../ui/controls/StatusPill';
import type { ScoreBand } from './performanceScore';
import type { PerformanceLevel } from './thresholds';

export const levelLabel: Readonly<Record<PerformanceLevel, string>> = {
  good: 'Good',
  warning: 'Warning',
  high: 'High',
  unknown: '—',
};

export const levelTone: Readonly<Record<PerformanceLevel, StatusTone>> = {
  good: 'good',
  warning: 'warning',
  high: 'error',
  unknown: 'neutral',
};

export const scoreBandColours: Readonly<Record<ScoreBand, string>> = {
  excellent: 'var(--good)',
  good: 'var(--good)',
  fair: 'var(--t-beauty)',
  poor: 'var(--bad)',
};

/**
 * Every level other than high shares the milder colour, unknown included.
 */
export const warningColour = (level: PerformanceLevel) =>
  level === 'high' ? 'var(--bad)' : 'var(--t-beauty)';
