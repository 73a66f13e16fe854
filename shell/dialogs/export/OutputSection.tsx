/*
 * Lets the author pick the target folder and the files to write, showing each file under the name
 * it will get. Names are derived anew on each render from the metadata ID and the source video, so
 * editing the ID renames the folder and all rows at once. The package row is fixed, as every
 * export writes it; the others switch one output each in the form.
 */
import { hostBridge } from '../../../bridge/hostBridge';
import type { ExportOutputs } from '../../../bridge/hostRecords';
import { Button } from '../../../ui/controls/Button';
import { CheckboxRow } from '../../../ui/modal/CheckboxRow';
import { SectionLabel } from '../../../ui/modal/SectionLabel';
import styles from './ExportDialog.module.css';
import { exportFileNames } from './exportMetadata';
import { OutputFileRow } from './OutputFileRow';
import type { ExportForm } from './useExportForm';

interface OutputRow {
  /**
   * One key finds the row's file name, its checked state and the output to change.
   */
  readonly output: keyof ExportOutputs;
  readonly note: string;
  /** A still picture can't give it. */
  readonly isMoving?: boolean;
}

const outputRows: readonly OutputRow[] = [
  { output: 'metadata', note: 'catalogue metadata' },
  { output: 'mp4', note: 'H.264 video', isMoving: true },
  { output: 'webp', note: 'animated WebP', isMoving: true },
  { output: 'gif', note: 'animated GIF', isMoving: true },
  { output: 'png', note: 'poster frame' },
];

/** Which files are written, and where. */
export function OutputSection({ form }: { readonly form: ExportForm }) {
  const { outputs, source, folder } = form;
  // The ID "My Hat" with the video "my clip.mov" gives the folder my_hat and the video
  // my_hat_my_clip.mp4.
  const names = exportFileNames(form.metadata.id, source.videoFileName);
  const chooseFolder = async () => {
    // Without a host bridge, or when no folder comes back, the earlier choice stays.
    const chosen = await hostBridge()?.openDirectory();
    if (chosen) form.setFolder(chosen);
  };
  const path = `${folder ?? '…'}/${names.folder}`;
  return (
    <>
      <section className={styles.section}>
        <SectionLabel>Output folder</SectionLabel>
        <div className={styles.folder}>
          <span className={styles.path} title={path}>
            {path}
          </span>
          <Button onClick={chooseFolder}>Choose location</Button>
        </div>
      </section>
      <section className={styles.section}>
        <SectionLabel>Files to create</SectionLabel>
        <div className={styles.files}>
          <OutputFileRow
            fileName={names.package}
            note="SDK package · always"
            checked
            disabled
            onChange={() => {}}
          />
          {outputRows.map(({ output, note, isMoving }) => {
            // With a picture as source, the three moving outputs are disabled and their note gives
            // the reason; metadata and poster stay open.
            const isMissing = isMoving && source.isPicture;
            return (
              <OutputFileRow
                key={output}
                fileName={names[output]}
                note={isMissing ? 'requires a video source' : note}
                checked={outputs[output]}
                disabled={isMissing}
                onChange={(checked) => form.changeOutputs({ [output]: checked })}
              />
            );
          })}
        </div>
        <CheckboxRow
          label="Replace existing files"
          note="off by default"
          checked={form.overwrite}
          onChange={form.setOverwrite}
        />
      </section>
    </>
  );
}
