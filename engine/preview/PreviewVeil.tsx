/*
 * Covers the preview with a spinner card, driven by the session's view.
 */
import { useStore } from 'zustand';
import { Spinner } from '../../ui/controls/Spinner';
import styles from './PreviewVeil.module.css';
import type { PreviewSession } from './previewSession';

/** Says what the preview is busy with while it starts and after each edit. */
export function PreviewVeil({ session }: { readonly session: PreviewSession }) {
  // Being in the running phase is not enough: the veil stays until the first picture is there.
  const isStarting = useStore(
    session.view,
    ({ phase, hasPicture }) => phase === 'starting' || (phase === 'running' && !hasPicture),
  );
  const rebuild = useStore(session.view, (view) => view.rebuild);
  // An edit shows the veil over a running preview too, with the rebuild's own label and a bar that
  // a fraction of 0.4 scales to 40% of its width.
  if (!isStarting && !rebuild) return null;
  return (
    <div className={styles.veil}>
      <div role="status" className={styles.card}>
        <Spinner />
        <span>{rebuild?.label ?? 'Starting the preview'}…</span>
        {rebuild && (
          <span className={styles.track}>
            <span className={styles.bar} style={{ scale: `${rebuild.fraction} 1` }} />
          </span>
        )}
      </div>
    </div>
  );
}
