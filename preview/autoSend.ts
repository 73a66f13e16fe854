import { useProjectStore } from '../document/store/projectStore';
import { isBrowser, useLivePreview } from './livePreview';
import { sendPreviewAutomatically } from './sendPreview';

const autoSendMinIntervalMs = 400;

let autoSendTimer: ReturnType<typeof setTimeout> | undefined;
let lastAutoSendAt = 0;

/** Whether somebody is there who follows the edits. */
export function shouldAutoSend(): boolean {
  const { devices, followBrowsers } = useLivePreview.getState();
  if (!useProjectStore.getState().project) return false;
  return devices.some((device) => followBrowsers || !isBrowser(device));
}

/** Sends the filter soon: at once after a quiet time, and a burst of edits together. */
export function scheduleAutoSend(): void {
  if (autoSendTimer !== undefined || !shouldAutoSend()) return;
  const delay = Math.max(0, autoSendMinIntervalMs - (Date.now() - lastAutoSendAt));
  autoSendTimer = setTimeout(() => {
    autoSendTimer = undefined;
    lastAutoSendAt = Date.now();
    if (shouldAutoSend()) sendPreviewAutomatically();
  }, delay);
}

export function cancelAutoSend(): void {
  clearTimeout(autoSendTimer);
  autoSendTimer = undefined;
}
