import type { ReactNode } from 'react';
import { classNames } from '../controls/classNames';
import { IconButton } from '../controls/IconButton';
import styles from './DialogCard.module.css';
import { UpdateCloseIcon } from './dialogIcons';
import frame from './frame.module.css';

interface DialogCardProps {
  /** In px. */
  readonly width?: number;
  /** Above the title: a step counter or a back button. */
  readonly eyebrow?: ReactNode;
  readonly title: ReactNode;
  readonly titleId?: string;
  readonly subtitle?: ReactNode;
  readonly onClose: () => void;
  readonly closeLabel?: string;
  readonly children?: ReactNode;
  readonly footer?: ReactNode;
  /** Keeps the card inside the window by scrolling its body. */
  readonly scrollBody?: boolean;
  /** Takes the first focus itself, so that a reader begins at the top and no key changes a choice. */
  readonly startsFocused?: boolean;
}

const takeFocus = (card: HTMLElement | null) => card?.focus();

/** The frame of a centred dialog. */
export function DialogCard(props: DialogCardProps) {
  const { width, eyebrow, title, titleId, subtitle, children, footer } = props;
  const { onClose, closeLabel = 'Cancel', scrollBody = false, startsFocused } = props;
  return (
    <div
      ref={startsFocused ? takeFocus : undefined}
      tabIndex={startsFocused ? -1 : undefined}
      className={classNames(styles.card, scrollBody && styles.scrolling)}
      style={{ width }}
    >
      <header className={styles.header}>
        <div className={frame.heading}>
          {eyebrow && <div className={styles.eyebrow}>{eyebrow}</div>}
          <h2 id={titleId} className={styles.title}>
            {title}
          </h2>
          {subtitle && <p className={styles.subtitle}>{subtitle}</p>}
        </div>
        <IconButton label={closeLabel} onClick={onClose} className={frame.close}>
          <UpdateCloseIcon />
        </IconButton>
      </header>
      <div className={styles.body}>{children}</div>
      {footer && <footer className={frame.footer}>{footer}</footer>}
    </div>
  );
}
