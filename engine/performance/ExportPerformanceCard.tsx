/*
 * Sums up a project's performance estimate and its export check in one card. Facts drawn from the
 * manifest and assets are combined with the preview's rated stats into a verdict and a score,
 * while the export check adds a refusal or warnings of its own. Refusals and broken parts appear
 * as callouts at the top, and lesser doubts as a list of notes. The closing all-clear depends on
 * all of these being absent, and its wording on whether the preview runs.
 */
import { useMemo } from 'react';
import type { ProjectRecord } from '../../document/projectRecord';
import { StatusPill } from '../../ui/controls/StatusPill';
import { ErrorCallout } from '../../ui/modal/ErrorCallout';
import { brokenPartsText, useEnginePreview } from '../useEnginePreview';
import styles from './ExportPerformanceCard.module.css';
import { LevelTag } from './LevelTag';
import { levelLabel, levelTone, scoreBandColours, warningColour } from './levelDisplay';
import { collectPerformanceFacts } from './performanceFacts';
import { performanceScore } from './performanceScore';
import { performanceVerdict } from './performanceVerdict';
import { useRatedStats } from './ratedStats';
import { useExportCheck } from './useExportCheck';

interface ExportPerformanceCardProps {
  readonly project: ProjectRecord;
}

/** The performance estimate in short and what speaks against shipping, for a look before it. */
export function ExportPerformanceCard({ project }: ExportPerformanceCardProps) {
  const { manifest, assets } = project;
  const { stats, isComputersOwn } = useRatedStats();
  const isRunning = useEnginePreview((preview) => preview.running);
  const broken = useEnginePreview((preview) => preview.broken);
  const { refusal, warnings: exportWarnings } = useExportCheck(project);
  // Stats can change while the project stays the same; the facts are collected again only when the
  // manifest or the assets are replaced by another object.
  const facts = useMemo(() => collectPerformanceFacts(manifest, assets), [manifest, assets]);
  // `measuredRuntime` decides whether the card explains the blank GPU and FPS figures, and
  // `isComputersOwn` which of the two reasons it gives.
  const { overall, summary, warnings, measuredRuntime } = performanceVerdict(
    facts,
    stats,
    isComputersOwn,
  );
  const score = performanceScore(facts, stats);
  const colour = scoreBandColours[score.band];
  // Export warnings come first, then those of the estimate, in one shape for one list. The key
  // joins code and pointer, so the same warning at two places in the manifest stays two entries;
  // an estimate's warning is keyed by its cause, which therefore has to be unique.
  const notes = [
    ...exportWarnings.map(({ code, locator, message }) => ({
      key: `${code} ${locator.pointer}`,
      text: message,
      level: 'warning' as const,
    })),
    ...warnings.map(({ cause, recommendation, level }) => ({
      key: cause,
      text: `${cause} ${recommendation}`,
      level,
    })),
  ];
  // The all-clear needs no refusal and a sum of zero notes and broken parts: a single export
  // warning gives 1 + 0 and hides it. A new kind of objection has to join that condition, or the
  // card would show it and still call the filter fine.
  return (
    <section aria-label="Performance" className={styles.card}>
      {refusal && <ErrorCallout text={refusal} />}
      {broken.length > 0 && <ErrorCallout text={brokenPartsText(broken)} />}
      <header className={styles.header}>
        <h3 className={styles.title}>Performance</h3>
        <span className={styles.score} title={`Performance score ${score.value} of 100`}>
          <b style={{ color: colour }}>{score.value}</b>/100{' '}
          <span style={{ color: colour }}>{score.label}</span>
        </span>
        <StatusPill tone={levelTone[overall]}>{levelLabel[overall]}</StatusPill>
      </header>
      <ul className={styles.resources}>
        {summary.map(({ resource, label, level }) => (
          <li key={resource}>
            {label}: <LevelTag level={level} />
          </li>
        ))}
      </ul>
      {notes.length > 0 && (
        <ul className={styles.warnings}>
          {notes.map(({ key, text, level }) => (
            <li key={key}>
              <span
                aria-hidden
                className={styles.dot}
                style={{ background: warningColour(level) }}
              />
              <span>{text}</span>
            </li>
          ))}
        </ul>
      )}
      {!refusal && notes.length + broken.length === 0 && (
        <p className={styles.note}>
          {isRunning
            ? 'Nothing stands out. You can export and upload as it is.'
            : 'Nothing stands out in these figures. Only the preview tells whether every shader and script runs.'}
        </p>
      )}
      {!measuredRuntime && (
        <p className={styles.note}>
          {isComputersOwn
            ? 'GPU and FPS are blank: the preview here runs at this computer’s own pace, which tells nothing of a phone.'
            : 'GPU and FPS are blank until the preview has run.'}{' '}
          Texture, geometry and package figures are current.
        </p>
      )}
    </section>
  );
}
