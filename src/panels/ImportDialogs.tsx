import { VideoImportDialogHost } from '../../import/video-dialog/VideoImportDialogHost';

/** The dialogs that imports wait for. */
export default function ImportDialogs() {
  return <VideoImportDialogHost />;
}
