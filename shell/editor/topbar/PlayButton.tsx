/*
 * Draws one button that flips the preview source between playing and stopped. Its label, icon and
 * selected state follow the store's playing flag; a click may first bring the preview onto the
 * stage.
 */
import { usePreviewSource } from '../../../engine/previewSource';
import { useEnginePreview } from '../../../engine/useEnginePreview';
import { IconButton } from '../../../ui/controls/IconButton';
import { Tooltip } from '../../../ui/controls/Tooltip';
import { useShellUi } from '../../../workbench/shellUi';
import { PlayIcon, StopIcon } from '../shellIcons';

/** Starts and stops the engine preview. */
export function PlayButton() {
  const isPlaying = usePreviewSource((source) => source.playing);
  const verb = isPlaying ? 'Stop' : 'Start';

  // Stopping leaves the stage view as it is. windowOpen is read at the click, so the button
  // needn't redraw when that window opens or closes.
  const toggle = () => {
    // With the floating window open, the author sees the preview there.
    if (!isPlaying && !useEnginePreview.getState().windowOpen) {
      useShellUi.getState().setStageView('preview');
    }
    usePreviewSource.getState().setPlaying(!isPlaying);
  };

  return (
    <Tooltip text={`${verb} the engine preview`}>
      <IconButton label={`${verb} preview`} selected={isPlaying} onClick={toggle}>
        {isPlaying ? <StopIcon /> : <PlayIcon />}
      </IconButton>
    </Tooltip>
  );
}
