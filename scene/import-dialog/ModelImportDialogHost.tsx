/*
 * Ties the store of import requests to the dialog: a waiting request opens it, and cancelling or
 * confirming resolves that request with null or with the chosen options.
 */
import { useEffect } from 'react';
import { useStore } from 'zustand';
import { attendModelImports, ModelImportRequests } from '../../import/assets/modelImportRequests';
import { ModelImportDialog } from './ModelImportDialog';

/** Shows the dialog whenever the import of a model waits for it. */
export function ModelImportDialogHost() {
  // Null while nothing waits, which closes the dialog and leaves it without data.
  const request = useStore(ModelImportRequests, (requests) => requests.request);
  useEffect(attendModelImports, []);
  return (
    <ModelImportDialog
      open={request !== null}
      fileName={request?.fileName ?? ''}
      data={request?.data}
      inspection={request?.inspection}
      onCancel={() => request?.resolve(null)}
      onConfirm={(options) => request?.resolve(options)}
    />
  );
}
