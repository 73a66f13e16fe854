/*
 * Runs the dialog in a browser through its host and the request function, as an import would. Fake
 * measuring functions stand for the encoder, which lets the tests choose sizes, failures and the
 * moment a measurement ends. Each request is answered before its test ends, by confirming or by
 * Escape.
 */
import { expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import { mount } from '../../ui/testing/mount';
import { VideoImportDialogHost } from './VideoImportDialogHost';
import { requestVideoImportOptions } from './videoImportRequest';

/**
 * 3,000,000 bytes are 2.86 MB of 1024 × 1024 bytes, hence the "2.9 MB" below.
 */
const clip = { width: 1080, height: 1920, duration: 10, fileBytes: 3_000_000 };
const dialog = page.getByRole('dialog', { name: 'Import video as sequence' });

test('measures real frames, answers with the choices, and keeps them for the next clip', async () => {
  mount(
    <>
      <button type="button">Opener</button>
      <VideoImportDialogHost />
    </>,
  );
  // The click gives the opener the focus, which must return to it after the import.
  await page.getByRole('button', { name: 'Opener' }).click();
  // Gives as many KB as there are lines, so a size on screen tells which resolution it belongs to.
  const measure = vi.fn(async (lines: number | null) => (lines ?? 1920) * 1024);
  const first = requestVideoImportOptions('walk.mp4', clip, measure);
  await expect.element(dialog.getByText('walk.mp4 · 1080×1920 · 10.0 sec · 2.9 MB')).toBeVisible();
  await expect.element(dialog.getByText('about 720 KB per frame')).toBeVisible();
  // The 2 is the middle of the initial range, 0 to 4 seconds.
  expect(measure.mock.calls).toEqual([null, 1080, 720, 540].map((lines) => [lines, 2, 'lossless']));
  expect(document.querySelector('[role=dialog]')?.contains(document.activeElement)).toBe(true);

  await dialog.getByRole('radio', { name: '24 fps' }).click();
  await dialog.getByRole('radio', { name: '540p' }).click();
  dialog.getByRole('slider', { name: 'Sequence end' }).element().focus();
  // End asks for 10 seconds, but 120 frames at 24 fps cover 5, so the range is cut there.
  await userEvent.keyboard('{End}');
  await expect.element(dialog.getByText('120 × frame%06d.png')).toBeVisible();
  await expect.element(dialog.getByText('about 540 KB per frame')).toBeVisible();
  await dialog.getByRole('button', { name: 'Import sequence' }).click();
  expect(await first).toEqual({
    maxEdge: 540,
    fps: 24,
    startSeconds: 0,
    endSeconds: 5,
    compression: 'lossless',
    includeAudio: false,
  });
  expect(document.activeElement?.textContent).toBe('Opener');

  // The copy is a new probe object, which resets the range to 4 seconds; rate and resolution stay
  // as chosen.
  const failing = requestVideoImportOptions('run.mp4', { ...clip }, async () => {
    throw new Error('no frame');
  });
  await expect.element(dialog.getByText('could not measure')).toBeVisible();
  await expect.element(dialog.getByText('4.0 sec at 24 fps')).toBeVisible();
  await expect.element(dialog.getByRole('radio', { name: '540p' })).toBeChecked();
  dialog.getByRole('slider', { name: 'Sequence end' }).element().focus();
  await userEvent.keyboard('{Home}');
  await expect.element(dialog.getByText('The range is empty — move End past Start.')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  expect(await failing).toBeNull();
});

test('drops a measurement that the author has moved past, and stops when the dialog closes', async () => {
  mount(<VideoImportDialogHost />);
  const finish: ((bytes: number) => void)[] = [];
  const measure = vi.fn(() => new Promise<number>((resolve) => finish.push(resolve)));
  const answer = requestVideoImportOptions('walk.mp4', clip, measure);
  await vi.waitUntil(() => finish.length === 1);
  await dialog.getByRole('radio', { name: '256 colours' }).click();
  await vi.waitUntil(() => finish.length === 2);
  // The late answer belongs to the old compression, so its loop must stop without asking for
  // another resolution.
  finish[0]?.(1024);
  await userEvent.keyboard('{Escape}');
  expect(await answer).toBeNull();
  finish[1]?.(1024);
  // Gives the second loop time to go on, if it wrongly would, before the calls are counted.
  await new Promise(requestAnimationFrame);
  expect(measure).toHaveBeenCalledTimes(2);
});
