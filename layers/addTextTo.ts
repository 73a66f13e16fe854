import type { LayerStackRow } from '../document/stack/layerStackRow';
import { useProjectStore } from '../document/store/projectStore';
import { loadAppPart } from '../workbench/appParts';
import { useShellUi } from '../workbench/shellUi';
import { toShellSelection } from './shellSelection';

/** Adds a text to the group that the row stands for, with a font where the filter has none. */
export async function addTextTo(group: LayerStackRow): Promise<void> {
  const { project } = useProjectStore.getState();
  if (!project) return;
  // A new text goes into the selected group.
  useShellUi.getState().select(toShellSelection(group, project.manifest));
  const { runAddLayer } = await loadAppPart('AddLayer');
  await runAddLayer('text');
}
