/*
 * Shows an alert when the store's rebuild is in the failed phase, and renders nothing otherwise.
 * Summary, detail and layer id all come from that failed state. The panel repairs nothing itself:
 * its buttons select the layer, hand its id to the parent, copy the detail text or dismiss the
 * failure in the store.
 */
import { Button } from '../../ui/controls/Button';
import { useMaskEditor } from '../mask/maskEditor';
import styles from './MaskRebuildPanel.module.css';
import { MaskErrorIcon } from './maskIcons';

interface MaskRebuildPanelProps {
  /**
   * Called with the id of the layer named by the failure, so it can't fire when the failure names
   * none: both layer buttons are then left out.
   */
  readonly onReplace: (layerId: string) => void;
}

/** Says why the texture could not be built, and helps to mend it. */
export function MaskRebuildPanel({ onReplace }: MaskRebuildPanelProps) {
  const rebuild = useMaskEditor((editor) => editor.rebuild);
  // This check has to come before the destructuring below, which needs the fields of a failed
  // rebuild.
  if (rebuild.phase !== 'failed') return null;
  const { summary, detail, layerId } = rebuild;
  // Actions are read without subscribing, so in the store only a change of rebuild renders the
  // panel again.
  const { select, dismissRebuildFailure } = useMaskEditor.getState();
  return (
    <section role="alert" className={styles.panel}>
      <MaskErrorIcon className={styles.icon} />
      <div className={styles.content}>
        <h3 className={styles.title}>Couldn’t rebuild the mask texture</h3>
        <p>
          {summary}. The last good texture is still in use, and every mask layer stays in the list
          so you can replace just that one.
        </p>
        <details open className={styles.details}>
          <summary>Details</summary>
          <pre>{detail}</pre>
        </details>
        <div className={styles.buttons}>
          {layerId && (
            <>
              <Button onClick={() => select(layerId)}>Show the missing layer</Button>
              <Button variant="primary" onClick={() => onReplace(layerId)}>
                Find a replacement
              </Button>
            </>
          )}
          <Button onClick={() => navigator.clipboard?.writeText(detail)}>Copy details</Button>
          <Button variant="quiet" onClick={dismissRebuildFailure}>
            Dismiss
          </Button>
        </div>
      </div>
    </section>
  );
}
