import { useEffect, useRef } from 'react';
import { Button } from '../../ui/controls/Button';
import { LazyPanel } from '../editor/panel/LazyPanel';
import styles from './CodeEditorWindow.module.css';

/**
 * The code editor over the whole window. It is no modal of the kit, because those take the Escape
 * key, which closes the editor's own suggestions.
 */
export function CodeEditorWindow({ onClose }: { readonly onClose: () => void }) {
  const windowRef = useRef<HTMLDivElement>(null);
  useEffect(() => {
    const opener = document.activeElement;
    windowRef.current?.focus();
    return () => {
      if (opener instanceof HTMLElement) opener.focus();
    };
  }, []);
  return (
    <div
      ref={windowRef}
      role="dialog"
      aria-modal="true"
      aria-label="Code editor"
      tabIndex={-1}
      data-kelvra-overlay
      className={styles.window}
    >
      <header className={styles.header}>
        <h2 className={styles.title}>Code</h2>
        <Button onClick={onClose}>Close</Button>
      </header>
      <div className={styles.body}>
        <LazyPanel name="ScriptEditorPanel" title="Script editor" />
      </div>
    </div>
  );
}
