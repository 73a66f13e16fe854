/*
 * Imports the PNG files of a chosen folder as one sequence asset. The files are validated first:
 * errors refuse the folder, while warnings are put to the author. Then the frames are read under a
 * progress task and added, provided the same filter is still open.
 */
import { messageOf } from '../../base/messageOf';
import { currentOpening } from '../../document/session/openProject';
import { beginProgressTask } from '../../ui/notices/taskProgress';
import { toast } from '../../ui/notices/toast';
import { addToProject } from '../assets/addToProject';
import { sequenceAsset, totalBytes, uniqueSequenceName } from '../assets/sequences';
import { readPngSequence, validatePngSequence } from '../media/pngSequence';

/** Makes a chosen folder one sequence; false when it was refused, or the author thought better of it. */
export async function importPngFolder(files: readonly File[]): Promise<boolean> {
  const opening = currentOpening();
  const [first] = files;
  if (!opening || !first) return false;
  // The folder next to the file gives the name: shots/walk/f2.png yields walk. A file without a
  // folder in its path falls back to "sequence".
  const folder = first.webkitRelativePath.split('/').at(-2) || 'sequence';
  const { errors, warnings } = validatePngSequence(files);
  if (errors.length > 0) {
    toast.error(`"${folder}" is not a valid PNG sequence`, errors.join('\n'));
    return false;
  }
  const question = `PNG Sequence Warnings:\n${warnings.join('\n')}\n\nContinue anyway?`;
  if (warnings.length > 0 && !window.confirm(question)) return false;

  const task = beginProgressTask('Importing PNG sequence');
  try {
    await task.stage(`Decoding ${files.length} frames`, 0.15);
    const sequence = await readPngSequence(files, folder);
    await task.stage('Adding to project', 0.85);
    // Reading takes time, and the author may have opened another filter meanwhile; the frames are
    // then dropped without a notice.
    if (currentOpening() !== opening) return true;
    const { frames, frameCount, width, height, fps } = sequence;
    // The size noted is the sum over the frames that were read.
    const file = { fileSize: totalBytes(frames), mimeType: 'image/png' };
    addToProject({ asset: sequenceAsset(uniqueSequenceName(folder), sequence, file) });
    toast.success(
      `Imported ${frameCount}-frame sequence`,
      `${folder} · ${width}×${height} @ ${fps}fps`,
    );
  } catch (error) {
    console.error('Failed to import PNG sequence:', error);
    toast.error(`Failed to import PNG sequence "${folder}"`, messageOf(error));
  } finally {
    task.done();
  }
  // Also reached after a failed read, whose notice is already up.
  return true;
}
