import { useStore } from 'zustand';
import { StatusPill } from '../../ui/controls/StatusPill';
import { Tooltip } from '../../ui/controls/Tooltip';
import styles from './EnginePreviewPanel.module.css';
import type { PreviewSession } from './previewSession';

export function PreviewFooter({ session }: { readonly session: PreviewSession }) {
  const status = useStore(session.view, (view) => view.status);
  if (!status) return null;
  return (
    <footer className={styles.footer}>
      <Tooltip text="Rendering through the native desktop engine (ANGLE), not the WASM engine">
        <StatusPill shape="tag">native</StatusPill>
      </Tooltip>
      <span className={styles.status} title={status}>
        {status}
      </span>
    </footer>
  );
}
