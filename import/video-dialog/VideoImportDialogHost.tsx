/*
 * Connects the request store to the dialog: a stored request opens it, and cancelling resolves
 * that request with null, confirming with the options.
 */
import { VideoImportDialog } from './VideoImportDialog';
import { type MeasureFrameBytes, useVideoImportRequest } from './videoImportRequest';

/**
 * Kept outside the component so that its identity is stable across renders, as the measuring
 * effect depends on it.
 */
const measureNothing: MeasureFrameBytes = async () => 0;

/** Shows the dialog whenever an import waits for it. */
export function VideoImportDialogHost() {
  const request = useVideoImportRequest((store) => store.request);
  return (
    <VideoImportDialog
      open={request !== null}
      fileName={request?.fileName ?? ''}
      probe={request?.probe ?? null}
      measureFrameBytes={request?.measureFrameBytes ?? measureNothing}
      onCancel={() => request?.resolve(null)}
      onConfirm={(options) => request?.resolve(options)}
    />
  );
}
