/*
 * Answers the page's request for a frame sequence, passing its video field through
 * `asOptionalBytes` first.
 */
import { asOptionalBytes } from '../bytes';
import { handle } from '../ipc';
import { extractSequence } from './extractSequence';

export function registerVideoHandlers(): void {
  handle('video:extractSequence', (_event, request) =>
    extractSequence({ ...request, video: asOptionalBytes(request.video) }),
  );
}
