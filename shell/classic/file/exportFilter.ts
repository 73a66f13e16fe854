/*
 * Exports the open project in two steps. `reviewExport` stores the drafts and opens the dialog;
 * `exportFilter` builds the package, checks it, encrypts it and writes it to the path that the
 * author picks. `writeFilter` does the work under one progress task and leaves early when the
 * package is refused or no path is picked. Errors rise to `exportFilter`, which reports them and
 * ends the task.
 */
import { slicesOfFile } from '../../../base/byteSlices';
import { fileFailure } from '../../../base/fileFailure';
import { safeFileName } from '../../../base/safeFileName';
import type { HostApi } from '../../../bridge/channels';
import { hostBridge } from '../../../bridge/hostBridge';
import { writeLargeFile } from '../../../bridge/writeLargeFile';
import { encryptKelvraFile } from '../../../document/package/kelvraCodec';
import type { ProjectRecord } from '../../../document/projectRecord';
import type { CheckedPackage } from '../../../document/rules/checkedPackage';
import { storeDrafts } from '../../../document/session/sessionParts';
import { useProjectStore } from '../../../document/store/projectStore';
import { beginProgressTask, type ProgressTask } from '../../../ui/notices/taskProgress';
import { toast } from '../../../ui/notices/toast';
import { setClassicWindow, whileBusy } from '../classicWindow';

/**
 * 1024 × 1024, so a file of 2,621,440 bytes is reported as "2.50 MB".
 */
const bytesPerMegabyte = 1_048_576;

/** Shows what an export will hold: all that a save would, applied or not. */
export async function reviewExport(): Promise<void> {
  // Has to finish before the dialog opens: `exportFilter` stores no drafts and takes the project
  // as it finds it.
  await storeDrafts();
  setClassicWindow({ exportDialogOpen: true });
}

/** Writes the open filter as one encrypted file, where the author wants it. */
export async function exportFilter(): Promise<void> {
  const host = hostBridge();
  const { project } = useProjectStore.getState();
  // Without a host there is nothing to write with, and the command ends silently.
  if (!host || !project) return;
  await whileBusy(async () => {
    toast.clearErrors();
    const task = beginProgressTask('Exporting filter');
    try {
      await writeFilter(host, project, task);
    } catch (error) {
      console.error('Failed to export:', error);
      toast.error(`Failed to export: ${fileFailure(error)}`);
    } finally {
      // Needed although `writeFilter` also ends the task: it does so only before asking for a
      // path, and then reports one more stage. An error or a refusal before that point is ended
      // here alone.
      task.done();
    }
  });
}

/**
 * The path is asked for after encrypting, so a package that is refused or fails to build never
 * brings up the save dialog.
 */
async function writeFilter(
  host: HostApi,
  { name, manifest, assets }: ProjectRecord,
  task: ProgressTask,
): Promise<void> {
  await task.stage('Building package', 0.15);
  // Loaded when an export first needs it, which keeps the package builder out of the code that
  // starts the window.
  const { buildCheckedPackage } = await import('../../../document/package/packageBuildModule');
  const checked = buildCheckedPackage(manifest, assets);
  await task.stage('Checking', 0.3);
  // `mayShip` has already told the author why, so there is nothing to add.
  if (!mayShip(checked)) return;
  await task.stage('Encrypting', 0.45);
  const file = await encryptKelvraFile(checked.contents);
  // The overlay would cover the question where to.
  task.done();
  const path = await host.saveFile(`${safeFileName(name)}.kelvra`, [
    { name: 'Kelvra Filters', extensions: ['kelvra'] },
  ]);
  // No path means that nothing was chosen: no file, no message.
  if (!path) return;
  await task.stage('Writing file', 0.85);
  await writeLargeFile(host, path, slicesOfFile(file));
  const size = (file.size / bytesPerMegabyte).toFixed(2);
  toast.success('Exported', `${size} MB written to ${path}`);
}

/**
 * The refusal decides, not the number of blockers, which only words the title: 3 give "3 problems
 * stop this export", 1 or 0 the general sentence.
 */
function mayShip({ blockers, refusal, warnings }: CheckedPackage): boolean {
  if (refusal) {
    toast.error(
      blockers.length > 1
        ? `${blockers.length} problems stop this export`
        : 'This filter cannot be exported yet',
      refusal,
    );
    return false;
  }
  // Warnings do not stop the export, and a refused package does not show them.
  for (const { message } of warnings) toast.info('Worth knowing before you ship this', message);
  return true;
}
