import { currentLayerStack } from '../document/stack/currentLayerStack';
import { useShellUi } from './shellUi';
import { useOfShownProject } from './useShownProject';

/** The selected layer's name as it is now: it may have been renamed since it was selected. */
export function useSelectedName(): string | undefined {
  const selection = useShellUi((shell) => shell.selection);
  return useOfShownProject((project) => {
    if (!selection || !project) return selection?.name;
    const rows = currentLayerStack(project.manifest, project.assets);
    return rows.find(({ id }) => id === selection.id)?.title ?? selection.name;
  });
}
