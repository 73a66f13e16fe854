/*
 * Shows the editor's filter in a window of its own, fed by messages from the host. Each message
 * updates the project store, the source store or the collection of package pieces, and the engine
 * panel takes its packages from that collection. After each message the view checks whether a new
 * package is ready and gets the engine to show it. Until a project has arrived, a waiting text or
 * the latest problem stands in the panel's place.
 */
import { useEffect, useState } from 'react';
import { finiteOr, isObject } from '../../base/json';
import { messageOf } from '../../base/messageOf';
import { hostBridge } from '../../bridge/hostBridge';
import { useProjectStore } from '../../document/store/projectStore';
import { EnginePreviewPanel } from '../../engine/preview/EnginePreviewPanel';
import { type PreviewSourceSnapshot, usePreviewSource } from '../../engine/previewSource';
import { useEnginePreview } from '../../engine/useEnginePreview';
import { IconButton } from '../../ui/controls/IconButton';
import { Tooltip } from '../../ui/controls/Tooltip';
import { PinIcon } from '../deviceIcons';
import styles from './PreviewWindowView.module.css';
import { bytesOf, reviveProjectSnapshot } from './previewWindowMessage';
import { usePinnedWindow } from './usePinnedWindow';
import { WindowPackages } from './windowPackages';

const bridgeMissing = 'Preview bridge unavailable — open this window from Kelvra Studio.';

/** When the filter can't be shown anew, the window keeps the last picture of it. */
const ignore = () => {};

/** The floating window: the editor's filter on the editor's source. It only ever listens. */
export function PreviewWindowView() {
  // The initializer runs once, so the same collection lasts as long as the component. A new one on
  // each render would lose received pieces and restart the effect.
  const [packages] = useState(() => new WindowPackages());
  const [problem, setProblem] = useState<string | null>(null);
  const hasProject = useProjectStore((store) => store.project !== null);

  useEffect(() => {
    const host = hostBridge();
    if (!host?.onPreviewState) {
      setProblem(bridgeMissing);
      return;
    }
    // A package that comes while the preview starts is shown as soon as it runs.
    const showNews = () => {
      // Read at the time of the call, because both functions can change while this effect lives.
      const { reload, start } = useEnginePreview.getState();
      if (!packages.hasNews) return;
      // A running engine is reloaded. Without one, `start` is called only if a package was refused
      // earlier and the source is playing, so a paused preview stays paused.
      if (reload) reload().catch(ignore);
      else if (packages.hasRefused && usePreviewSource.getState().playing) start?.();
    };
    const stopWatching = useEnginePreview.subscribe(({ reload }, before) => {
      // The store also reports other changes; comparing with the value before limits this to the
      // moments when `reload` itself is replaced.
      if (reload !== before.reload) showNews();
    });
    const stopListening = host.onPreviewState((message) => {
      try {
        takeMessage(message, packages);
        showNews();
        setProblem(null);
      } catch (error) {
        // A bad message doesn't end the listening, and the next good one clears the problem.
        setProblem(messageOf(error));
      }
    });
    // Comes after the listener is in place, so that nothing sent in reply is missed.
    host.previewReady();
    return () => {
      stopWatching();
      stopListening();
    };
  }, [packages]);

  return (
    <main data-theme="dark" className={styles.window}>
      {hasProject ? (
        <>
          <EnginePreviewPanel buildPackage={packages.next} />
          <WindowPin />
        </>
      ) : (
        <p role="status" className={styles.message}>
          {problem ?? 'Waiting for Kelvra Studio…'}
        </p>
      )}
    </main>
  );
}

/**
 * One channel carries three kinds of message, told apart by their members: package bytes first,
 * then a source snapshot, and otherwise a project. Anything that isn't an object is dropped.
 */
function takeMessage(message: unknown, packages: WindowPackages): void {
  if (!isObject(message)) return;
  if (message.packageBytes) {
    const packageBytes = bytesOf(message.packageBytes);
    const start = finiteOr(message.start, 0);
    // Without `start` and `size`, the bytes count as a whole package: 500 bytes give start 0 and
    // size 500.
    packages.receive({ packageBytes, start, size: finiteOr(message.size, packageBytes.length) });
  } else if ('previewSource' in message) {
    usePreviewSource.getState().applySnapshot(message.previewSource as PreviewSourceSnapshot);
  } else {
    const project = reviveProjectSnapshot(message);
    // A message that yields no project leaves the loaded one in place.
    if (project) useProjectStore.getState().loadProject(project);
  }
}

function WindowPin() {
  const { isPinned, togglePin } = usePinnedWindow();
  const text = isPinned ? 'Unpin — let other windows cover this' : 'Keep above all windows';
  return (
    <div className={styles.pin}>
      <Tooltip text={text}>
        <IconButton label={text} selected={isPinned} onClick={togglePin}>
          <PinIcon />
        </IconButton>
      </Tooltip>
    </div>
  );
}
