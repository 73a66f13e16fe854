import { type ReactNode, useEffect, useId } from 'react';
import { Button } from '../controls/Button';
import { coverWindow } from './coveredWindow';
import styles from './EditorWindow.module.css';
import { useFocusTrap } from './useModalFocusTrap';

interface EditorWindowProps {
  readonly title: ReactNode;
  /** Names the window where its title alone would not. */
  readonly label?: string;
  /** Beside the title: a dim word, or the state of the work. */
  readonly note?: ReactNode;
  /** At the right end of the title bar. */
  readonly actions?: ReactNode;
  /** Adds the button "Close" after the actions; an editor that is left in another way goes without. */
  readonly onClose?: () => void;
  /** One row; several children stand side by side. */
  readonly children: ReactNode;
}

const focusWindow = (container: HTMLElement) => container.focus();

/**
 * The frame of an editor over the whole window. Escape doesn't close it: that key belongs to the
 * editor, and days of work may hang on it. The single-key tools of the covered editor are off.
 */
export function EditorWindow(props: EditorWindowProps) {
  const { title, label, note, actions, onClose, children } = props;
  const windowRef = useFocusTrap(focusWindow);
  const titleId = useId();
  useEffect(coverWindow, []);
  return (
    <div
      ref={windowRef}
      role="dialog"
      aria-modal="true"
      aria-label={label}
      aria-labelledby={label ? undefined : titleId}
      tabIndex={-1}
      data-kelvra-overlay
      data-covers-page
      data-shortcuts="off"
      className={styles.window}
    >
      <header className={styles.header}>
        <h2 id={titleId} className={styles.title}>
          {title}
        </h2>
        <div className={styles.note}>{note}</div>
        <div className={styles.actions}>
          {actions}
          {onClose && <Button onClick={onClose}>Close</Button>}
        </div>
      </header>
      <div className={styles.body}>{children}</div>
    </div>
  );
}
