/*
 * Drives the whole live preview through a fake host: edits go into the real project store,
 * attachLivePreview reacts to them, and the texts that would reach the devices pile up in `sent`.
 * Package building is mocked, so each "package" is just the project's description and shows which
 * edit was sent. Time is faked as well, so polls and send intervals pass only when a test calls
 * `pass`. The stores are shared by the tests, so the setup and teardown hooks have to bring them
 * back to a known state. The last two tables check device naming and file naming without the host.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { DeviceRecord } from '../bridge/hostRecords';
import { buildEncryptedProjectPackage } from '../document/package/openProjectPackage';
import { useProjectStore } from '../document/store/projectStore';
import { useEnginePreview } from '../engine/useEnginePreview';
import { useToastStore } from '../ui/notices/toastStore';
import { attachLivePreview } from './attachLivePreview';
import { useLivePreview } from './livePreview';
import { packageFileName } from './packageFileName';
import { nameDevices, runToAllDestinations } from './runToAllDestinations';
import { sendPreviewToDevices } from './sendPreview';

// Vitest hoists this call above the imports, so the modules under test already get the mocks when
// they load.
vi.mock('../document/package/openProjectPackage', () => ({
  buildEncryptedProjectPackage: vi.fn(),
  forgetProjectPackage: vi.fn(),
}));

/**
 * Read at the moment a package is built, so a blob holds the description of that instant and not
 * of a later edit.
 */
const describeProject = () => useProjectStore.getState().project?.manifest.description ?? '';
const edit = (description: string) => {
  const { project, updateManifest } = useProjectStore.getState();
  updateManifest({ ...project!.manifest, description });
};

/**
 * `at` tells two connections of the same phone apart: 1 and 2 give equal names but different
 * connectedAt values.
 */
const device = (deviceName: string, at: number, kind: DeviceRecord['kind'] = 'device') => ({
  deviceName,
  osVersion: '19',
  connectedAt: new Date(at).toISOString(),
  kind,
  profiling: null,
});

/**
 * The host reads this variable at each call, so assigning a new list is enough to change what the
 * next poll sees.
 */
let devices: DeviceRecord[];
let sent: string[];
/**
 * Text of the latest written file. The fake broadcast copies it into `sent`, so a broadcast made
 * before its write would show up as an old text.
 */
let written = '';
const host = {
  livePreviewStartServer: vi.fn(),
  livePreviewGetStatus: vi.fn(),
  livePreviewGetDevices: async () => devices,
  livePreviewBroadcastPreview: vi.fn(),
  previewPushState: vi.fn(),
  getPath: async () => '/tmp',
  writeFile: async (_path: string, bytes: Uint8Array) => {
    written = new TextDecoder().decode(bytes);
    return true;
  },
};
let detach: () => void;
const pass = (ms: number) => vi.advanceTimersByTimeAsync(ms);
const live = useLivePreview.getState;
const notices = () => useToastStore.getState().items.map(({ title }) => title);

beforeEach(async () => {
  vi.useFakeTimers();
  vi.stubGlobal('window', { hostApi: host });
  [devices, sent] = [[device('iPhone', 1)], []];
  vi.mocked(buildEncryptedProjectPackage).mockImplementation(
    async () => new Blob([describeProject()]),
  );
  host.livePreviewStartServer.mockReset().mockResolvedValue({ success: true });
  host.livePreviewGetStatus.mockReset().mockImplementation(async () => ({
    isRunning: true,
    connectedDevices: devices.length,
  }));
  host.livePreviewBroadcastPreview.mockReset().mockImplementation(async () => {
    sent.push(written);
    return { success: true };
  });
  useToastStore.getState().clear();
  useProjectStore.getState().createNewProject('hat');
  detach = attachLivePreview();
  // The connected phone gets the new project by itself. That first send is awaited and dropped
  // here, so each test's `sent` holds just what the test caused.
  await pass(1000);
  expect(sent).toHaveLength(1);
  sent = [];
});

afterEach(() => {
  // Detached while the fake clock still runs, then the store fields are reset by hand, because the
  // store outlives a single test.
  detach();
  useLivePreview.setState({ devices: [], error: null, lastResult: null, followBrowsers: false });
  vi.useRealTimers();
});

test('a phone gets every edit, also the last one of many', async () => {
  let finish = () => {};
  // Holds the first build open until `finish` is called. The blob is made before the wait, so it
  // keeps 'a' whatever is typed meanwhile.
  vi.mocked(buildEncryptedProjectPackage).mockImplementationOnce(async () => {
    const file = new Blob([describeProject()]);
    await new Promise<void>((resolve) => {
      finish = resolve;
    });
    return file;
  });
  edit('a');
  await pass(0);
  // Steps of 500 ms exceed the 400 ms send interval, so it is the unfinished build, not the
  // interval, that holds these edits back. Afterwards 'b' and 'c' are skipped and 'd' goes out.
  for (const text of ['b', 'c', 'd']) {
    edit(text);
    await pass(500);
  }
  expect(sent).toEqual([]);
  finish();
  await pass(0);
  expect(sent).toEqual(['a', 'd']);
  expect(live().sending).toBe(false);
});

test('a phone that another project has dropped gets the new filter without a trace of trouble', async () => {
  devices = [];
  useProjectStore.getState().createNewProject('shoe');
  edit('new');
  await pass(500);
  expect(host.livePreviewStartServer).toHaveBeenLastCalledWith('shoe');
  expect([live().error, live().lastResult?.ok]).toEqual([null, true]);
  // Back before the next poll, so that its number never changes.
  devices = [device('iPhone', 2)];
  await pass(2500);
  expect(sent).toEqual(['new']);

  // With nobody connected, a send asked for by hand reports a failure and sets the error, unlike
  // the quiet automatic path above.
  devices = [];
  expect(await sendPreviewToDevices()).toEqual({
    ok: false,
    detail: 'No devices connected — open the companion app on the same Wi-Fi.',
  });
  expect(live().error).toMatch(/^No devices/);
});

test('browsers follow edits only when asked to', async () => {
  devices = [device('Chrome', 5, 'browser')];
  await pass(2000);
  edit('quiet');
  await pass(1000);
  expect(sent).toEqual([]);
  // Turning the option on sends the current state at once, with no further edit needed.
  live().setFollowBrowsers(true);
  await pass(0);
  expect(sent).toEqual(['quiet']);
  // Goes through the setter because that also writes the stored preference; the reset in afterEach
  // changes the store alone.
  live().setFollowBrowsers(false);
});

test('a server that can’t start is tried again, with one notice', async () => {
  host.livePreviewStartServer.mockResolvedValue({ success: false, error: 'Port taken.' });
  useProjectStore.getState().createNewProject('shoe');
  await pass(6500);
  expect(host.livePreviewStartServer.mock.calls.length).toBeGreaterThan(3);
  expect(notices()).toEqual(['Live preview server did not start']);
  host.livePreviewStartServer.mockResolvedValue({ success: true });
  await pass(2000);
  expect([live().error, notices()]).toEqual([null, []]);
});

test('only the third silent poll is an error, and the next answer takes just that one back', async () => {
  const fails = () => host.livePreviewGetStatus.mockRejectedValue(new Error('Gone.'));
  fails();
  // 4000 ms take in two failed polls, which are still forgiven; the next 2000 ms bring the third.
  await pass(4000);
  expect(live().error).toBeNull();
  await pass(2000);
  expect(live().error).toBe(
    'Live preview status is unavailable — the device list below may be stale. Gone.',
  );
  // A count of 0 is enough to empty the list, although livePreviewGetDevices would still return
  // the phone.
  host.livePreviewGetStatus.mockResolvedValue({ isRunning: true, connectedDevices: 0 });
  await pass(2000);
  expect([live().error, live().devices]).toEqual([null, []]);
  // A good poll may withdraw only the error that polling itself raised, so this message has to
  // survive.
  live().setError('Another one');
  await pass(2000);
  expect(live().error).toBe('Another one');
});

test('a run tries every place at once and names those that it missed', async () => {
  const { register, unregister, setWindowOpen } = useEnginePreview.getState();
  // One destination rejects, yet the other two must still be tried and reported, which gives 2 of
  // 3.
  register(() => Promise.reject(new Error('Shader broken.')));
  setWindowOpen(true);
  // 2 ** 19 is 524288 bytes, exactly half of 1024 * 1024, hence "0.50 MB"; with decimal megabytes
  // it would read 0.52.
  vi.mocked(buildEncryptedProjectPackage).mockResolvedValue(new Blob([new Uint8Array(2 ** 19)]));
  expect(await runToAllDestinations()).toEqual([
    { destination: 'Studio preview', ok: false, detail: 'Shader broken.' },
    { destination: 'Preview window', ok: true, detail: '0.50 MB pushed.' },
    { destination: 'Device', ok: true, detail: 'Sent to 1 device.' },
  ]);
  expect(useToastStore.getState().items[0]).toMatchObject({
    title: 'Run reached 2 of 3 destinations',
    detail: 'Studio preview: Shader broken.',
  });
  expect(useEnginePreview.getState().lastRunAt).toBeGreaterThan(0);
  // The time of the last run belongs to one project, so a new project sets it back to 0.
  useProjectStore.getState().createNewProject('shoe');
  expect(useEnginePreview.getState().lastRunAt).toBe(0);

  unregister();
  setWindowOpen(false);
  useLivePreview.setState({ devices: [] });
  expect(await runToAllDestinations()).toEqual([]);
  expect(notices()).toContain('Run had nothing to send to');
});

// One kind alone is named by that kind, and a single one without a number. A mix of 1 browser and
// 2 phones is counted together as 3 destinations.
test.each([
  [0, 1, 'Device'],
  [0, 2, '2 devices'],
  [1, 0, 'Browser'],
  [2, 0, '2 browsers'],
  [1, 2, '3 destinations'],
])('%i browsers and %i phones are "%s"', (browsers, phones, name) => {
  const list = [...Array(browsers).fill('browser'), ...Array(phones).fill('device')];
  expect(nameDevices(list.map((kind) => ({ kind })))).toBe(name);
});

// Separators and "?" become "_", a name of dots alone falls back to "preview", and "con" gets a
// prefix because Windows reserves it. Each mask takes two UTF-16 units, so the cut to 30 must not
// split a pair.
test.each([
  ['Glow 2.0 – 你好', 'Glow 2.0 – 你好.kelvra'],
  ['../a\\b', '.._a_b.kelvra'],
  ['Ready?', 'Ready_.kelvra'],
  ['..', 'preview.kelvra'],
  ['con', '_con.kelvra'],
  ['🎭'.repeat(99), `${'🎭'.repeat(30)}.kelvra`],
])('a filter called "%s" is written as "%s"', (name, file) => {
  expect(packageFileName(name)).toBe(file);
});
