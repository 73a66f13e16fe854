/*
 * Brings the stored selection up to date with the project before asking stageToolAvailability
 * about it. The hook serves components; availableTools is a plain function that event handlers can
 * call with state they have just read.
 */
import { useShallow } from 'zustand/react/shallow';
import { ownMember } from '../../../base/json';
import { isHandAnchored } from '../../../document/manifest/anchors';
import type { ProjectRecord } from '../../../document/projectRecord';
import { currentLayerStack } from '../../../document/stack/currentLayerStack';
import { useProjectStore } from '../../../document/store/projectStore';
import { type ShellSelection, useShellUi } from '../../../workbench/shellUi';
import { type StageToolAvailability, stageToolAvailability } from './stageTools';

/** The tools for the selected layer as it is now; the selection says what it was like when chosen. */
export function availableTools(
  project: ProjectRecord | null,
  selection: ShellSelection | null,
): StageToolAvailability {
  // Without a project there is nothing to refresh from, so the selection is judged as it stands
  // and counts as visible.
  if (!project || !selection) return stageToolAvailability(selection);
  const { manifest, assets } = project;
  const entry = ownMember(manifest.assets, selection.technicalName);
  const wornOn = isHandAnchored(entry) ? 'hand' : 'face';
  const anchor = selection.kind === 'object' ? wornOn : selection.anchor;
  // Only an explicit false hides the layer; a selection with no matching row counts as shown.
  const row = currentLayerStack(manifest, assets).find(({ id }) => id === selection.id);
  return stageToolAvailability({ ...selection, anchor }, row?.enabled === false);
}

/**
 * availableTools builds a new object on each call. useShallow compares its fields, so project
 * changes that leave the tools alike cause no render.
 */
export function useToolAvailability(): StageToolAvailability {
  const selection = useShellUi((shell) => shell.selection);
  return useProjectStore(useShallow(({ project }) => availableTools(project, selection)));
}
