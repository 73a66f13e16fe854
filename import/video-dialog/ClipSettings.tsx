/*
 * Renders the rows in which a clip's compression, resolution, frame rate and range are set, and
 * prices the resolution and rate options. It keeps no state: values and setters come from
 * `choices`, and the bytes of one encoded frame per resolution come from `measured`. A change goes
 * up through a setter and returns as new props, from which the estimates are multiplied out again
 * on the next render. A new rate or resolution therefore needs no new measurement, while a new
 * range or compression starts one in `useFrameSizes`.
 */
import { SegmentedControl } from '../../ui/controls/SegmentedControl';
import { Slider } from '../../ui/controls/Slider';
import { SettingRow } from '../../ui/modal/SettingRow';
import type { FrameCompression } from '../media/clipSource';
import { SizedChoice } from './SizedChoice';
import type { FrameSizes } from './useFrameSizes';
import type { VideoImportChoices } from './useVideoImportChoices';
import styles from './VideoImportDialog.module.css';
import {
  formatByteSize,
  frameCount,
  type VideoImportResolution,
  videoImportFrameRates,
  videoImportResolutionLabels,
  videoImportResolutions,
} from './videoImportPlan';
import type { VideoProbe } from './videoImportRequest';

/**
 * What `useFrameSizes` returns, passed on unchanged so that the settings and the result work from
 * the same measurement.
 */
export interface MeasuredFrames {
  /**
   * A resolution is absent when its frame has not been measured or could not be. While a new
   * measurement runs, the previous sizes stay here.
   */
  readonly sizes: FrameSizes;
  readonly isMeasuring: boolean;
}

interface ClipSettingsProps {
  readonly fileName: string;
  readonly probe: VideoProbe;
  readonly choices: VideoImportChoices;
  readonly measured: MeasuredFrames;
}

const compressions: readonly { value: FrameCompression; label: string; note: string }[] = [
  {
    value: 'lossless',
    label: 'Lossless',
    note: 'Every colour kept. RGB with adaptive filtering — no alpha channel to waste.',
  },
  {
    value: 'palette',
    label: '256 colours',
    note: 'Quantised and dithered. Roughly a third the size; gradients may band.',
  },
];

/**
 * One decimal matches the 0.1 step of the sliders.
 */
const inSeconds = (seconds: number) => `${seconds.toFixed(1)} sec`;

export function ClipSettings({ fileName, probe, choices, measured }: ClipSettingsProps) {
  const { resolution, rate, range, sliderMax, options } = choices;
  const { sizes, isMeasuring } = measured;
  // Multiplies one frame's bytes by the frame count: 720 KB at 4 seconds and 12 fps is 48 frames,
  // shown as 34 MB. An unmeasured resolution gives null rather than 0, so that it is not shown as
  // a size.
  const estimate = (at: VideoImportResolution, fps: number) => {
    const bytes = sizes[at];
    return bytes === undefined ? null : bytes * frameCount(range, fps);
  };
  const source = [
    fileName,
    `${probe.width}×${probe.height}`,
    inSeconds(probe.duration),
    formatByteSize(probe.fileBytes),
  ].join(' · ');
  // Start and End share one scale, so equal positions mean equal times. The end may pass what the
  // rate allows on the slider, and the setter then pulls it back.
  const bounds = { min: 0, max: sliderMax, step: 0.1, format: inSeconds };

  return (
    <div>
      <SettingRow label="Source">
        <span className={styles.source}>{source}</span>
      </SettingRow>
      <SettingRow
        label="Compression"
        note={compressions.find(({ value }) => value === options.compression)?.note}
      >
        <SegmentedControl
          aria-label="Frame compression"
          value={options.compression}
          items={compressions}
          onChange={(value) => choices.setCompression(value as FrameCompression)}
        />
      </SettingRow>
      <SizedChoice
        label="Resolution"
        name="Frame resolution"
        value={resolution}
        items={videoImportResolutions.map((value) => {
          const label = videoImportResolutionLabels[value];
          return { value, label, sizeLabel: label, bytes: estimate(value, options.fps) };
        })}
        measuring={isMeasuring}
        onChange={choices.setResolution}
      />
      <SizedChoice
        label="Frame rate"
        name="Frame rate"
        value={rate}
        items={videoImportFrameRates.map((value) => ({
          value,
          label: `${value} fps`,
          sizeLabel: `${frameCount(range, Number(value))}f`,
          bytes: estimate(resolution, Number(value)),
        }))}
        measuring={isMeasuring}
        onChange={choices.setRate}
      />
      <SettingRow label="Start">
        <Slider
          {...bounds}
          aria-label="Sequence start"
          className={styles.wide}
          value={range.start}
          onChange={choices.setStart}
        />
        <span className={styles.seconds}>{inSeconds(range.start)}</span>
      </SettingRow>
      <SettingRow label="End">
        <Slider
          {...bounds}
          aria-label="Sequence end"
          className={styles.wide}
          value={range.end}
          onChange={choices.setEnd}
        />
        <span className={styles.seconds}>{inSeconds(range.end)}</span>
      </SettingRow>
    </div>
  );
}
