import { useEffect } from 'react';
import { openingOf } from '../../document/session/openProject';
import { currentLayerStack } from '../../document/stack/currentLayerStack';
import { useProjectStore } from '../../document/store/projectStore';
import { isKeptBeauty } from '../../face/beauty/beautySelection';
import { useShellUi } from '../../workbench/shellUi';

/** A drag should not pay for looking through all layers. */
const settleMs = 150;

/**
 * Ids such as "media_0" repeat between filters: a selection ends with its layer and its project. The
 * file that was chosen with it must not bring up an earlier layer.
 */
export function useSelectionUpkeep(): void {
  useEffect(() => {
    let timer: ReturnType<typeof setTimeout> | undefined;
    const stop = useProjectStore.subscribe(({ project }, before) => {
      if (project === before.project) return;
      const { selection, select } = useShellUi.getState();
      clearTimeout(timer);
      if (!selection) return;
      if (openingOf(project) !== openingOf(before.project)) select(null);
      else timer = setTimeout(dropLostSelection, settleMs);
    });
    const forgetFile = useShellUi.subscribe(({ selection }, before) => {
      if (selection?.id !== before.selection?.id) useProjectStore.getState().selectAsset(null);
    });
    return () => {
      stop();
      forgetFile();
      clearTimeout(timer);
    };
  }, []);
}

function dropLostSelection(): void {
  const { selection, select } = useShellUi.getState();
  const { project } = useProjectStore.getState();
  if (!selection || !project || isKeptBeauty(selection.id)) return;
  const rows = currentLayerStack(project.manifest, project.assets);
  if (!rows.some(({ id }) => id === selection.id)) select(null);
}
