/*
 * Tells which engine draws the running preview. The status comes from the session's view and the
 * list of undrawn features from the shared preview store; the latter decides between the two notes
 * below.
 */
import { useStore } from 'zustand';
import { StatusPill } from '../../ui/controls/StatusPill';
import { Tooltip } from '../../ui/controls/Tooltip';
import { useEnginePreview } from '../useEnginePreview';
import styles from './EnginePreviewPanel.module.css';
import type { PreviewSession } from './previewSession';

export function PreviewFooter({ session }: { readonly session: PreviewSession }) {
  const status = useStore(session.view, (view) => view.status);
  const notDrawn = useEnginePreview((preview) => preview.notDrawn);
  // Until the session has a status there is no footer, whichever engine runs.
  if (!status) return null;
  // Null means the native engine. An empty list is still truthy and means Studio's own engine with
  // nothing left out.
  return (
    <footer className={styles.footer}>
      {notDrawn ? <PreviewEngineNote notDrawn={notDrawn} /> : <NativeEngineNote status={status} />}
    </footer>
  );
}

function NativeEngineNote({ status }: { readonly status: string }) {
  return (
    <>
      <Tooltip text="Rendering through the native desktop engine (ANGLE), not the WASM engine">
        <StatusPill shape="tag">native</StatusPill>
      </Tooltip>
      <span className={styles.status} title={status}>
        {status}
      </span>
    </>
  );
}

function PreviewEngineNote({ notDrawn }: { readonly notDrawn: readonly string[] }) {
  // For an empty list this is false, so the tag stands alone without a note.
  const note = notDrawn.length > 0 && `Not fully drawn: ${notDrawn.join(', ')}`;
  return (
    <>
      <Tooltip text="Drawn by the engine that comes with Studio. Phones have an engine of their own: try the filter there before you ship it.">
        <StatusPill shape="tag">Preview engine</StatusPill>
      </Tooltip>
      {note && (
        <span className={styles.status} title={note}>
          {note}
        </span>
      )}
    </>
  );
}
