import { hostBridge } from '../../base/hostBridge';
import { oneAtATime } from '../../base/oneAtATime';
import { spacedTask } from '../../base/spacedTask';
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

const pushPreviewWindowState = oneAtATime(async () => {
  const host = hostBridge();
  const { project } = useProjectStore.getState();
  if (!host || !project || !useEnginePreview.getState().windowOpen) return;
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
  const push = spacedTask(previewPushMinIntervalMs, () => void pushPreviewWindowState());
  const follow = () => {
    if (useEnginePreview.getState().windowOpen) push.schedule();
  };
  const endings = [
    push.cancel,
    useProjectStore.subscribe(follow),
    usePreviewSource.subscribe(follow),
    hostBridge()?.onPreviewRequestState(() => {
      // The window has just loaded, and is empty.
      useEnginePreview.getState().setWindowOpen(true);
      push.runNow();
    }),
  ];
  return () => {
    for (const end of endings) end?.();
  };
}
