/*
 * Draws the popup that lists the places showing the filter, with a run button and the outcomes of
 * the last run. The props carry what the owner knows about runs and position, while the lists
 * subscribe to the preview stores and so stay current while the popup is open. Devices are split
 * by isBrowser into two sections, and Place gives the rows a common shape. Nothing here starts a
 * run by itself: a click calls onRun, and the result returns as lastRun.
 */
import { type ReactNode, useEffect, useRef } from 'react';
import { useEnginePreview } from '../../engine/useEnginePreview';
import type { AnchorRect } from '../../ui/controls/anchoredPopup';
import { Button } from '../../ui/controls/Button';
import { classNames } from '../../ui/controls/classNames';
import { PopupLayer } from '../../ui/controls/PopupLayer';
import { BrowserIcon, FollowedIcon, NoSignalIcon, PhoneIcon, SettingsIcon } from '../deviceIcons';
import { isBrowser, platformOf, useLivePreview } from '../livePreview';
import styles from './RunDestinations.module.css';
import type { LastRun } from './runState';

interface RunDestinationsProps {
  /**
   * In viewport coordinates, because the popup is placed with position: fixed.
   */
  readonly anchor: AnchorRect;
  /**
   * When false it disables the run button, except during a run, when the button stays enabled and
   * shows its working state.
   */
  readonly canRun: boolean;
  readonly isRunning: boolean;
  /**
   * Null hides the outcomes altogether. A run with an empty list of outcomes still shows, with a
   * line saying that nothing was attempted.
   */
  readonly lastRun: LastRun | null;
  readonly onRun: () => void;
  readonly onOpenSetup?: () => void;
}

/** Where a run goes, and how the last one went. The rows only inform. */
export function RunDestinations(props: RunDestinationsProps) {
  const { anchor, canRun, isRunning, lastRun, onRun, onOpenSetup } = props;
  const error = useLivePreview((live) => live.error);
  const layer = useRef<HTMLDivElement>(null);
  // Moves the keyboard focus into the popup once, when it mounts. The first button is the setup
  // button if onOpenSetup is given, otherwise the run button, which can't take focus while it is
  // disabled.
  useEffect(() => layer.current?.querySelector('button')?.focus(), []);
  // The popup hangs 6 px below the anchor with their right edges in line. With an anchor bottom of
  // 50 and right of 1180, in a viewport 1200 wide and 800 high, top is 56, right is 20 and
  // maxHeight is 734, so it ends at 790 at the latest, 10 px above the lower edge. clientWidth
  // leaves out a scrollbar, as the CSS right offset does; innerWidth would shift the popup by the
  // bar's width.
  return (
    <PopupLayer
      ref={layer}
      role="dialog"
      aria-label="Preview destinations"
      className={styles.menu}
      style={{
        position: 'fixed',
        top: anchor.bottom + 6,
        right: document.documentElement.clientWidth - anchor.right,
        maxHeight: window.innerHeight - anchor.bottom - 16,
      }}
    >
      <StudioPlaces />
      <Browsers />
      <Phones error={error} />
      {onOpenSetup && (
        <Button variant="quiet" icon={<SettingsIcon />} onClick={onOpenSetup}>
          Devices & setup…
        </Button>
      )}
      <Button
        variant="primary"
        working={isRunning}
        disabled={!canRun && !isRunning}
        onClick={onRun}
      >
        {isRunning ? 'Sending…' : 'Run Preview'}
      </Button>
      {lastRun && <Outcomes {...lastRun} />}
    </PopupLayer>
  );
}

interface PlaceProps {
  readonly icon: ReactNode;
  readonly name: string;
  readonly detail?: string;
  /**
   * Stands at the end of the row. False is allowed and draws nothing, which Phones relies on for
   * the rows after its first.
   */
  readonly mark?: ReactNode;
}

function Place({ icon, name, detail, mark }: PlaceProps) {
  return (
    <li className={styles.place}>
      {icon}
      <span className={styles.text}>
        <span className={styles.name}>{name}</span>
        {detail && <span className={styles.detail}>{detail}</span>}
      </span>
      {mark}
    </li>
  );
}

/**
 * Leaves out the whole section, heading included, when neither the engine preview nor the floating
 * window is there.
 */
function StudioPlaces() {
  const isRunning = useEnginePreview((preview) => preview.running);
  const isWindowOpen = useEnginePreview((preview) => preview.windowOpen);
  if (!isRunning && !isWindowOpen) return null;
  const dot = <span aria-hidden className={styles.dot} />;
  const engine = <span className={styles.detail}>engine</span>;
  return (
    <section className={styles.section}>
      <h3 className={styles.heading}>In Studio</h3>
      <ul>
        {isRunning && <Place icon={dot} name="Studio preview" mark={engine} />}
        {isWindowOpen && <Place icon={dot} name="Floating window" mark={engine} />}
      </ul>
    </section>
  );
}

function Browsers() {
  const devices = useLivePreview((live) => live.devices);
  // Filtered after the selector and not inside it: a selector that filters would return a new
  // array at each call, which zustand takes for a change.
  const browsers = devices.filter(isBrowser);
  if (browsers.length === 0) return null;
  return (
    <section className={styles.section}>
      <h3 className={styles.heading}>Browsers</h3>
      <ul>
        {browsers.map((browser, index) => (
          <Place
            key={index}
            icon={<BrowserIcon />}
            name={browser.deviceName}
            detail={platformOf(browser)}
            mark={<FollowedIcon />}
          />
        ))}
      </ul>
    </section>
  );
}

/**
 * Unlike the other sections this one is shown even when empty, since it also carries the server
 * state, the error and the hint on how to connect.
 */
function Phones({ error }: { readonly error: string | null }) {
  const devices = useLivePreview((live) => live.devices);
  const status = useLivePreview((live) => live.status);
  // Whatever isn't a browser is listed here, so a device can't fall between the two sections.
  const phones = devices.filter((device) => !isBrowser(device));
  return (
    <section>
      <h3 className={styles.heading}>
        Devices
        {status?.isRunning ? (
          <span className={styles.serving}>● Port {status.port}</span>
        ) : (
          <span>○ Offline</span>
        )}
      </h3>
      {error && (
        <p role="alert" className={styles.error}>
          {error}
        </p>
      )}
      {phones.length === 0 && (
        <div className={styles.empty}>
          <NoSignalIcon size={18} />
          <p>No devices connected</p>
          <p className={styles.detail}>Open the companion app on the same Wi-Fi.</p>
        </div>
      )}
      <ul>
        {phones.map(({ deviceName, osVersion }, index) => (
          <Place
            key={index}
            icon={<PhoneIcon />}
            name={deviceName}
            detail={osVersion}
            mark={index === 0 && <FollowedIcon />}
          />
        ))}
      </ul>
    </section>
  );
}

/**
 * The destination serves as the React key, so its name must be unique within one run. The full
 * detail is repeated in the title, where it can be read even if the row cuts it off.
 */
function Outcomes({ at, outcomes }: LastRun) {
  return (
    <div role="status" className={styles.outcomes}>
      <p>Last run {at}</p>
      {outcomes.length === 0 && <p className={styles.failed}>No destination was attempted.</p>}
      {outcomes.map(({ destination, ok, detail }) => (
        <p key={destination} title={detail} className={styles.outcome}>
          <span className={classNames(ok ? styles.serving : styles.failed)}>{ok ? '✓' : '✕'}</span>{' '}
          {destination} {detail}
        </p>
      ))}
    </div>
  );
}
