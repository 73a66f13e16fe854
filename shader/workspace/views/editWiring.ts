import type { ProjectAsset } from '../../../document/projectRecord';
import { editManifest } from '../../../document/store/editManifest';
import { useProjectStore } from '../../../document/store/projectStore';
import { importInputFile } from '../../draft/importInputFile';
import { findEditedShader } from '../editedShader';
import type { WiringEdit } from '../wiring';

/** Edits what the file reads, in the project as it is at this moment. */
export function editWiring(assetId: string, edit: WiringEdit): void {
  const shader = findEditedShader(useProjectStore.getState().project, assetId);
  if (shader) editManifest(() => edit(shader));
}

/** Lets the author pick a file, which joins the project and is connected at once. */
export async function importAndConnect(
  assetId: string,
  connect: (asset: ProjectAsset) => WiringEdit,
): Promise<void> {
  const imported = await importInputFile();
  if (imported) editWiring(assetId, connect(imported));
}
