/*
 * Lays out a sheet as header, body and optional footer, in a box of the given width. It keeps no
 * state: the close button only calls `onClose`, and the caller then stops rendering the sheet.
 */
import type { ReactNode } from 'react';
import { IconButton } from '../controls/IconButton';
import { UpdateCloseIcon } from './dialogIcons';
import frame from './frame.module.css';
import styles from './SideSheet.module.css';

interface SideSheetProps {
  /** In px. */
  readonly width?: number;
  readonly title: ReactNode;
  /**
   * Goes on the `h2`, so that a surrounding dialog can name itself after the title by this id.
   */
  readonly titleId?: string;
  readonly subtitle?: ReactNode;
  readonly onClose: () => void;
  readonly children?: ReactNode;
  readonly footer?: ReactNode;
}

/** The frame of a full-height sheet at the right edge. */
export function SideSheet(props: SideSheetProps) {
  // The default stands in for `undefined` only; a width of 0 is taken as it is.
  const { width = 520, title, titleId, subtitle, onClose, children, footer } = props;
  return (
    <div className={frame.frame} style={{ width }}>
      <header className={styles.header}>
        <div className={frame.heading}>
          <h2 id={titleId} className={styles.title}>
            {title}
          </h2>
          {subtitle && <p className={styles.subtitle}>{subtitle}</p>}
        </div>
        <IconButton label="Close" onClick={onClose} className={frame.close}>
          <UpdateCloseIcon />
        </IconButton>
      </header>
      <div className={styles.body}>{children}</div>
      {footer && <footer className={frame.footer}>{footer}</footer>}
    </div>
  );
}
