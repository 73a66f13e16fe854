/*
 * Shows a modal dialog with fixed steps for connecting an iOS device, followed by live facts about
 * the server. The steps are static data, whereas the port and the project being broadcast come
 * from the live preview store and change while the dialog is open. The overlay, the card and the
 * footer button all report closing through the same onClose, and the owner decides whether the
 * dialog exists.
 */
import { Button } from '../../ui/controls/Button';
import { DialogCard } from '../../ui/modal/DialogCard';
import { ModalOverlay } from '../../ui/modal/ModalOverlay';
import { useFieldId } from '../../ui/modal/useFieldId';
import { useLivePreview } from '../livePreview';
import styles from './LivePreviewPanel.module.css';

/**
 * `as const` makes each entry a pair, so heading and text are known to be present when taken apart
 * below. The heading is also the React key and must stay unique.
 */
const steps = [
  ['1. Network Setup', 'Ensure your iOS device is on the same WiFi network as this computer.'],
  ['2. Launch Companion App', 'Open the Kelvra companion app on your iOS device.'],
  ['3. Connect', 'The app will automatically discover and connect to this Studio.'],
  ['4. Preview', 'Click "Preview on Device" to send your filter to the connected device.'],
] as const;

/** How an author gets the filter onto a phone. */
export function SetupInstructions({ onClose }: { readonly onClose: () => void }) {
  // Links the overlay's labelledBy to the card's title, which gives the dialog its accessible
  // name.
  const titleId = useFieldId();
  const status = useLivePreview((live) => live.status);
  return (
    <ModalOverlay onClose={onClose} labelledBy={titleId}>
      <DialogCard
        width={420}
        title="Setup Instructions"
        titleId={titleId}
        closeLabel="Close"
        onClose={onClose}
        scrollBody
        footer={
          <Button variant="primary" onClick={onClose}>
            Got it
          </Button>
        }
      >
        <ol className={styles.steps}>
          {steps.map(([heading, text]) => (
            <li key={heading}>
              <h3 className={styles.step}>{heading}</h3>
              <p>{text}</p>
            </li>
          ))}
        </ol>
        {status?.isRunning && (
          <p className={styles.server}>
            Server running on port {status.port}
            {status.currentProject && (
              <>
                <br />
                Broadcasting: {status.currentProject}
              </>
            )}
          </p>
        )}
      </DialogCard>
    </ModalOverlay>
  );
}
