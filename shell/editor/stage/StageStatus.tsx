/*
 * Reduces the project, the engine preview and the live preview to a single pill. StageStatus
 * subscribes to each store, then returns at the first state that applies, so the order of its
 * checks is the order of precedence. The browser's name comes through liveBrowser, and only once
 * the LivePreview part is there.
 */
import { useProjectStore } from '../../../document/store/projectStore';
import { useEnginePreview } from '../../../engine/useEnginePreview';
import { StatusPill } from '../../../ui/controls/StatusPill';
import { useAppPart } from '../../../workbench/useAppPart';
import { useReadableStore } from '../useReadableStore';

/** Where the filter is live right now, in a few words. */
export function StageStatus() {
  const hasProject = useProjectStore(({ project }) => project !== null);
  const isRunning = useEnginePreview((preview) => preview.running);
  const isWindowOpen = useEnginePreview((preview) => preview.windowOpen);
  const livePreview = useAppPart('LivePreview');
  const browser = useReadableStore(livePreview?.useLivePreview, liveBrowser, undefined);

  if (!hasProject) return <StatusPill>No project open</StatusPill>;
  if (browser) return <StatusPill tone="good">Live in {browser}</StatusPill>;
  if (isWindowOpen) return <StatusPill tone="good">Preview window open</StatusPill>;
  if (isRunning) return <StatusPill tone="good">Engine running</StatusPill>;
  return <StatusPill>Editing the scene</StatusPill>;
}

interface LiveDevices {
  readonly followBrowsers: boolean;
  readonly devices: readonly { readonly deviceName: string; readonly kind: string }[];
}

function liveBrowser({ followBrowsers, devices }: LiveDevices): string | undefined {
  if (!followBrowsers) return undefined;
  // Two entries are enough to tell one browser from several: one gives its deviceName, two or more
  // give "the browser", none gives undefined.
  const [first, second] = devices.filter(({ kind }) => kind === 'browser');
  return second ? 'the browser' : first?.deviceName;
}
