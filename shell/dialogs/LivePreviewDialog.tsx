import type { ReactNode } from 'react';
import { ModalOverlay } from '../../ui/modal/ModalOverlay';
import { useFieldId } from '../../ui/modal/useFieldId';
import styles from './LivePreviewDialog.module.css';

interface LivePreviewDialogProps {
  /** In px. */
  readonly width: number;
  readonly onClose: () => void;
  /** The panel, which has a title and a close button of its own. */
  readonly children: ReactNode;
}

/** Puts the panel of connected devices over the window. */
export function LivePreviewDialog({ width, onClose, children }: LivePreviewDialogProps) {
  const labelId = useFieldId();
  return (
    <ModalOverlay onClose={onClose} labelledBy={labelId}>
      <span id={labelId} hidden>
        Live preview devices and setup
      </span>
      <div className={styles.panel} style={{ width }}>
        {children}
      </div>
    </ModalOverlay>
  );
}
