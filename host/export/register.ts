/*
 * Connects the page's export calls to the code that plans and writes the files, and sends progress
 * back to the page that asked.
 */
import { asBytes, asOptionalBytes } from '../bytes';
import { takeFileParts } from '../files/incomingParts';
import { handle, sendTo } from '../ipc';
import { planDeliverables, writeDeliverables } from './writeDeliverables';

export function registerExportHandlers(): void {
  // The plan itself is dropped; the call matters for the errors it throws, and it writes nothing.
  handle('export:checkTarget', (_event, target) => {
    planDeliverables(target);
  });
  // `jobId` and the value held within 0 to 1 come after the spread, so they win over its fields.
  handle('export:writeDeliverables', (event, request) =>
    writeDeliverables(
      {
        ...request,
        filter: takeFileParts(event.sender, request.filterPartsId, asBytes(request.filter)),
        masterWebm: asOptionalBytes(request.masterWebm),
        posterPng: asOptionalBytes(request.posterPng),
      },
      (progress) =>
        sendTo(event.sender, 'export:progress', {
          ...progress,
          jobId: request.jobId,
          value: Math.min(1, Math.max(0, progress.value)),
        }),
    ),
  );
}
