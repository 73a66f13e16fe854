/*
 * Shows one status at a time, the running export's progress or the library's state, beside the
 * buttons for cancelling, uploading and exporting. Nothing is stored here: whether an export runs
 * follows from the progress passed in, and the rest is worked out from the form, the upload hook
 * and the cloud state kept under the project's path. What blocks a button also becomes its
 * accessible name, so the reason is told where the click would fail.
 */
import {
  cloudStatusLabel,
  getFilterCloudState,
  getFilterCloudStatus,
} from '../../../account/cloudState';
import { Button } from '../../../ui/controls/Button';
import { ProgressBar } from '../../../ui/controls/ProgressBar';
import { StatusPill } from '../../../ui/controls/StatusPill';
import styles from './ExportDialog.module.css';
import { exportFileNames } from './exportMetadata';
import type { ExportDialogProgress } from './exportRequest';
import type { ExportForm } from './useExportForm';
import type { LibraryUpload } from './useLibraryUpload';

interface ExportFooterProps {
  readonly form: ExportForm;
  readonly library: LibraryUpload;
  readonly projectPath: string | null;
  /**
   * Null means that no export is running; a progress of zero still counts as running.
   */
  readonly progress: ExportDialogProgress | null;
  readonly onCancel: () => void;
  readonly onExport: () => void;
}

const signInFirst = 'Sign in to publish to your library.';

/** The state of the export or of the library, and the two ways to ship. */
export function ExportFooter(props: ExportFooterProps) {
  const { form, library, projectPath, progress, onCancel, onExport } = props;
  const { mp4, webp, gif, png } = form.outputs;
  const isExporting = progress !== null;
  // A missing folder is told before any problem in the entries. Undefined leaves the button
  // enabled. During an export the obstacle is ignored, and the button shows itself as working
  // instead.
  const obstacle = form.folder ? form.problem : 'Choose an export location.';
  // A project that was never saved has no path to look up, so it counts as not uploaded.
  const isInLibrary = Boolean(projectPath && getFilterCloudState(projectPath)?.cloudFilterId);
  const uploadLabel = isInLibrary ? 'Upload update' : 'Upload to My Library';
  // Metadata alone doesn't make it a folder export in name; at least one preview file must be
  // wanted.
  const exportLabel = mp4 || webp || gif || png ? 'Export folder' : 'Export filter';

  return (
    <div className={styles.footer}>
      {progress ? (
        <ExportProgress progress={progress} />
      ) : (
        <LibraryStatus form={form} library={library} projectPath={projectPath} />
      )}
      <Button variant="quiet" disabled={isExporting} onClick={onCancel}>
        Cancel
      </Button>
      <Button
        disabled={!library.isSignedIn || isExporting}
        working={library.uploading}
        aria-label={library.isSignedIn ? undefined : signInFirst}
        onClick={library.upload}
      >
        {library.uploading ? 'Uploading' : uploadLabel}
      </Button>
      <Button
        variant="primary"
        disabled={!isExporting && obstacle !== undefined}
        working={isExporting}
        aria-label={isExporting ? undefined : obstacle}
        onClick={onExport}
      >
        {isExporting ? 'Building previews' : exportLabel}
      </Button>
    </div>
  );
}

function ExportProgress({ progress }: { readonly progress: ExportDialogProgress }) {
  // Progress comes as a fraction: halfway through a recording, capturePreviews reports 0.2 + 0.36
  // × 0.5 = 0.38, shown as 38%.
  const percent = Math.round(progress.value * 100);
  return (
    <div role="status" className={styles.status}>
      <p className={styles.statusLine}>
        <strong>{progress.label}</strong>
        {progress.detail && <span className={styles.aside}>{progress.detail}</span>}
        <span className={styles.percent}>{percent}%</span>
      </p>
      <ProgressBar label="Export" percent={percent} smallest={1} />
    </div>
  );
}

type LibraryStatusProps = Pick<ExportFooterProps, 'form' | 'library' | 'projectPath'>;

function LibraryStatus({ form, library, projectPath }: LibraryStatusProps) {
  const status = projectPath ? getFilterCloudStatus(projectPath) : 'local-draft';
  // Undefined without a path or a cloud record, which drops both the tooltip and the "rev" part of
  // the pill.
  const revision = projectPath ? getFilterCloudState(projectPath)?.version : undefined;
  return (
    <div className={styles.status}>
      <p className={styles.statusLine}>
        <strong>My Library</strong>
        <StatusPill
          tone={status === 'uploaded' ? 'good' : 'neutral'}
          title={
            revision &&
            `Library revision ${revision} — assigned by the backend and bumped on each upload. Separate from the Package version you set above.`
          }
        >
          {cloudStatusLabel(status)}
          {revision && ` · rev ${revision}`}
        </StatusPill>
      </p>
      <LibraryLine form={form} library={library} />
    </div>
  );
}

function LibraryLine({ form, library }: Pick<LibraryStatusProps, 'form' | 'library'>) {
  // An upload error takes the whole line, ahead of any notice or hint, and is announced as an
  // alert.
  if (library.error) {
    return (
      <p role="alert" className={styles.uploadError}>
        {library.error}
      </p>
    );
  }
  // Goes from the folder to the form's problem to signing in. With a folder, no problem and a
  // signed-in user this ends as false, and the line below falls through to the package name, such
  // as my_hat.kelvra.
  const hint = form.folder
    ? (form.problem ?? (!library.isSignedIn && signInFirst))
    : 'Choose an export location to export.';
  const packageName = exportFileNames(form.metadata.id).package;
  return <p className={styles.aside}>{library.notice || hint || packageName}</p>;
}
