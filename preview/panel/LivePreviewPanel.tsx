/*
 * Renders the live preview store as a panel: server state, connected devices, a send button, the
 * last result and the current error. The panel reads the device list once and hands its length to
 * the parts that need it, while those parts subscribe to the remaining fields themselves. Clicks
 * go out through the send functions or the store's setError, and their effects come back through
 * the stores. Only the setup dialog's visibility is local state.
 */
import { useState } from 'react';
import { pluralize } from '../../base/pluralize';
import type { DeviceRecord } from '../../bridge/hostRecords';
import { useProjectStore } from '../../document/store/projectStore';
import { Button } from '../../ui/controls/Button';
import { IconButton } from '../../ui/controls/IconButton';
import { ErrorCallout } from '../../ui/modal/ErrorCallout';
import { CloseIcon, InfoIcon, NoSignalIcon, PhoneIcon, SignalIcon } from '../deviceIcons';
import { platformOf, useLivePreview } from '../livePreview';
import { clearPreviewOnDevices, sendPreviewToDevices } from '../sendPreview';
import styles from './LivePreviewPanel.module.css';
import { SetupInstructions } from './SetupInstructions';

interface LivePreviewPanelProps {
  /**
   * Without it the header shows no close button, for places where the panel can't be closed.
   */
  readonly onClose?: () => void;
}

/** The connected phones and browsers, and how to connect one. */
export function LivePreviewPanel({ onClose }: LivePreviewPanelProps) {
  const [isSetupOpen, setSetupOpen] = useState(false);
  // One selector per field, so the panel renders again for these two values and not for every
  // change in the store.
  const devices = useLivePreview((live) => live.devices);
  const error = useLivePreview((live) => live.error);
  // Taken without a subscription, because the store creates this action once and doesn't replace
  // it.
  const { setError } = useLivePreview.getState();

  return (
    <section className={styles.panel}>
      <header className={styles.header}>
        <PhoneIcon size={17} className={styles.mark} />
        <h2 className={styles.title}>Live Preview</h2>
        <IconButton label="Setup information" onClick={() => setSetupOpen(true)}>
          <InfoIcon />
        </IconButton>
        {onClose && (
          <IconButton label="Close" onClick={onClose}>
            <CloseIcon />
          </IconButton>
        )}
      </header>
      <ServerState deviceCount={devices.length} />
      {devices.length > 0 && (
        <ul className={styles.devices}>
          {devices.map((device, index) => (
            <DeviceRow key={index} device={device} />
          ))}
        </ul>
      )}
      <SendButton deviceCount={devices.length} />
      {devices.length > 0 && (
        <Button variant="quiet" className={styles.clear} onClick={clearPreviewOnDevices}>
          Clear filter on devices
        </Button>
      )}
      <LastResult />
      {error && (
        <ErrorCallout
          text={error}
          action={
            <IconButton label="Dismiss" title="Dismiss" onClick={() => setError(null)}>
              <CloseIcon />
            </IconButton>
          }
        />
      )}
      {isSetupOpen && <SetupInstructions onClose={() => setSetupOpen(false)} />}
    </section>
  );
}

/**
 * The count covers browsers as well as phones: 1 phone and 2 browsers count as 3 devices.
 */
function ServerState({ deviceCount }: { readonly deviceCount: number }) {
  // The status is null until the server has answered once, and that counts as offline. Offline
  // also wins over a device list that still has entries.
  const isRunning = useLivePreview((live) => live.status?.isRunning === true);
  if (!isRunning) return <p className={styles.offline}>Server offline</p>;
  return deviceCount > 0 ? (
    <p className={styles.connected}>
      <SignalIcon />
      {pluralize(deviceCount, 'Device')}
    </p>
  ) : (
    <p className={styles.alone}>
      <NoSignalIcon />
      No devices
    </p>
  );
}

function DeviceRow({ device }: { readonly device: DeviceRecord }) {
  return (
    <li className={styles.device}>
      <span className={styles.name}>{device.deviceName}</span>
      <span className={styles.platform}>{platformOf(device)}</span>
      <span aria-hidden className={styles.dot} />
    </li>
  );
}

/**
 * Needs both an open project and at least one connected device, and a browser is enough for the
 * latter.
 */
function SendButton({ deviceCount }: { readonly deviceCount: number }) {
  const hasProject = useProjectStore((store) => store.project !== null);
  // Comes from the store instead of local state, so the button shows a send whichever code started
  // it and set the flag.
  const isSending = useLivePreview((live) => live.sending);
  return (
    <Button
      variant="primary"
      className={styles.send}
      icon={<PhoneIcon />}
      working={isSending}
      disabled={!hasProject || deviceCount === 0}
      onClick={sendPreviewToDevices}
    >
      {isSending ? 'Sending...' : 'Preview on Device'}
    </Button>
  );
}

/**
 * Shows nothing until there is a first result. A failed attempt keeps its time and detail too, and
 * role="status" lets screen readers announce a change without interrupting.
 */
function LastResult() {
  const result = useLivePreview((live) => live.lastResult);
  if (!result) return null;
  return (
    <p role="status" className={styles.result}>
      <span className={result.ok ? undefined : styles.failed}>
        {result.ok ? 'Last sent' : 'Last attempt failed'}
      </span>{' '}
      {result.at}
      <br />
      {result.detail}
    </p>
  );
}
