import { useEffect, useState } from 'react';
import { useProjectStore } from '../../document/store/projectStore';
import { dragHasFiles } from '../../ui/dragHasFiles';
import styles from './DropOverlay.module.css';

interface DropOverlayProps {
  /** Takes all files of one drop and reports on them itself. */
  readonly onFiles: (files: File[]) => void;
}

const accepted = 'Models, images, video, sound, LUTs, fonts and Lua.';

const cards = {
  noProject: {
    tone: 'refusing',
    title: 'No filter is open',
    body: 'Create or open a filter first, then drop files into it.',
  },
  unsupported: { tone: 'refusing', title: 'Studio cannot take that', body: accepted },
  welcome: { tone: 'accepting', title: 'Drop to add to this filter', body: accepted },
} as const;

/**
 * Takes files that are dropped anywhere on the window, and says so while they hover. An area that
 * wants them for itself prevents the drag events.
 */
export function DropOverlay({ onFiles }: DropOverlayProps) {
  const hasProject = useProjectStore(({ project }) => project !== null);
  const drag = useFileDrag(hasProject, onFiles);
  if (!drag) return null;
  const { tone, title, body } =
    cards[!hasProject ? 'noProject' : drag === 'unsupported' ? 'unsupported' : 'welcome'];
  return (
    <div className={styles.veil}>
      <div role="status" data-tone={tone} className={styles.card}>
        <p className={styles.title}>{title}</p>
        <p className={styles.body}>{body}</p>
      </div>
    </div>
  );
}

type FileDrag = 'files' | 'unsupported';

function useFileDrag(hasProject: boolean, onFiles: (files: File[]) => void): FileDrag | undefined {
  const [drag, setDrag] = useState<FileDrag>();

  useEffect(() => {
    // Each area inside the window raises an enter and a leave of its own.
    let depth = 0;
    const reset = () => {
      depth = 0;
      setDrag(undefined);
    };
    const handlers = {
      dragenter: (event: DragEvent) => {
        if (!dragHasFiles(event)) return;
        const isTaken = event.defaultPrevented;
        event.preventDefault();
        depth += 1;
        const items = [...(event.dataTransfer?.items ?? [])];
        const hasNoFile = items.length > 0 && items.every(({ kind }) => kind !== 'file');
        setDrag(isTaken ? undefined : hasNoFile ? 'unsupported' : 'files');
      },
      // Always prevented, as on a drop: text would land in whichever field it hovers.
      dragover: (event: DragEvent) => {
        if (event.defaultPrevented) return;
        event.preventDefault();
        if (event.dataTransfer && dragHasFiles(event)) {
          event.dataTransfer.dropEffect = hasProject ? 'copy' : 'none';
        }
      },
      dragleave: (event: DragEvent) => {
        if (!dragHasFiles(event)) return;
        depth -= 1;
        if (depth <= 0) reset();
      },
      drop: (event: DragEvent) => {
        const isTaken = event.defaultPrevented;
        event.preventDefault();
        if (!dragHasFiles(event)) return;
        reset();
        if (isTaken) return;
        const files = [...(event.dataTransfer?.files ?? [])];
        if (files.length > 0) onFiles(files);
      },
    };
    const listeners = new AbortController();
    for (const [name, handler] of Object.entries(handlers)) {
      window.addEventListener(name, handler as EventListener, { signal: listeners.signal });
    }
    return () => listeners.abort();
  }, [hasProject, onFiles]);

  return drag;
}
