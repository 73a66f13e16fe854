/*
 * Pairs a run button with a second button that names the target and opens the destinations popup.
 * Both preview stores, the project's modification time and the local run state go through
 * runState, whose answer decides the label, tone, target and whether a run is allowed. Both run
 * buttons share one `run` function, which awaits onRun and keeps its outcomes for the next call of
 * runState and for the popup. A poll beside this keeps the store informed of whether the floating
 * window is open.
 */
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { hostBridge } from '../../bridge/hostBridge';
import { useProjectStore } from '../../document/store/projectStore';
import { useEnginePreview } from '../../engine/useEnginePreview';
import { useAnchorRect } from '../../ui/controls/anchoredPopup';
import { Button } from '../../ui/controls/Button';
import { classNames } from '../../ui/controls/classNames';
import { useOutsidePress } from '../../ui/controls/useOutsidePress';
import { useEscapeDismissal } from '../../ui/dismissal';
import {
  BrowserIcon,
  FailedIcon,
  NoSignalIcon,
  OpenIcon,
  PhoneIcon,
  RunIcon,
  SignalIcon,
} from '../deviceIcons';
import { timeOfDay, useLivePreview } from '../livePreview';
import type { RunOutcome } from '../runToAllDestinations';
import { RunDestinations } from './RunDestinations';
import styles from './RunPreviewButton.module.css';
import { type LastRun, type RunState, runState } from './runState';

const windowPollMs = 2000;

/**
 * The Record type demands an icon for each target kind, so a new kind in RunState won't compile
 * until it has one here.
 */
const targetIcons: Readonly<Record<RunState['targetKind'], ReactNode>> = {
  browser: <BrowserIcon />,
  phone: <PhoneIcon />,
  waiting: <SignalIcon className={styles.waiting} />,
  off: <NoSignalIcon className={styles.quiet} />,
};

interface RunPreviewButtonProps {
  /**
   * Resolves with one outcome per attempted destination. A failed destination belongs in that
   * list; a rejection would leave the previous lastRun on display.
   */
  readonly onRun: () => Promise<readonly RunOutcome[]>;
  readonly hasProject: boolean;
  readonly onOpenSetup?: () => void;
}

/** Brings every place that shows the filter up to date, and tells which there are. */
export function RunPreviewButton({ onRun, hasProject, onOpenSetup }: RunPreviewButtonProps) {
  const [isMenuOpen, setMenuOpen] = useState(false);
  const [isRunning, setRunning] = useState(false);
  const [lastRun, setLastRun] = useState<LastRun | null>(null);
  const root = useRef<HTMLDivElement>(null);
  const opener = useRef<HTMLButtonElement>(null);
  const anchor = useAnchorRect(root, isMenuOpen);
  // Has to run before a window that was already open can count as a destination below.
  useWindowState();

  const devices = useLivePreview((live) => live.devices);
  const followBrowsers = useLivePreview((live) => live.followBrowsers);
  const isServing = useLivePreview((live) => live.status?.isRunning === true);
  const isEngineRunning = useEnginePreview((preview) => preview.running);
  const isWindowOpen = useEnginePreview((preview) => preview.windowOpen);
  const lastRunAt = useEnginePreview((preview) => preview.lastRunAt);
  // 0 stands for no project, so the selector yields a plain number and causes a render only when
  // that number changes.
  const modified = useProjectStore(({ project }) => project?.modified ?? 0);
  const state = runState({
    devices,
    followBrowsers,
    isServing,
    isEngineRunning,
    isWindowOpen,
    hasProject,
    modified,
    lastRunAt,
    isRunning,
    lastRun,
  });

  // Gives the focus back to the button that opened the popup, since the focused element inside it
  // is about to disappear.
  const close = () => {
    setMenuOpen(false);
    opener.current?.focus();
  };
  // Doesn't use `close`: a press outside already puts the focus where the user wants it, and
  // taking it back to the opener would disturb that.
  useOutsidePress(root, isMenuOpen, () => setMenuOpen(false));
  useEscapeDismissal('popover', isMenuOpen, close);

  // Closes the popup only if every outcome is ok. With two successes and one failure it stays
  // open, so that the failed destination can be read; an empty list counts as all ok and closes
  // it.
  const run = async () => {
    if (!state.canRun) return;
    setRunning(true);
    try {
      const outcomes = await onRun();
      setLastRun({ at: timeOfDay(), outcomes });
      if (outcomes.every(({ ok }) => ok)) {
        // The author may be typing elsewhere by now.
        if (root.current?.querySelector('[popover]:focus-within')) opener.current?.focus();
        setMenuOpen(false);
      }
    } finally {
      // In finally, so that a rejected onRun doesn't leave the buttons in their working state.
      setRunning(false);
    }
  };

  return (
    <div ref={root} className={styles.control}>
      <Button
        variant="primary"
        title={state.title}
        className={classNames(styles.run, state.canRun && styles[state.tone])}
        icon={state.tone === 'failed' ? <FailedIcon /> : <RunIcon />}
        working={isRunning}
        disabled={!state.canRun && !isRunning}
        onClick={run}
      >
        {state.label}
      </Button>
      <Button
        ref={opener}
        title="Choose preview device"
        className={styles.target}
        icon={targetIcons[state.targetKind]}
        aria-haspopup="dialog"
        aria-expanded={isMenuOpen}
        onClick={() => setMenuOpen(!isMenuOpen)}
      >
        <span className={styles.name}>{state.target}</span>
        <OpenIcon />
      </Button>
      {anchor && (
        <RunDestinations
          anchor={anchor}
          canRun={state.canRun}
          isRunning={isRunning}
          lastRun={lastRun}
          onRun={run}
          onOpenSetup={
            onOpenSetup &&
            (() => {
              // Closing comes first, so the focus is back on the opener before the setup is
              // opened.
              close();
              onOpenSetup();
            })
          }
        />
      )}
    </div>
  );
}

/** The window may have been opened before this editor was there to hear of it. */
function useWindowState(): void {
  useEffect(() => {
    // An answer may arrive after the component is gone, and clearInterval can't stop a request
    // under way, so this flag drops it.
    let isGone = false;
    const ask = async () => {
      try {
        const state = await hostBridge()?.previewGetState();
        if (state && !isGone) useEnginePreview.getState().setWindowOpen(state.open);
      } catch {}
    };
    // Asks at once, as the timer's first call comes only after 2000 ms. A failed request is
    // ignored: the store keeps the last known state and the next tick asks again.
    void ask();
    const timer = setInterval(ask, windowPollMs);
    return () => {
      isGone = true;
      clearInterval(timer);
    };
  }, []);
}
