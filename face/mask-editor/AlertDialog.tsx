/*
 * Draws a modal question with a row of answer buttons. It holds no open state: the caller shows it
 * and takes it away, and the callbacks only report what was chosen.
 */
import { useId } from 'react';
import { Button, type ButtonVariant } from '../../ui/controls/Button';
import { useModalFocusTrap } from '../../ui/modal/useModalFocusTrap';
import styles from './AlertDialog.module.css';

interface AlertDialogProps {
  readonly title: string;
  readonly body: string;
  /** The first one has the focus. */
  readonly actions: readonly {
    /**
     * Also serves as the React key, so labels must differ within one dialog.
     */
    readonly label: string;
    readonly variant?: ButtonVariant;
    readonly onClick: () => void;
  }[];
  /**
   * Handed to the focus trap; the veil has no click handler of its own.
   */
  readonly onDismiss: () => void;
}

/** A question that must be answered before the work goes on. */
export function AlertDialog({ title, body, actions, onDismiss }: AlertDialogProps) {
  const cardRef = useModalFocusTrap(onDismiss);
  // Gives title and body ids that stay unique on the page, so the aria references point into this
  // dialog.
  const id = useId();
  return (
    <div className={styles.veil}>
      <div
        ref={cardRef}
        role="alertdialog"
        aria-modal="true"
        aria-labelledby={`${id}-title`}
        aria-describedby={`${id}-body`}
        className={styles.card}
      >
        <h2 id={`${id}-title`} className={styles.title}>
          {title}
        </h2>
        <p id={`${id}-body`} className={styles.body}>
          {body}
        </p>
        <div className={styles.actions}>
          {actions.map(({ label, variant, onClick }) => (
            <Button key={label} variant={variant} onClick={onClick}>
              {label}
            </Button>
          ))}
        </div>
      </div>
    </div>
  );
}
