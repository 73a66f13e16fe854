import { spacedTask } from '../base/spacedTask';
import { useProjectStore } from '../document/store/projectStore';
import { isBrowser, useLivePreview } from './livePreview';
import { sendPreviewAutomatically } from './sendPreview';

const autoSendMinIntervalMs = 400;

const autoSend = spacedTask(autoSendMinIntervalMs, () => {
  if (shouldAutoSend()) sendPreviewAutomatically();
});

/** Whether somebody is there who follows the edits. */
export function shouldAutoSend(): boolean {
  const { devices, followBrowsers } = useLivePreview.getState();
  if (!useProjectStore.getState().project) return false;
  return devices.some((device) => followBrowsers || !isBrowser(device));
}

/** Sends the filter soon: at once after a quiet time, and a burst of edits together. */
export function scheduleAutoSend(): void {
  if (shouldAutoSend()) autoSend.schedule();
}

export const cancelAutoSend = autoSend.cancel;
