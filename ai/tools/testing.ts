/*
 * Lets tests run tools by name against the real project store. startEditing comes first, since
 * openManifest needs an open project; call then runs a tool, and openManifest shows what it
 * changed.
 */
import type { JsonObject } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import type { ProjectAsset, ProjectAssetType } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import { AppSurfaceStore } from '../../workbench/appSurface';
import type { ToolName } from './catalogue';
import { executeTool } from './executeTool';

export const call = (name: ToolName, args: JsonObject = {}) => executeTool({ id: '1', name, args });

export const openManifest = (): FilterManifest => useProjectStore.getState().project!.manifest;

/** Shows the editor with a new filter, changed as given. */
export function startEditing(
  manifest: Partial<FilterManifest> = {},
  assets: readonly ProjectAsset[] = [],
): void {
  AppSurfaceStore.getState().setSurface('editor');
  // The new project must exist before openManifest can read it. Given members replace whole
  // top-level ones, and the dirty flag is cleared last so that a test starts from false.
  const { createNewProject, updateContents, setDirty } = useProjectStore.getState();
  createNewProject('Test');
  updateContents({ manifest: { ...openManifest(), ...manifest }, assets });
  setDirty(false);
}

/**
 * The id comes from the file name alone: "a/hat.png" and "b/hat.png" both get "id of hat.png".
 */
export function file(path: string, type: ProjectAssetType, text = ''): ProjectAsset {
  const name = path.slice(path.lastIndexOf('/') + 1);
  const data = new TextEncoder().encode(text);
  return { id: `id of ${name}`, type, name, originalPath: path, data, metadata: {} };
}
