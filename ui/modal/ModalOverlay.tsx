import type { ReactNode } from 'react';
import { classNames } from '../controls/classNames';
import styles from './ModalOverlay.module.css';
import { useModalFocusTrap } from './useModalFocusTrap';

interface ModalOverlayProps {
  /** Asked for by Escape and by a press on the veil. */
  readonly onClose: () => void;
  readonly align?: 'centre' | 'right';
  /** Id of the title that names the modal. */
  readonly labelledBy?: string;
  readonly describedBy?: string;
  /** Lets a caller raise the modal above another one. */
  readonly className?: string;
  readonly children: ReactNode;
}

/** A veil over the window that holds one dialog card or side sheet. */
export function ModalOverlay(props: ModalOverlayProps) {
  const { onClose, align = 'centre', labelledBy, describedBy, className, children } = props;
  const containerRef = useModalFocusTrap(onClose);
  return (
    <div
      data-kelvra-overlay
      className={classNames(styles.veil, styles[align], className)}
      onPointerDown={(event) => {
        if (event.target !== event.currentTarget) return;
        // Otherwise the press would take the focus that closing gives back to the opener.
        event.preventDefault();
        onClose();
      }}
    >
      <div
        ref={containerRef}
        role="dialog"
        aria-modal="true"
        aria-labelledby={labelledBy}
        aria-describedby={describedBy}
        className={styles.container}
      >
        {children}
      </div>
    </div>
  );
}
