import { slicesOfFile } from '../../base/byteSlices';
import { oneAtATime } from '../../base/oneAtATime';
import { serialQueue } from '../../base/serialQueue';
import { spacedTask } from '../../base/spacedTask';
import type { HostApi } from '../../bridge/channels';
import { hostBridge } from '../../bridge/hostBridge';
import { buildEncryptedProjectPackage } from '../../document/package/openProjectPackage';
import { sharedBytes } from '../../document/package/packageLayout';
import type { ProjectRecord } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import {
  type PreviewSourceSnapshot,
  previewSourceSnapshot,
  usePreviewSource,
} from '../../engine/previewSource';
import { useEnginePreview } from '../../engine/useEnginePreview';
import type { PreviewWindowMessage } from './previewWindowMessage';

const previewPushMinIntervalMs = 400;

const push = (host: HostApi, message: PreviewWindowMessage) => host.previewPushState(message);

let latestRequest = 0;
let latestPushed = 0;
/** What the window has since it last loaded: nothing large crosses twice, nor makes it start anew. */
let known: { source?: PreviewSourceSnapshot; file?: Blob } = {};

const inTurn = serialQueue();

/** Gives the floating window the open filter's package, unless it has got a newer one by then. */
export async function pushPackageToWindow(host: HostApi, { onlyNews = false } = {}): Promise<Blob> {
  latestRequest += 1;
  const request = latestRequest;
  const file = await buildEncryptedProjectPackage();
  await inTurn(async () => {
    const isWanted = !onlyNews || file !== known.file;
    if (request < latestPushed || !isWanted) return;
    latestPushed = request;
    await pushFile(host, file);
  });
  return file;
}

/** Sends what the window lacks of the package, a piece at a time. */
async function pushFile(host: HostApi, file: Blob): Promise<void> {
  const receiver = known;
  const start = receiver.file ? await sharedBytes(file, receiver.file) : 0;
  receiver.file = undefined;
  let at = start;
  for await (const packageBytes of slicesOfFile(file, start)) {
    // Messages have no answer, but a question behind them has: a large filter takes its time.
    if (at > start) await host.previewGetState();
    // It has loaded anew, and is empty.
    if (receiver !== known) return;
    push(host, { packageBytes, start: at, size: file.size });
    at += packageBytes.length;
  }
  receiver.file = file;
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
    useEnginePreview.subscribe(({ windowOpen }) => {
      if (!windowOpen) known = {};
    }),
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
