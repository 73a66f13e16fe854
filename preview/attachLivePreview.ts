/*
 * Ties the live preview server to the editor: it tells the server the project's name, polls for
 * connected devices and schedules a send when the project changes or a device turns up. The first
 * attachment starts the timer and the store subscriptions, and the last one to let go ends them.
 * Starting the server and polling share the start notice: while it is up, each poll tries the
 * start again. A poll writes its result to the live preview store, whose subscription then decides
 * whether the opened package can be forgotten.
 */
import { messageOf } from '../base/messageOf';
import { hostBridge } from '../bridge/hostBridge';
import type { DeviceRecord } from '../bridge/hostRecords';
import { forgetProjectPackage } from '../document/package/openProjectPackage';
import { openingOf } from '../document/session/openProject';
import { useProjectStore } from '../document/store/projectStore';
import { useEnginePreview } from '../engine/useEnginePreview';
import { toast } from '../ui/notices/toast';
import { cancelAutoSend, scheduleAutoSend } from './autoSend';
import { useLivePreview } from './livePreview';

const statusPollMs = 2000;
/**
 * At one poll in 2000 ms, the third failure in a row comes after about 4 seconds, so a short
 * hiccup stays unseen.
 */
const maxStatusPollFailures = 3;
const staleListError = 'Live preview status is unavailable';

let livePreviewAttachCount = 0;
let endings: readonly (() => void)[] = [];
/** Undefined while nobody is attached; null without a project. */
let advertisedProjectName: string | null | undefined;
/** Of the server that doesn't start; goes once it does. */
let startNotice: number | undefined;
let statusPollFailures = 0;

/** Keeps the phones up to date for as long as any editor is there; gives a function that lets go. */
export function attachLivePreview(): () => void {
  livePreviewAttachCount += 1;
  if (livePreviewAttachCount === 1) endings = follow();
  return () => {
    // Counted without regard to who calls, so each attachment must let go exactly once.
    livePreviewAttachCount -= 1;
    if (livePreviewAttachCount > 0) return;
    for (const end of endings) end();
    endings = [];
    // Lets the next attachment announce the name again even if it is the same, and keeps a late
    // poll from restarting the server.
    advertisedProjectName = undefined;
    forgetStartNotice();
  };
}

function follow(): (() => void)[] {
  followProjectName();
  // The timer first fires after a full interval, so the first poll is made by hand.
  void pollLivePreviewStatus();
  const statusPollTimer = setInterval(pollLivePreviewStatus, statusPollMs);
  return [
    () => clearInterval(statusPollTimer),
    cancelAutoSend,
    useProjectStore.subscribe(({ project }, before) => {
      // Nothing shows the new project yet, however old its last change is.
      if (openingOf(project) !== openingOf(before.project)) useEnginePreview.getState().markRun(0);
      followProjectName();
      scheduleAutoSend();
    }),
    useLivePreview.subscribe(({ followBrowsers, devices }, before) => {
      if (followBrowsers && !before.followBrowsers) scheduleAutoSend();
      if (devices !== before.devices) forgetUnusedPackage();
    }),
    useEnginePreview.subscribe(({ running, windowOpen }, before) => {
      if (running !== before.running || windowOpen !== before.windowOpen) forgetUnusedPackage();
    }),
  ];
}

function forgetUnusedPackage(): void {
  const { running, windowOpen } = useEnginePreview.getState();
  // The package is kept while the preview runs, its window is open or a device is connected.
  if (!running && !windowOpen && useLivePreview.getState().devices.length === 0) {
    forgetProjectPackage();
  }
}

function followProjectName(): void {
  // An empty name counts as no project.
  const name = useProjectStore.getState().project?.manifest.name || null;
  // The first call after attaching gets past this even without a project, as null differs from
  // undefined.
  if (name === advertisedProjectName) return;
  // Set before the server answers, so that changes made meanwhile don't start it again and a retry
  // uses this name.
  advertisedProjectName = name;
  if (name === null) useLivePreview.setState({ devices: [], lastResult: null });
  void startLivePreviewServer(name);
}

/** Also tells a running server the name of the project. */
export async function startLivePreviewServer(projectName: string | null): Promise<void> {
  const host = hostBridge();
  if (!host?.livePreviewStartServer) return;
  const fail = (problem: string, reason: string) => {
    // Every poll tries again; the author has been told, and may have dismissed it.
    if (startNotice !== undefined) return;
    useLivePreview.getState().setError(`${problem}: ${reason}`);
    startNotice = toast.error(problem, reason);
  };
  try {
    const answer = await host.livePreviewStartServer(projectName);
    if (answer.success) {
      forgetStartNotice();
      useLivePreview.getState().setError(null);
    } else {
      const reason = answer.error || 'The main process reported a failure with no message.';
      fail('Live preview server did not start', reason);
    }
  } catch (error) {
    fail('Live preview server is unreachable', messageOf(error));
  }
}

function forgetStartNotice(): void {
  if (startNotice !== undefined) toast.dismiss(startNotice);
  startNotice = undefined;
}

export async function pollLivePreviewStatus(): Promise<void> {
  const host = hostBridge();
  if (!host) return;
  // The notice stands for a start that failed. Trying here first lets the status below come from a
  // server that may just have started.
  if (startNotice !== undefined && advertisedProjectName !== undefined) {
    await startLivePreviewServer(advertisedProjectName);
  }
  try {
    const status = await host.livePreviewGetStatus();
    const devices = status.connectedDevices > 0 ? await host.livePreviewGetDevices() : noDevices;
    statusPollFailures = 0;
    // Read before the store is overwritten, as newcomers are found by comparing with the old list.
    const { devices: before, error } = useLivePreview.getState();
    useLivePreview.setState({
      status,
      devices,
      error: error?.startsWith(staleListError) ? null : error,
    });
    if (hasNewcomer(devices, before)) scheduleAutoSend();
  } catch (failure) {
    statusPollFailures += 1;
    // Reported at exactly the third failure: later ones don't set the error again, and a success
    // starts the count anew.
    if (statusPollFailures !== maxStatusPollFailures) return;
    useLivePreview
      .getState()
      .setError(`${staleListError} — the device list below may be stale. ${messageOf(failure)}`);
  }
}

/**
 * One shared list, so polls without devices put the same object in the store and its subscription
 * sees no change.
 */
const noDevices: readonly DeviceRecord[] = [];

/** A device that left and came back between two polls is new as well: its screen is empty. */
function hasNewcomer(devices: readonly DeviceRecord[], before: readonly DeviceRecord[]): boolean {
  // With times 5 and 8 before and 5 and 9 now, the count is the same, but 9 is unknown, so a send
  // is scheduled.
  const knownTimes = new Set(before.map(({ connectedAt }) => connectedAt));
  return (
    devices.length > before.length ||
    devices.some(({ connectedAt }) => !knownTimes.has(connectedAt))
  );
}
