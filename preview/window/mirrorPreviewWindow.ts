import { hostBridge } from '../../base/hostBridge';
import { oneAtATime } from '../../base/oneAtATime';
import type { HostApi } from '../../bridge/channels';
import { buildEncryptedProjectPackage } from '../../document/package/openProjectPackage';
import { useProjectStore } from '../../document/store/projectStore';
import { previewSourceSnapshot, usePreviewSource } from '../../engine/previewSource';
import { useEnginePreview } from '../../engine/registry';
import type { PreviewWindowMessage } from './previewWindowMessage';

const previewPushMinIntervalMs = 400;

const push = (host: HostApi, message: PreviewWindowMessage) => host.previewPushState(message);

let latestRequest = 0;
let latestPushed = 0;

/** Gives the floating window the open filter's package, unless it has got a newer one by then. */
export async function pushPackageToWindow(host: HostApi): Promise<Uint8Array> {
  latestRequest += 1;
  const request = latestRequest;
  const packageBytes = await buildEncryptedProjectPackage();
  if (request > latestPushed) {
    latestPushed = request;
    push(host, { packageBytes });
  }
  return packageBytes;
}

let lastPushAt = 0;

const pushPreviewWindowState = oneAtATime(async () => {
  const host = hostBridge();
  const { project } = useProjectStore.getState();
  if (!host || !project || !useEnginePreview.getState().windowOpen) return;
  lastPushAt = Date.now();
  push(host, project);
  push(host, { previewSource: previewSourceSnapshot() });
  try {
    await pushPackageToWindow(host);
    // Messages have no answer, but a question behind them has: a large filter takes its time.
    await host.previewGetState();
  } catch {
    // The window keeps the package that it has.
  }
});

/** Keeps the floating window on the editor's filter and source; gives a function that ends it. */
export function mirrorPreviewWindow(): () => void {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const schedule = () => {
    if (timer !== undefined || !useEnginePreview.getState().windowOpen) return;
    const delay = Math.max(0, previewPushMinIntervalMs - (Date.now() - lastPushAt));
    timer = setTimeout(() => {
      timer = undefined;
      void pushPreviewWindowState();
    }, delay);
  };
  const endings = [
    useProjectStore.subscribe(schedule),
    usePreviewSource.subscribe(schedule),
    hostBridge()?.onPreviewRequestState(() => {
      // The window has just loaded, and is empty.
      useEnginePreview.getState().setWindowOpen(true);
      void pushPreviewWindowState();
    }),
  ];
  return () => {
    for (const end of endings) end?.();
    clearTimeout(timer);
  };
}
