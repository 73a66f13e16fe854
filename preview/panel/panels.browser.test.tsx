/*
 * Mounts the Run button, the preview-window control and the live-preview panel in a real browser
 * page and drives them by role, name and keyboard. The stores are the real ones, shared by the
 * tests, so the hooks seed them before a test and put them back after it. The desktop host is
 * replaced by a small stub on `window`, whose answers come from the preview store and the `pinned`
 * variable. A test can therefore change what the host would say and watch the controls catch up.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { HostApi } from '../../bridge/channels';
import { useProjectStore } from '../../document/store/projectStore';
import { useEnginePreview } from '../../engine/useEnginePreview';
import { mount } from '../../ui/testing/mount';
import { useLivePreview } from '../livePreview';
import type { RunOutcome } from '../runToAllDestinations';
import { PreviewWindowControl } from '../window/PreviewWindowControl';
import { LivePreviewPanel } from './LivePreviewPanel';
import { RunPreviewButton } from './RunPreviewButton';

const status = {
  isRunning: true,
  port: 47831,
  connectedDevices: 1,
  currentFilter: null,
  currentProject: 'hat',
  serviceName: 'Kelvra Studio',
};
/**
 * The empty `connectedAt` parses to NaN, which is never later than a run, so this device can't
 * make a run look outdated.
 */
const phone = {
  deviceName: 'Ann’s iPhone',
  osVersion: '19',
  connectedAt: '',
  kind: 'device',
  profiling: null,
} as const;

/**
 * Taken while the module loads, before a test has written to the stores, so `afterEach` has an
 * untouched state to return to.
 */
const initialLive = useLivePreview.getState();
const initialPreview = useEnginePreview.getState();
let pinned = true;
/**
 * A function rather than a constant, so every answer reflects the store and the pin at the moment
 * of the call.
 */
const windowState = () => ({ open: useEnginePreview.getState().windowOpen, alwaysOnTop: pinned });

beforeEach(() => {
  window.hostApi = {
    // Answers that the window is open whatever the store says, since the store may not have
    // recorded the opening yet.
    previewOpen: async () => ({ ...windowState(), open: true }),
    previewGetState: async () => windowState(),
    previewSetAlwaysOnTop: async (isPinned: boolean) => {
      pinned = isPinned;
      return windowState();
    },
    // Subscribing must give back a function to unsubscribe with; these events never fire in the
    // tests.
    onPreviewWindowState: () => () => {},
    onPreviewRequestState: () => () => {},
    previewPushState: () => {},
  } as unknown as HostApi;
  useProjectStore.getState().createNewProject('hat');
  useLivePreview.setState({ status, devices: [phone] });
});

afterEach(() => {
  delete window.hostApi;
  // The `true` replaces the whole state instead of merging, so fields that a test added disappear
  // too.
  useLivePreview.setState(initialLive, true);
  useEnginePreview.setState(initialPreview, true);
});

const button = (name: string | RegExp) => page.getByRole('button', { name });

test('the Run button tells whether every place shows the filter, and keeps what a run missed', async () => {
  const ok = { destination: 'Device', ok: true, detail: 'Sent to 1 device.' };
  const missed = { destination: 'Studio preview', ok: false, detail: 'Shader broken.' };
  const onRun = vi.fn<() => Promise<RunOutcome[]>>(async () => {
    // Marks the run as the real runner does after a success; without it the button would have no
    // run time to compare with.
    useEnginePreview.getState().markRun();
    return [ok];
  });
  const openSetup = vi.fn();
  mount(<RunPreviewButton hasProject onRun={onRun} onOpenSetup={openSetup} />);
  await button('Run').click();
  await expect.element(button('Up to date')).toBeVisible();
  // One millisecond is the smallest time that still counts as a run, because 0 means none. The new
  // project's change is later than that, so the button turns to Refresh.
  useEnginePreview.setState({ lastRunAt: 1 });
  await expect
    .element(button('Refresh'))
    .toHaveAttribute('title', 'Send the current filter to 1 destination');

  // Applies to the next run only. One failure out of two outcomes gives Retry with “missed some
  // places”; the retry further down falls back to the single success above.
  onRun.mockImplementationOnce(async () => {
    useEnginePreview.getState().markRun();
    return [missed, ok];
  });
  const opener = button(/iPhone/);
  await opener.click();
  await button('Run Preview').click();
  await expect.element(page.getByText('Studio preview Shader broken.')).toBeVisible();
  await expect
    .element(button('Retry'))
    .toHaveAttribute('title', 'Last run missed some places: Studio preview — Shader broken.');
  await userEvent.keyboard('{Escape}');
  await expect.element(opener).toHaveFocus();
  await button('Retry').click();
  await expect.element(button('Up to date')).toBeVisible();

  // A minute ahead is sure to be later than the last run. A browser that connected after it, while
  // browsers aren't followed, still waits for the filter.
  const connectedAt = new Date(Date.now() + 60_000).toISOString();
  useLivePreview.setState({ devices: [phone, { ...phone, kind: 'browser', connectedAt }] });
  await expect.element(button('Refresh')).toBeVisible();

  await opener.click();
  await button('Devices & setup…').click();
  expect(openSetup).toHaveBeenCalledOnce();
  // With no place left to run on, neither the earlier success nor the waiting browser counts, and
  // the target falls back to the server's state.
  useLivePreview.setState({ devices: [] });
  await expect.element(button('Up to date')).not.toBeInTheDocument();
  await expect.element(button('Waiting for device…')).toBeVisible();
});

test('the pin follows what the other window’s button has done', async () => {
  mount(<PreviewWindowControl variant="shell" />);
  await button(/^Preview/).click();
  await expect.element(button('Unpin the preview window')).toBeVisible();
  // The host's pin changes without an event to the control; the focus event is what makes it ask
  // again. The click below waits until the button's name has changed.
  pinned = false;
  window.dispatchEvent(new Event('focus'));
  await button('Pin the preview above other windows').click();
  await expect.element(button('Unpin the preview window')).toBeVisible();
  expect(pinned).toBe(true);
});

test('the menu names the places that there are', async () => {
  // Without a status the server counts as stopped, so the menu drops its browser section and the
  // footer gives the reason.
  useLivePreview.setState({ status: null, devices: [] });
  mount(<PreviewWindowControl variant="shell" />);
  await button('Other places to play this filter').click();
  await expect
    .element(page.getByRole('menu'))
    .toHaveTextContent('Floating windowThe live-preview server is not running.Devices & setup…');
  useLivePreview.setState({
    status,
    devices: [phone, { ...phone, deviceName: 'Chrome', kind: 'browser' }],
  });
  await expect.element(page.getByRole('menuitem', { name: /Chrome/ })).toBeVisible();
  // Choosing the browser switches following on, and with a browser connected the main button then
  // reads Live instead of Preview.
  await page.getByRole('menuitem', { name: /Chrome/ }).click();
  expect(useLivePreview.getState().followBrowsers).toBe(true);
  await expect.element(button(/^Live/)).toBeVisible();
});

test('Escape closes the instructions before the panel, and gives the focus back', async () => {
  useLivePreview.setState({ error: 'Port taken.' });
  mount(<LivePreviewPanel />);
  await expect.element(page.getByText('iOS 19')).toBeVisible();
  await button('Setup information').click();
  await expect.element(page.getByText('Server running on port 47831')).toBeVisible();
  await userEvent.keyboard('{Escape}');
  await expect.element(button('Setup information')).toHaveFocus();
  // The notice can still be dismissed here, so Escape has closed no more than the instructions.
  await button('Dismiss').click();
  await expect.element(page.getByText('Port taken.')).not.toBeInTheDocument();
});
