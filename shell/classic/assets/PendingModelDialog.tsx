import { openingOf } from '../../../document/session/openProject';
import { useProjectStore } from '../../../document/store/projectStore';
import { ClassicModelImportDialog } from './ClassicModelImportDialog';
import { confirmModelImport, dropPendingModel, usePendingModels } from './importAsset';

/** Asks what to keep of each model, one after another. */
export function PendingModelDialog() {
  const opening = useProjectStore(({ project }) => openingOf(project));
  const model = usePendingModels(({ models }) => models.find((one) => one.opening === opening));
  if (!model) return null;
  const { fileName, inspection } = model;
  return (
    <ClassicModelImportDialog
      // Each model starts with all of its options ticked.
      key={model.id}
      open
      fileName={fileName}
      inspection={inspection}
      onCancel={() => dropPendingModel(model)}
      onConfirm={(choices) => confirmModelImport(model, choices)}
    />
  );
}
