import { asList, asObject, stringOr } from '../../base/json';
import type { AiToolResult } from '../../bridge/aiRecords';
import type { ProjectRecord } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';

/** The project as it is now: after every wait another one may be open. */
export const openProject = (): ProjectRecord | null => useProjectStore.getState().project;

export const noProject: AiToolResult = { error: 'No project is open.' };
export const noProjectYet: AiToolResult = {
  error: 'No project is open. Call new_project or open_template first.',
};

/** The asset that the model means by an id of `read_state`, or by the asset's own id. */
export function projectAssetIdFor(id: string): string | undefined {
  return openProject()?.assets.find((asset) => asset.id === id || asset.manifestKey === id)?.id;
}

export function chainPassIds(): string[] {
  return asList(openProject()?.manifest.chain?.passes).map((pass) => stringOr(asObject(pass).id));
}

export function layerAndAssetIds(): string[] {
  const project = openProject();
  if (!project) return [];
  const layers = asList(project.manifest.layers).map((layer) => stringOr(asObject(layer).id));
  const assets = project.assets.map(({ id, manifestKey }) => manifestKey || id);
  return [...new Set([...layers, ...assets])];
}
