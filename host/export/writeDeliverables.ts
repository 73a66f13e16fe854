/*
 * Turns an export request into a folder of finished files. A plan fixes the names and refuses
 * conflicts, missing sources are refused next, and only then is a staging folder filled and its
 * results copied to their destination. The plan ties the steps together: its names say where each
 * step writes, and its file list decides what is published. A new output therefore has to appear
 * in both.
 */
import { constants, existsSync } from 'node:fs';
import { copyFile, mkdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { type DeliverableNames, deliverableNames } from '../../bridge/deliverableNames';
import type {
  ExportDeliverablesRequest,
  ExportDeliverablesResult,
  ExportProgressEvent,
  ExportTarget,
} from '../../bridge/hostRecords';
import { inTemporaryFolder } from '../temporaryFolder';
import { requireWebpEncoder, runFfmpeg } from '../video/runFfmpeg';
import { withFrameDuration } from './frameDuration';
import { previewEncodings } from './previewEncodings';

/** With the filter in parts, as it came from the page. */
export type Deliverables = Omit<ExportDeliverablesRequest, 'filter'> & {
  readonly filter: readonly Uint8Array[];
};

export type ReportProgress = (progress: Omit<ExportProgressEvent, 'jobId'>) => void;

const optionalOutputs = ['metadata', 'mp4', 'webp', 'gif', 'png'] as const;

/**
 * Writes an export folder. Everything is made in a hidden folder beside it first, so that a failed
 * encoding leaves an earlier export as it was.
 */
export async function writeDeliverables(
  request: Deliverables,
  report: ReportProgress,
): Promise<ExportDeliverablesResult> {
  report({ label: 'Preparing files', value: 0.02 });
  const { id, outputDirectory, names, files } = planDeliverables(request);
  requireSources(request);
  // Asked for before staging begins, so that a rejection here costs no encoding work.
  if (request.outputs.webp) await requireWebpEncoder();

  // Lying in the same parent as the destination, the staging folder is normally on the same
  // volume, which lets the copies below be clones.
  await inTemporaryFolder(join(request.parentDirectory, `.${id}-export-`), async (staging) => {
    await writeGivenFiles(request, names, staging);
    report({ label: 'Preparing files', detail: 'Package and poster ready', value: 0.12 });
    await encodePreviews(request, names, staging, report);
    report({
      label: 'Publishing export',
      detail: `Writing ${files.length} files`,
      value: 0.92,
    });
    await mkdir(outputDirectory, { recursive: true });
    // Goes by the plan's list, so the intermediate recording stays in staging. Where the file
    // system can't clone, the flag falls back to an ordinary copy.
    for (const file of files) {
      await copyFile(join(staging, file), join(outputDirectory, file), constants.COPYFILE_FICLONE);
    }
    report({ label: 'Export complete', value: 1 });
  });
  return { outputDirectory, files };
}

/** Names everything that the export will write, and fails where it may not. */
export function planDeliverables(target: ExportTarget) {
  const id = target.id.trim();
  // Dots and slashes are refused, so joining the id to the parent gives a folder directly inside
  // it: `../up` fails. A leading hyphen fails too.
  if (!/^[A-Za-z0-9][A-Za-z0-9_-]*$/.test(id)) {
    throw new Error('The export id is not a safe folder name.');
  }
  const outputDirectory = join(target.parentDirectory, id);
  const names = deliverableNames(id, target.sourceVideoName);
  const selected = optionalOutputs.filter((output) => target.outputs[output]);
  // The package is written whatever is selected. With metadata and GIF chosen, the list is
  // package, metadata, GIF, whatever the key order in the request.
  const files = [names.filter, ...selected.map((output) => names[output])];
  if (!target.overwrite) requireFree(outputDirectory, files);
  return { id, outputDirectory, names, files };
}

function requireSources({ outputs, posterPng, masterWebm }: Deliverables): void {
  if (outputs.png && !posterPng?.length) {
    throw new Error('The rendered preview poster is missing.');
  }
  // All previews are made from the one recording, so a single selected preview is enough to
  // require it.
  if (previewEncodings.some(({ output }) => outputs[output]) && !masterWebm?.length) {
    throw new Error('The rendered preview recording is missing.');
  }
}

function requireFree(folder: string, files: readonly string[]): void {
  // Collects every taken name first, so that one message can list them all.
  const taken = files.filter((file) => existsSync(join(folder, file)));
  if (taken.length) {
    throw new Error(
      `Already exists: ${taken.join(', ')}. ` +
        'Turn on Replace existing files or choose another location.',
    );
  }
}

async function writeGivenFiles(
  { filter, metadata, posterPng, outputs }: Deliverables,
  names: DeliverableNames,
  staging: string,
): Promise<void> {
  // Node writes the parts one after another, so they needn't be joined in memory.
  await writeFile(join(staging, names.filter), filter);
  if (outputs.metadata) await writeFile(join(staging, names.metadata), metadata);
  if (outputs.png && posterPng) await writeFile(join(staging, names.png), posterPng);
}

async function encodePreviews(
  { masterWebm, outputs, durationSeconds }: Deliverables,
  names: DeliverableNames,
  staging: string,
  report: ReportProgress,
): Promise<void> {
  const encodings = previewEncodings.filter(({ output }) => outputs[output]);
  // Without previews the recording isn't needed and isn't even written.
  if (!encodings.length || !masterWebm) return;
  const master = join(staging, 'preview-master.webm');
  await writeFile(master, withFrameDuration(masterWebm));
  for (const [index, { output, label, settings }] of encodings.entries()) {
    const detail = `${index + 1} of ${encodings.length}`;
    // Gives each encoding an equal share of the span from 0.16 to 0.88. Halfway through the second
    // of three, the value is 0.16 + 0.72 * 1.5 / 3 = 0.52.
    const reportFraction = (fraction: number) =>
      report({ label, detail, value: 0.16 + (0.72 * (index + fraction)) / encodings.length });
    reportFraction(0);
    const job = ['-i', master, ...settings, join(staging, names[output])];
    await runFfmpeg(job, durationSeconds, reportFraction);
  }
}
