/*
 * Asks the host for the latest profiling sample of the connected phone and turns it into an answer
 * for the assistant. A host without the call gives an error, while a phone that has not reported
 * gives connected: false with instructions, so the two cases stay apart.
 */
import type { AiToolResult } from '../../../bridge/aiRecords';
import { hostBridge } from '../../../bridge/hostBridge';

/** What the phone that shows the filter last told of itself. */
export async function readDevicePerf(): Promise<AiToolResult> {
  const host = hostBridge();
  if (!host?.livePreviewGetProfiling) {
    return { error: 'Device profiling is not available in this build.' };
  }
  const sample = await host.livePreviewGetProfiling();
  // Either specs or performance figures are enough to count as connected. A sample with a device
  // name alone is not, and the missing half is answered as null.
  if (!sample?.device && !sample?.perf) return { connected: false, note: howToConnect };
  const { deviceName, device, perf, updatedAt } = sample;
  return {
    connected: true,
    device: deviceName ?? null,
    specs: device ?? null,
    perf: perf ?? null,
    freshnessMs: Number.isFinite(updatedAt) ? Date.now() - updatedAt : null,
    note: 'These numbers come from the phone itself: size the filter to them. After an edit, have the user keep the companion app open on the filter so that it measures again (the frame rate streams about once a second), then call read_device_perf again to confirm. The frame rate of the desktop preview belongs to this computer and is not comparable.',
  };
}

const howToConnect =
  'No phone is reporting. To measure on real hardware, the user opens the companion app on a phone in the same Wi-Fi network, which connects to the editor by itself, and applies the filter; the phone then reports its GPU and live frame rate. Until then, size shaders for a weak mobile GPU, and do not take the frame rate of the desktop preview for that of a phone.';
