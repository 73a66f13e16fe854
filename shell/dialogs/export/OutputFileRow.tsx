import { CheckboxRow } from '../../../ui/modal/CheckboxRow';
import styles from './ExportDialog.module.css';

interface OutputFileRowProps {
  readonly fileName: string;
  readonly note: string;
  readonly checked: boolean;
  readonly disabled?: boolean;
  readonly onChange: (checked: boolean) => void;
}

const keptEnding = 20;

/** One file of the export folder. */
export function OutputFileRow({ fileName, ...choice }: OutputFileRowProps) {
  return (
    <CheckboxRow
      {...choice}
      label={
        <>
          <span className={styles.spoken}>{fileName}</span>
          {/* The names differ at their ends: in a tight place, they are cut before those. */}
          <span aria-hidden className={styles.fileName} title={fileName}>
            <span className={styles.fileStart}>{fileName.slice(0, -keptEnding)}</span>
            {fileName.slice(-keptEnding)}
          </span>
        </>
      }
    />
  );
}
