import { SegmentedControl } from '../../ui/controls/SegmentedControl';
import { Slider } from '../../ui/controls/Slider';
import { SettingRow } from '../../ui/modal/SettingRow';
import type { FrameCompression } from '../media/clipSource';
import { OptionSizeList } from './OptionSizeList';
import type { FrameSizes } from './useFrameSizes';
import type { VideoImportChoices } from './useVideoImportChoices';
import styles from './VideoImportDialog.module.css';
import {
  formatByteSize,
  frameCount,
  type VideoImportFrameRate,
  type VideoImportResolution,
  videoImportFrameRates,
  videoImportResolutionLabels,
  videoImportResolutions,
} from './videoImportPlan';
import type { VideoProbe } from './videoImportRequest';

export interface MeasuredFrames {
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

const resolutionItems = videoImportResolutions.map((value) => ({
  value,
  label: videoImportResolutionLabels[value],
}));
const rateItems = videoImportFrameRates.map((value) => ({ value, label: `${value} fps` }));

const inSeconds = (seconds: number) => `${seconds.toFixed(1)} sec`;

export function ClipSettings({ fileName, probe, choices, measured }: ClipSettingsProps) {
  const { resolution, rate, range, sliderMax, options } = choices;
  const { sizes, isMeasuring } = measured;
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
      <SettingRow
        label="Resolution"
        note={
          <OptionSizeList
            measuring={isMeasuring}
            entries={videoImportResolutions.map((key) => ({
              key,
              label: videoImportResolutionLabels[key],
              bytes: estimate(key, options.fps),
              active: key === resolution,
            }))}
          />
        }
      >
        <SegmentedControl
          aria-label="Frame resolution"
          value={resolution}
          items={resolutionItems}
          onChange={(value) => choices.setResolution(value as VideoImportResolution)}
        />
      </SettingRow>
      <SettingRow
        label="Frame rate"
        note={
          <OptionSizeList
            measuring={isMeasuring}
            entries={videoImportFrameRates.map((key) => ({
              key,
              label: `${frameCount(range, Number(key))}f`,
              bytes: estimate(resolution, Number(key)),
              active: key === rate,
            }))}
          />
        }
      >
        <SegmentedControl
          aria-label="Frame rate"
          value={rate}
          items={rateItems}
          onChange={(value) => choices.setRate(value as VideoImportFrameRate)}
        />
      </SettingRow>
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
