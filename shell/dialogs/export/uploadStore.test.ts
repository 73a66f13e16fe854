/*
 * Follows one upload whose dialog closes midway and another that fails, with the app's own upload
 * and toast stores.
 */
import { expect, test } from 'vitest';
import { useToastStore } from '../../../ui/notices/toastStore';
import { showUploads, upload, useUploadStore } from './uploadStore';

test('an upload outlives its dialog, bars a second one, and tells how it ended', async () => {
  const closeDialog = showUploads();
  // Receives the promise's `resolve`, which keeps the first upload pending until the test ends it.
  let finish = (_: string) => {};
  const first = upload('Hat', () => new Promise((resolve) => (finish = resolve)));
  closeDialog();
  const closeNext = showUploads();
  let isSentTwice = false;
  await upload('Hat', async () => {
    isSentTwice = true;
    return '';
  });
  expect([isSentTwice, useUploadStore.getState().isUploading]).toEqual([false, true]);
  // With no dialog left open, the outcome has to appear as a notice.
  closeNext();
  finish('Revision 2.');
  await first;

  await upload('Cap', () => Promise.reject(new Error('HTTP 500')));
  const notices = useToastStore.getState().items.map(({ title, detail }) => [title, detail]);
  expect(notices).toEqual([
    ['“Hat” is in your library', 'Revision 2.'],
    ['“Cap” was not uploaded', 'HTTP 500'],
  ]);
});
