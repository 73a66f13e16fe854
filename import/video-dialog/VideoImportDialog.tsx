/*
 * Puts the import dialog together: settings, result, sound switch and the footer that confirms or
 * cancels. The choices are held here and handed to both `ClipSettings` and `SequenceResult`,
 * together with one shared measurement. Changing the range or the compression measures again, and
 * confirming hands over the current options as they stand. The component stays mounted while
 * closed, which is how choices last from one clip to the next.
 */
import { Button } from '../../ui/controls/Button';
import { Switch } from '../../ui/controls/Switch';
import { DialogCard } from '../../ui/modal/DialogCard';
import { ModalOverlay } from '../../ui/modal/ModalOverlay';
import { SettingRow } from '../../ui/modal/SettingRow';
import { useFieldId } from '../../ui/modal/useFieldId';
import { ClipSettings } from './ClipSettings';
import { SequenceResult } from './SequenceResult';
import { useFrameSizes } from './useFrameSizes';
import { useVideoImportChoices } from './useVideoImportChoices';
import styles from './VideoImportDialog.module.css';
import { frameCount, rangeSeconds } from './videoImportPlan';
import type { MeasureFrameBytes, VideoImportOptions, VideoProbe } from './videoImportRequest';

interface VideoImportDialogProps {
  readonly open: boolean;
  readonly fileName: string;
  /**
   * Null while no clip waits; the dialog then renders nothing, even if `open` is true.
   */
  readonly probe: VideoProbe | null;
  readonly measureFrameBytes: MeasureFrameBytes;
  readonly onCancel: () => void;
  readonly onConfirm: (options: VideoImportOptions) => void;
}

/** Asks how a clip is to become a frame sequence, and shows what each choice costs. */
export function VideoImportDialog(props: VideoImportDialogProps) {
  const { open, fileName, probe, measureFrameBytes, onCancel, onConfirm } = props;
  const titleId = useFieldId();
  // The hooks must run before the early return below, since React needs the same hooks in the same
  // order on each render.
  const choices = useVideoImportChoices(probe);
  const { range, options } = choices;
  // Turning null on closing makes the effect in `useFrameSizes` clean up, which cancels a waiting
  // timer and drops a running measurement.
  const shown = open ? probe : null;
  const measured = useFrameSizes(shown, range, options.compression, measureFrameBytes);
  if (!shown) return null;

  // The import button depends on these seconds and not on the frame count, which is at least 1
  // even for an empty range.
  const seconds = rangeSeconds(range);
  return (
    <ModalOverlay onClose={onCancel} labelledBy={titleId}>
      <DialogCard
        width={660}
        title="Import video as sequence"
        titleId={titleId}
        subtitle="The SDK plays a sequence as numbered PNG frames, each stored whole — so length and resolution set the package size, not the video's."
        closeLabel="Cancel import"
        onClose={onCancel}
        scrollBody
        startsFocused
        footer={
          <>
            <span className={styles.files}>{frameCount(range, options.fps)} × frame%06d.png</span>
            <Button variant="quiet" onClick={onCancel}>
              Cancel
            </Button>
            <Button
              variant="primary"
              disabled={seconds <= 0}
              disabledReason={
                seconds <= 0 ? 'The range is empty — move End past Start.' : undefined
              }
              onClick={() => onConfirm(options)}
            >
              Import sequence
            </Button>
          </>
        }
      >
        <ClipSettings fileName={fileName} probe={shown} choices={choices} measured={measured} />
        <SequenceResult probe={shown} choices={choices} measured={measured} />
        <SettingRow
          label="Sound"
          note={`Adds the sound for the trimmed range (${seconds.toFixed(1)} sec) as a looping track. Has no effect if the video is silent.`}
        >
          <span className={styles.wide}>Include the video’s audio</span>
          <Switch
            aria-label="Include the video's audio"
            checked={options.includeAudio}
            onChange={choices.setIncludeAudio}
          />
        </SettingRow>
      </DialogCard>
    </ModalOverlay>
  );
}
