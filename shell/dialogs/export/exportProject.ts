/*
 * Builds the package of the open project, encrypts it, records the previews and passes everything
 * to the desktop host, which writes the files. The steps that can refuse quickly come first, so
 * that a broken manifest or an occupied folder ends the export before the slow recording. The
 * host's progress is mapped onto the last part of the bar. Listening to the host and pausing the
 * engine surround the write, and both are undone whether it succeeds or fails.
 */
import { slicesOfFile } from '../../../base/byteSlices';
import { hostBridge } from '../../../bridge/hostBridge';
import type { ExportDeliverablesResult } from '../../../bridge/hostRecords';
import { sendAhead } from '../../../bridge/writeLargeFile';
import { encryptKelvraFile } from '../../../document/package/kelvraCodec';
import { withPackageType } from '../../../document/package/packageType';
import type { PackageContents } from '../../../document/packageContents';
import type { ProjectRecord } from '../../../document/projectRecord';
import { currentOpening, openingOf, otherProjectOpen } from '../../../document/session/openProject';
import { useProjectStore } from '../../../document/store/projectStore';
import { pauseEngine } from '../../../engine/pauseEngine';
import { toast } from '../../../ui/notices/toast';
import { markChecklistStep } from '../../../workbench/firstFilterChecklist';
import { capturePreviews } from './capturePreviews';
import { exportMetadataJson } from './exportMetadata';
import type { ExportRequest } from './exportRequest';
import { reportFaults } from './reportFaults';

/** Different pictures a second, below which a clip is seen to jerk. */
const smoothRate = 12;

/** Where the host takes over on the way from 0 to 1. */
const hostStart = 0.58;

/** Writes the open filter and its previews into a folder. Failures carry a text for the author. */
export async function exportProject(request: ExportRequest): Promise<ExportDeliverablesResult> {
  const { metadata, outputs, onProgress } = request;
  const { parentDirectory, overwrite, sourceVideoName, durationSeconds } = request;
  // The early check and the final write share this object, so both judge the same folder, outputs
  // and overwrite choice.
  const target = { parentDirectory, id: metadata.id, outputs, overwrite, sourceVideoName };
  const host = hostBridge();
  const { project } = useProjectStore.getState();
  if (!host || !project) {
    throw new Error(
      'Studio needs the desktop app to export; the browser build cannot write to disk.',
    );
  }
  toast.clearErrors();
  onProgress({
    label: 'Building filter package',
    detail: 'Collecting layers and assets',
    value: 0.03,
  });
  // The package comes from the project as read above, not from whatever is open when the recording
  // ends.
  const contents = await buildContents(project);
  // Before the author has waited for the previews.
  await host.checkExportTarget(target);
  onProgress({ label: 'Encrypting filter package', value: 0.1 });
  const filter = await encryptKelvraFile(contents);
  // Without previews the check below is skipped: the package was already built from `project`, so
  // it doesn't matter what is open by then.
  const previews = await capturePreviews(request);
  // They show whatever is open.
  if (previews && currentOpening() !== openingOf(project)) throw new Error(otherProjectOpen);

  onProgress({ label: 'Preparing output files', value: hostStart });
  // The id is made here rather than by the host, so that the listener knows its job before the
  // write starts and misses no early event.
  const jobId = crypto.randomUUID();
  const stopListening = host.onExportProgress((event) => {
    if (event.jobId !== jobId) return;
    const { label, detail, value } = event;
    // Squeezes the host's 0 to 1 into what is left of the bar: 0 gives 0.58, 0.5 gives 0.79 and 1
    // gives 1.
    onProgress({ label, detail, value: hostStart + (1 - hostStart) * value });
  });
  // The encoders need the processor more than a preview behind the dialog.
  const resumePreview = await pauseEngine();
  try {
    // The package goes ahead in slices, and the request below carries what comes back from this
    // call in place of the file itself.
    const { end, partsId } = await sendAhead(host, slicesOfFile(filter));
    const result = await host.writeExportDeliverables({
      ...target,
      jobId,
      filter: end,
      filterPartsId: partsId,
      metadata: exportMetadataJson(metadata),
      masterWebm: previews?.webm,
      posterPng: previews?.png,
      durationSeconds,
    });
    // A missing rate counts as smooth, since 12 is not below 12; a measured 11 brings the notice.
    if (previews && (previews.picturesPerSecond ?? smoothRate) < smoothRate) {
      toast.info(
        'The preview clip jerks',
        'This computer is too slow to draw the filter smoothly. The filter itself is not affected.',
      );
    }
    markChecklistStep('exported');
    toast.success('Exported', result.outputDirectory);
    reportFaults('exported');
    return result;
  } finally {
    // Runs before the caller sees the result or the error, so no later event can move the bar of a
    // finished export.
    stopListening();
    await resumePreview();
  }
}

/**
 * Loads the package builder on demand. A refusal is thrown before any warning is shown, so the
 * author sees warnings only for a package that was accepted.
 */
async function buildContents({ manifest, assets }: ProjectRecord): Promise<PackageContents> {
  const { buildCheckedPackage } = await import('../../../document/package/packageBuildModule');
  const { contents, refusal, warnings } = buildCheckedPackage(withPackageType(manifest), assets);
  if (refusal) throw new Error(refusal);
  for (const { message } of warnings) toast.info('Worth knowing before you ship this', message);
  return contents;
}
