import { hostBridge } from '../../base/hostBridge';
import { oneAtATime } from '../../base/oneAtATime';
import { spacedTask } from '../../base/spacedTask';
import type { HostApi } from '../../bridge/channels';
import { buildEncryptedProjectPackage } from '../../document/package/openProjectPackage';
import type { ProjectRecord } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import {
  type PreviewSourceSnapshot,
  previewSourceSnapshot,
  usePreviewSource,
} from '../../engine/previewSource';
import { useEnginePreview } from '../../engine/registry';
import type { PreviewWindowMessage } from './previewWindowMessage';

const previewPushMinIntervalMs = 400;

const push = (host: HostApi, message: PreviewWindowMessage) => host.previewPushState(message);

let latestRequest = 0;
let latestPushed = 0;
/** What the window has since it last loaded: nothing large crosses twice, nor makes it start anew. */
let known: { source?: PreviewSourceSnapshot; packageBytes?: Uint8Array } = {};

/** Gives the floating window the open filter's package, unless it has got a newer one by then. */
export async function pushPackageToWindow(
  host: HostApi,
  { onlyNews = false } = {},
): Promise<Uint8Array> {
  latestRequest += 1;
  const request = latestRequest;
  const packageBytes = await buildEncryptedProjectPackage();
  const isWanted = !onlyNews || packageBytes !== known.packageBytes;
  if (request > latestPushed && isWanted) {
    latestPushed = request;
    known.packageBytes = packageBytes;
    push(host, { packageBytes });
  }
  return packageBytes;
}

const pushPreviewWindowState = oneAtATime(async () => {
  const host = hostBridge();
  const { project } = useProjectStore.getState();
  if (!host || !project || !useEnginePreview.getState().windowOpen) return;
  push(host, withoutFiles(project));
  const previewSource = previewSourceSnapshot();
  if (!isEqual(previewSource, known.source)) push(host, { previewSource });
  known.source = previewSource;
  try {
    await pushPackageToWindow(host, { onlyNews: true });
    // Messages have no answer, but a question behind them has: a large filter takes its time.
    await host.previewGetState();
  } catch {
    // The window keeps the package that it has.
  }
});

/** The package brings the files. */
function withoutFiles(project: ProjectRecord): ProjectRecord {
  const none = new Uint8Array();
  const assets = project.assets.map((asset) => ({ ...asset, data: none, frames: undefined }));
  return { ...project, assets };
}

function isEqual(source: PreviewSourceSnapshot, before: PreviewSourceSnapshot | undefined) {
  const members = Object.keys(source) as (keyof PreviewSourceSnapshot)[];
  return members.every((name) => source[name] === before?.[name]);
}

/** Keeps the floating window on the editor's filter and source; gives a function that ends it. */
export function mirrorPreviewWindow(): () => void {
  const push = spacedTask(previewPushMinIntervalMs, () => void pushPreviewWindowState());
  const follow = () => {
    if (useEnginePreview.getState().windowOpen) push.schedule();
  };
  // It may have stayed open since another project.
  follow();
  const endings = [
    push.cancel,
    useProjectStore.subscribe(follow),
    usePreviewSource.subscribe(follow),
    hostBridge()?.onPreviewRequestState(() => {
      // The window has just loaded, and is empty.
      known = {};
      useEnginePreview.getState().setWindowOpen(true);
      push.runNow();
    }),
  ];
  return () => {
    for (const end of endings) end?.();
  };
}
