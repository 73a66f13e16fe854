/*
 * Packs the open project, writes the package to a temporary file and asks the desktop host to
 * broadcast that file to the connected devices. Sends that the user asks for and those that follow
 * an edit share one task and differ by a flag, which decides whether finding no device is shown as
 * an error. Progress, the last result and the error go into the live-preview store, while callers
 * get the outcome as a value.
 */
import { slicesOfFile } from '../base/byteSlices';
import { messageOf } from '../base/messageOf';
import { oneAtATime } from '../base/oneAtATime';
import { pluralize } from '../base/pluralize';
import type { HostApi } from '../bridge/channels';
import { hostBridge } from '../bridge/hostBridge';
import { writeLargeFile } from '../bridge/writeLargeFile';
import { buildEncryptedProjectPackage } from '../document/package/openProjectPackage';
import { useProjectStore } from '../document/store/projectStore';
import { markChecklistStep } from '../workbench/firstFilterChecklist';
import { type DeviceSendResult, timeOfDay, useLivePreview } from './livePreview';
import { packageFileName } from './packageFileName';

const bridgeMissing = 'The bridge to the desktop host is missing.';

/** The author waits for the next send's outcome. */
let isAsked = false;

const sendLatest = oneAtATime(async () => {
  // The flag is read and reset before the first `await`. A request that arrives during the sending
  // sets it again, and that mark is left for the next turn.
  const isAutomatic = !isAsked;
  isAsked = false;
  const outcome = await send();
  // The devices have left, as they do when another project opens: nobody asked, so nothing is wrong.
  if (isAutomatic && !outcome.ok && (await countDevices()) === 0) {
    // The devices may have left halfway through, after `sending` was switched on, so it is
    // switched off here. The previous result stays as it was.
    useLivePreview.setState({ sending: false });
    return outcome;
  }
  const { ok, detail } = outcome;
  useLivePreview.setState({
    sending: false,
    error: ok ? null : detail,
    lastResult: { ok, detail, at: timeOfDay() },
  });
  return outcome;
});

/** Shows the open filter on every connected phone and browser. Never throws. */
export function sendPreviewToDevices(): Promise<DeviceSendResult> {
  // Has to be set before the call, since the task may read it straight away.
  isAsked = true;
  return sendLatest();
}

/** The same after an edit; finding nobody is no failure then. */
export function sendPreviewAutomatically(): void {
  void sendLatest();
}

/**
 * The checks run from the cheapest to the one that asks the host, and each failure returns before
 * `sending` is set.
 */
async function send(): Promise<DeviceSendResult> {
  const host = hostBridge();
  const failed = (detail: string) => ({ ok: false, detail });
  if (!host) return failed(`${bridgeMissing} Device preview needs the desktop application.`);
  if (!useProjectStore.getState().project) return failed('No project is open.');
  const count = await countDevices();
  if (count === 0) {
    return failed('No devices connected — open the companion app on the same Wi-Fi.');
  }
  markChecklistStep('connectedPhone');
  useLivePreview.setState({ sending: true, error: null });
  try {
    await deliver(host);
    return { ok: true, detail: `Sent to ${pluralize(count, 'device')}.` };
  } catch (error) {
    return failed(messageOf(error));
  }
}

async function deliver(host: HostApi): Promise<void> {
  // `||` also replaces an empty name, which `??` would let through.
  const name = useProjectStore.getState().project?.manifest.name || 'preview';
  const file = await buildEncryptedProjectPackage();
  const path = `${await host.getPath('temp')}/${packageFileName(name)}`;
  // The host is given a path, not the bytes, so the file must be completely written before the
  // broadcast.
  await writeLargeFile(host, path, slicesOfFile(file));
  const answer = await host.livePreviewBroadcastPreview(path, name, 'effect');
  // The host can report a failure in its answer without throwing. Making it an error here lets
  // `send` treat both kinds alike.
  if (!answer.success) {
    throw new Error(answer.error || 'The device broadcast failed with no message.');
  }
}

/**
 * The host's own count comes first. Without a bridge, without a status or after an error, the
 * length of the store's device list is used, so this doesn't reject.
 */
async function countDevices(): Promise<number> {
  try {
    const status = await hostBridge()?.livePreviewGetStatus();
    if (status) return status.connectedDevices;
  } catch {}
  return useLivePreview.getState().devices.length;
}

/** Has every device stop showing the filter. Never throws. */
export async function clearPreviewOnDevices(): Promise<DeviceSendResult> {
  const host = hostBridge();
  if (!host) return { ok: false, detail: bridgeMissing };
  try {
    const answer = await host.livePreviewBroadcastClear();
    if (!answer.success) {
      return { ok: false, detail: answer.error || 'Clear failed with no message.' };
    }
    // Once the devices are cleared, “Sent to …” would no longer be true of them.
    useLivePreview.setState({ lastResult: null });
    return { ok: true, detail: 'Cleared on every device.' };
  } catch (error) {
    return { ok: false, detail: messageOf(error) };
  }
}
