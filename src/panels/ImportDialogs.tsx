/*
 * Mounts the hosts of the video and model import dialogs side by side, with no props.
 */
import { VideoImportDialogHost } from '../../import/video-dialog/VideoImportDialogHost';
import { ModelImportDialogHost } from '../../scene/import-dialog/ModelImportDialogHost';

/** The dialogs that imports wait for. */
export default function ImportDialogs() {
  return (
    <>
      <VideoImportDialogHost />
      <ModelImportDialogHost />
    </>
  );
}
