/*
 * Sets how long, how sharp and at which moment the previews are taken, all kept in the form.
 * Options without effect are left out: a picture has neither length nor poster time, and the
 * poster slider shows only when a PNG is wanted.
 */
import { useEnginePreview } from '../../../engine/useEnginePreview';
import { SegmentedControl } from '../../../ui/controls/SegmentedControl';
import { Slider } from '../../../ui/controls/Slider';
import { SectionLabel } from '../../../ui/modal/SectionLabel';
import styles from './ExportDialog.module.css';
import type { ExportForm } from './useExportForm';

/**
 * The segmented control works with strings, so the seconds are written as text here and turned
 * back by Number when chosen.
 */
const lengths = [4, 6, 10].map((seconds) => ({ value: `${seconds}`, label: `${seconds} sec` }));

/**
 * Any value but "high" is taken as "realtime" on change, which narrows the control's string to the
 * form's type.
 */
const qualities = [
  { value: 'realtime', label: '720p' },
  { value: 'high', label: 'High · 1080p' },
];

const formatSeconds = (seconds: number) => `${seconds.toFixed(1)} sec`;

/** How the engine renders the preview files. */
export function PreviewSection({ form }: { readonly form: ExportForm }) {
  // The poster stays half a second from either end: a length of 4 allows 0.5 to 3.5. The lower
  // bound on the maximum keeps the range from turning over for lengths under a second.
  const { source, previewLength, posterTime, outputs } = form;
  // The fallback stands outside the selector, where a new array would look like changed state on
  // each read.
  const notDrawn = useEnginePreview((preview) => preview.notDrawn) ?? [];
  return (
    <section className={styles.section}>
      <SectionLabel>Previews</SectionLabel>
      <div className={styles.option}>
        <span>Preview source</span>
        <span className={styles.source}>
          {source.name}
          {source.note && <span className={styles.aside}>{source.note}</span>}
        </span>
      </div>
      {!source.isPicture && (
        <div className={styles.option}>
          <span>Preview length</span>
          <SegmentedControl
            aria-label="Preview length"
            value={`${previewLength}`}
            items={lengths}
            onChange={(value) => form.choosePreviewLength(Number(value))}
          />
        </div>
      )}
      <div className={styles.option}>
        <span>Preview quality</span>
        <SegmentedControl
          aria-label="Preview quality"
          value={form.quality}
          items={qualities}
          onChange={(value) => form.setQuality(value === 'high' ? 'high' : 'realtime')}
        />
      </div>
      {outputs.png && !source.isPicture && (
        <div className={styles.option}>
          <span>Poster frame</span>
          <span className={styles.poster}>
            <Slider
              aria-label="Poster frame"
              min={0.5}
              max={Math.max(previewLength - 0.5, 0.5)}
              step={0.1}
              value={posterTime}
              format={formatSeconds}
              onChange={form.setPosterTime}
            />
            <span className={styles.seconds}>{formatSeconds(posterTime)}</span>
          </span>
        </div>
      )}
      {notDrawn.length > 0 && (
        <p className={styles.aside}>The previews lack: {notDrawn.join(', ')}.</p>
      )}
    </section>
  );
}
