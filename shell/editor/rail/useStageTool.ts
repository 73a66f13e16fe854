/*
 * Holds the chosen stage tool and moves the shell to where that tool can be used. Choosing a tool
 * stores it first, then either opens the pin field in the Inspector or switches the stage view.
 * The helpers read the stores at the moment of the choice, so the callback needs no dependencies
 * and keeps its identity between renders.
 */
import { useCallback, useState } from 'react';
import { joinPointer } from '../../../document/manifest/pointer';
import { currentLayerStack } from '../../../document/stack/currentLayerStack';
import { useProjectStore } from '../../../document/store/projectStore';
import { type StageView, useShellUi } from '../../../workbench/shellUi';
import type { StageTool } from './stageTools';
import { availableTools } from './toolAvailability';

/** The chosen tool. Choosing one leads to the place where it works. */
export function useStageTool() {
  const [tool, setTool] = useState<StageTool>('select');
  const chooseTool = useCallback((chosen: StageTool) => {
    setTool(chosen);
    // Pinning happens in the settings, so the stage view stays as it is.
    if (chosen === 'pin') return openPinField();
    const view = viewForTool(chosen);
    if (view) useShellUi.getState().setStageView(view);
  }, []);
  return [tool, chooseTool] as const;
}

const viewsToClickIn: ReadonlySet<StageView> = new Set(['scene', 'layout']);

function viewForTool(tool: StageTool): StageView | undefined {
  const { selection, stageView } = useShellUi.getState();
  const { project } = useProjectStore.getState();
  // The mask editor is opened by the rail, so this tool asks for no view.
  if (!project || tool === 'mask') return undefined;
  const { transformView } = availableTools(project, selection);
  if (tool !== 'select') return transformView;
  // Select stays put where things can already be clicked; from the preview or the performance
  // report it has to leave.
  if (viewsToClickIn.has(stageView)) return undefined;
  if (transformView) return transformView;
  const rows = currentLayerStack(project.manifest, project.assets);
  // With texts and pictures but no model, "layout" is the useful view; an empty stack gives
  // "scene".
  const hasOnlyPlaced =
    rows.some(({ id }) => id.startsWith('layer:')) && !rows.some(({ kind }) => kind === 'model');
  return hasOnlyPlaced ? 'layout' : 'scene';
}

/** The Inspector has the points of the face to choose from. */
function openPinField(): void {
  const { selection, select, setTab, setPanelOverlayOpen } = useShellUi.getState();
  if (!selection) return;
  // Selects the same layer again with a detail pointing at its faceAnchor, before the tab and
  // overlay are brought forward.
  select({ ...selection, detail: joinPointer('/assets', selection.technicalName, 'faceAnchor') });
  setTab('layers');
  // In a narrow window the settings are folded away.
  setPanelOverlayOpen(true);
}
