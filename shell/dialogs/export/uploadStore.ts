import { create } from 'zustand';
import { messageOf } from '../../../base/messageOf';
import { toast } from '../../../ui/notices/toast';

interface UploadOutcome {
  readonly error?: string;
  readonly notice?: string;
}

interface UploadState {
  readonly isUploading: boolean;
  /** Of the last upload, for the dialog that it was started from. */
  readonly outcome: UploadOutcome;
}

const idle: UploadState = { isUploading: false, outcome: {} };

/** An upload goes on when its dialog is closed, and the library takes one at a time. */
export const useUploadStore = create<UploadState>()(() => idle);

let openDialogs = 0;

/** While a dialog shows uploads, their outcome needs no notice of its own. */
export function showUploads(): () => void {
  openDialogs += 1;
  useUploadStore.setState({ outcome: {} });
  return () => {
    openDialogs -= 1;
  };
}

/** `send` gives what to tell the author when it is done. */
export async function upload(name: string, send: () => Promise<string>): Promise<void> {
  if (useUploadStore.getState().isUploading) return;
  useUploadStore.setState({ isUploading: true, outcome: {} });
  const outcome = await send().then(
    (notice): UploadOutcome => ({ notice }),
    (error): UploadOutcome => ({ error: messageOf(error) }),
  );
  useUploadStore.setState({ isUploading: false, outcome });
  if (openDialogs > 0) return;
  if (outcome.error) toast.error(`“${name}” was not uploaded`, outcome.error);
  else toast.success(`“${name}” is in your library`, outcome.notice);
}
