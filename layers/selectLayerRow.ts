import { findProjectFile } from '../document/manifest/projectFiles';
import type { ProjectAsset } from '../document/projectRecord';
import { currentLayerStack } from '../document/stack/currentLayerStack';
import type { LayerStackRow } from '../document/stack/layerStackRow';
import { useProjectStore } from '../document/store/projectStore';
import { useShellUi } from '../workbench/shellUi';
import { toShellSelection } from './shellSelection';

/** Hands the row to the Inspector, the stage and its tools. Gives the file that it stands for. */
export function selectLayerRow(row: LayerStackRow): ProjectAsset | undefined {
  const { project, selectAsset } = useProjectStore.getState();
  if (!project) return undefined;
  useShellUi.getState().select(toShellSelection(row, project.manifest));
  const { kind, ref } = row.source;
  if (kind !== 'asset' || ref === undefined) return undefined;
  const file = findProjectFile(project.manifest, project.assets, ref);
  if (file) selectAsset(file.id);
  return file;
}

/** For what shows the project's files, such as the 3D view. */
export function selectLayerOfFile(assetId: string): void {
  const { project } = useProjectStore.getState();
  if (!project) return;
  const { manifest, assets } = project;
  const row = currentLayerStack(manifest, assets).find(
    ({ source: { kind, ref } }) =>
      kind === 'asset' &&
      ref !== undefined &&
      findProjectFile(manifest, assets, ref)?.id === assetId,
  );
  if (row) selectLayerRow(row);
}
