/*
 * Holds the state of one export from click to result and lays out the form around it. The form
 * state comes from one hook and is passed whole to the sections, which change it; the upload hook
 * reads the same form, and the footer starts either way of shipping. An export checks the form,
 * freezes its entries into a request, and hands progress back through a state setter that goes
 * along in that request. Success closes the dialog, while a failure keeps it open with a message
 * that lasts until an entry changes.
 */
import { useState } from 'react';
import { fileFailure } from '../../../base/fileFailure';
import type { ProjectRecord } from '../../../document/projectRecord';
import { openingOf } from '../../../document/session/openProject';
import { DialogCard } from '../../../ui/modal/DialogCard';
import { ErrorCallout } from '../../../ui/modal/ErrorCallout';
import { ModalOverlay } from '../../../ui/modal/ModalOverlay';
import { useFieldId } from '../../../ui/modal/useFieldId';
import { reveal } from '../../../ui/reveal';
import { useAppPart } from '../../../workbench/useAppPart';
import styles from './ExportDialog.module.css';
import { ExportFooter } from './ExportFooter';
import type { ExportDialogProgress, ExportRequest } from './exportRequest';
import { MetadataSection } from './MetadataSection';
import { OutputSection } from './OutputSection';
import { PreviewSection } from './PreviewSection';
import { type ExportForm, exportRequest, keepChosenType, useExportForm } from './useExportForm';
import { useLibraryUpload } from './useLibraryUpload';

export interface ExportDialogProps {
  readonly open: boolean;
  readonly project: ProjectRecord;
  readonly projectPath: string | null;
  /** Gives the file that holds the project as it is, saving first where needed. */
  readonly onEnsureSaved?: () => Promise<string | null>;
  readonly onClose: () => void;
  /**
   * Resolving closes the dialog, whatever the value; rejecting keeps it open and shows the error.
   */
  readonly onExport: (request: ExportRequest) => Promise<unknown>;
}

interface Failure {
  readonly text: string;
  /** What the author had entered by then. Any change may have mended it. */
  readonly entries: readonly unknown[];
}

/**
 * Entries are compared by place, so both lists must come from here.
 */
const entriesOf = ({ metadata, outputs, folder, overwrite }: ExportForm) => [
  metadata,
  outputs,
  folder,
  overwrite,
];

/** Where the author ships a filter: into a folder, and to the cloud library. */
export function ExportDialog({ open, ...props }: ExportDialogProps) {
  // Another project starts with a form of its own; edits of this one leave the form alone.
  return open ? <OpenExportDialog key={openingOf(props.project)} {...props} /> : null;
}

/**
 * Apart from the outer component so that closing unmounts it: progress and failure end with it,
 * and no hook runs while closed.
 */
function OpenExportDialog(props: Omit<ExportDialogProps, 'open'>) {
  const { project, projectPath, onEnsureSaved, onClose, onExport } = props;
  const titleId = useFieldId();
  const PerformanceCard = useAppPart('ExportPerformanceCard')?.default;
  const form = useExportForm(project);
  const library = useLibraryUpload({ project, projectPath, form, onEnsureSaved });
  const [progress, setProgress] = useState<ExportDialogProgress | null>(null);
  const [failure, setFailure] = useState<Failure>();
  const isExporting = progress !== null;

  const entries = entriesOf(form);
  // Ties the text to the entries of the render in which the export began, even when it is called
  // after the await.
  const fail = (text: string) => setFailure({ text, entries });
  // Compares by identity, not content: an entry put back to an equal but new object still counts
  // as changed. Undefined while nothing has failed.
  const isCurrent = failure?.entries.every((entry, place) => entry === entries[place]);

  const runExport = async () => {
    // The footer disables its button for both cases; the checks here also narrow the folder to a
    // string for the request.
    if (form.problem) return fail(form.problem);
    if (!form.folder) return fail('Choose where Studio should create the export folder.');
    const request = exportRequest(form, form.folder, setProgress);
    // Takes the message of the last attempt away while this one runs.
    setFailure(undefined);
    setProgress({ label: 'Preparing export', value: 0 });
    keepChosenType(form);
    try {
      await onExport(request);
      onClose();
    } catch (error) {
      fail(fileFailure(error));
    } finally {
      // Needed after success too, or a parent that leaves the dialog open would keep it inert.
      setProgress(null);
    }
  };
  // Cancel, the overlay and the card's close button all come through here, so none of them can end
  // the dialog during an export.
  const close = () => !isExporting && onClose();

  return (
    <ModalOverlay onClose={close} labelledBy={titleId}>
      <DialogCard
        width={880}
        title="Export"
        titleId={titleId}
        subtitle="Build the SDK filter and its store-ready previews together."
        closeLabel="Close export"
        onClose={close}
        scrollBody
        footer={
          <ExportFooter
            form={form}
            library={library}
            projectPath={projectPath}
            progress={progress}
            onCancel={close}
            onExport={runExport}
          />
        }
      >
        {/* The export goes by what was entered when it began. */}
        <div inert={isExporting} className={styles.columns}>
          {form.outputs.metadata && (
            <MetadataSection project={project} form={form} library={library} />
          )}
          <div className={styles.column}>
            <OutputSection form={form} />
            <PreviewSection form={form} />
          </div>
        </div>
        {PerformanceCard && (
          <div className={styles.below}>
            <PerformanceCard project={form.shipped} />
          </div>
        )}
        {failure && isCurrent && (
          <div ref={reveal} className={styles.below}>
            <ErrorCallout text={failure.text} />
          </div>
        )}
      </DialogCard>
    </ModalOverlay>
  );
}
