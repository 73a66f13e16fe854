/*
 * Sends the open filter to the engine preview, the floating window and the connected devices at
 * the same time, and gathers one outcome for each. A failure in one place doesn't stop the others,
 * because it is turned into an outcome before the results are joined. The time of the run is
 * recorded if at least one place was reached, and a notice appears only when something failed or
 * there was nowhere to send.
 */
import { messageOf } from '../base/messageOf';
import { hostBridge } from '../bridge/hostBridge';
import type { DeviceRecord } from '../bridge/hostRecords';
import { useEnginePreview } from '../engine/useEnginePreview';
import { toast } from '../ui/notices/toast';
import { handOverTypedText } from '../ui/typedText';
import { type DeviceSendResult, isBrowser, useLivePreview } from './livePreview';
import { sendPreviewToDevices } from './sendPreview';
import { pushPackageToWindow } from './window/mirrorPreviewWindow';

export interface RunOutcome extends DeviceSendResult {
  readonly destination: string;
}

/** Brings every place that shows the open filter up to date. Failures are outcomes, and a notice. */
export async function runToAllDestinations(): Promise<readonly RunOutcome[]> {
  handOverTypedText();
  // Taken before the sending starts: an edit made meanwhile gets a later time than the run, and so
  // still shows as unsent.
  const startedAt = Date.now();
  const { reload, windowOpen } = useEnginePreview.getState();
  const { devices } = useLivePreview.getState();
  const attempts: Promise<RunOutcome>[] = [];
  if (reload) {
    attempts.push(outcomeOf('Studio preview', () => reload().then(() => 'Package hot-swapped.')));
  }
  if (windowOpen) attempts.push(outcomeOf('Preview window', pushToWindow));
  if (devices.length > 0) {
    const destination = nameDevices(devices);
    // Needs no `outcomeOf`, since this call reports its failures in the result instead of
    // rejecting.
    attempts.push(sendPreviewToDevices().then((result) => ({ destination, ...result })));
  }
  const outcomes = await Promise.all(attempts);
  // After a total failure the earlier run time stays, so the filter doesn't pass for up to date.
  if (outcomes.some(({ ok }) => ok)) useEnginePreview.getState().markRun(startedAt);
  report(outcomes);
  return outcomes;
}

async function outcomeOf(destination: string, run: () => Promise<string>): Promise<RunOutcome> {
  // `run` is called inside the `try`, so an error thrown before it returns a promise is caught as
  // well.
  try {
    return { destination, ok: true, detail: await run() };
  } catch (error) {
    return { destination, ok: false, detail: messageOf(error) };
  }
}

async function pushToWindow(): Promise<string> {
  const host = hostBridge();
  if (!host?.previewPushState) throw new Error('The preview-window IPC channel is unavailable.');
  // The size is that of the whole package, even when the window already had part of it and less
  // was pushed. 1,572,864 bytes read as “1.50 MB pushed.”
  const { size } = await pushPackageToWindow(host);
  return `${(size / 2 ** 20).toFixed(2)} MB pushed.`;
}

export function nameDevices(devices: readonly Pick<DeviceRecord, 'kind'>[]): string {
  const browsers = devices.filter(isBrowser).length;
  // One phone gives “Device”, two browsers “2 browsers”, a phone and a browser “2 destinations”.
  // The empty singular is never returned, because a mixture has at least two members.
  const [one, many] =
    browsers === 0
      ? ['Device', 'devices']
      : browsers === devices.length
        ? ['Browser', 'browsers']
        : ['', 'destinations'];
  return devices.length === 1 ? one : `${devices.length} ${many}`;
}

function report(outcomes: readonly RunOutcome[]): void {
  const failures = outcomes.filter(({ ok }) => !ok);
  // With three outcomes and one failure the notice says that 2 of 3 were reached.
  const reached = outcomes.length - failures.length;
  if (failures.length > 0) {
    toast.error(
      reached === 0
        ? 'Run reached no destination'
        : `Run reached ${reached} of ${outcomes.length} destinations`,
      failures.map(({ destination, detail }) => `${destination}: ${detail}`).join('\n'),
    );
  } else if (outcomes.length === 0) {
    toast.error(
      'Run had nothing to send to',
      'Start the Studio preview, open the preview window, or connect a device.',
    );
  }
}
