/*
 * Runs the update dialog in a real browser against a fake updates API placed on the window. One
 * test walks a required update through a failed download, a second try and a failed install; the
 * other starts with no API and adds it later.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { UpdatesApi } from '../../bridge/channels';
import { mount } from '../../ui/testing/mount';
import { UpdateDialog } from './UpdateDialog';

/**
 * Exact, so that "Download" doesn't match the button while it reads "Downloading…".
 */
const button = (name: string) => page.getByRole('button', { name, exact: true });

const update = {
  updateAvailable: true,
  forceUpdate: false,
  currentVersion: '0.1.0',
  latestVersion: '0.2.0',
  releaseNotes: '<b>Plain</b>\ntext',
  download: { url: 'https://x/y', sha256: 'ab', bytes: 500_000 },
};

// The second test relies on this: it needs to start without the API.
afterEach(() => {
  delete window.kelvraUpdates;
});

test('a required update can only be installed, and a failed download be tried again', async () => {
  // The first call rejects, later ones resolve to the installer's path.
  const download = vi
    .fn(async () => '/tmp/installer')
    .mockRejectedValueOnce(new Error('Failed its checksum check.'));
  const install = vi.fn(async () => ({ ok: false, error: 'No installer.' }));
  const api: Partial<UpdatesApi> = { download, install, onProgress: () => () => {} };
  window.kelvraUpdates = api as UpdatesApi;
  const onClose = vi.fn();
  mount(<UpdateDialog seed={{ ...update, forceUpdate: true }} onClose={onClose} />);

  // 500,000 bytes / 1024 = 488.3, shown rounded.
  await expect.element(page.getByText('488 KB')).toBeVisible();
  // The tags are expected as visible text, not as bold type.
  await expect.element(page.getByText('<b>Plain</b>')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  // A click near the corner lands on the veil, outside the card.
  const veil = document.querySelector('[data-kelvra-overlay]')!;
  await userEvent.click(veil, { position: { x: 5, y: 5 } });
  expect(onClose).not.toHaveBeenCalled();
  // The single button is Download: neither Close nor Later is offered.
  expect(page.getByRole('button').elements()).toHaveLength(1);

  await button('Download').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('Failed its checksum check.');
  await button('Download').click();
  await button('Install and quit').click();
  await expect.element(page.getByRole('alert')).toHaveTextContent('No installer.');
  expect(install).toHaveBeenCalledWith('/tmp/installer');
});

test('without a result the dialog checks by itself, and says where updates can be had', async () => {
  const onClose = vi.fn();
  mount(<UpdateDialog onClose={onClose} />);
  const message = 'Updates are only available in the installed Studio app.';
  await expect.element(page.getByRole('alert')).toHaveTextContent(message);
  const check = vi.fn(async () => ({ ok: true, data: { ...update, updateAvailable: false } }));
  // Set after mounting, so this passes only if a new try looks the API up again.
  window.kelvraUpdates = { check } as Partial<UpdatesApi> as UpdatesApi;
  await button('Try again').click();
  await expect.element(page.getByRole('heading', { name: 'You’re up to date' })).toBeVisible();
  await userEvent.keyboard('{Escape}');
  expect(onClose).toHaveBeenCalled();
});
