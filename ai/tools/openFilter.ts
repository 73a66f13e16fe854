import { asList, asObject, stringOr } from '../../base/json';
import type { AiToolResult } from '../../bridge/aiRecords';
import type { ProjectRecord } from '../../document/projectRecord';
import { currentOpening, otherProjectOpen } from '../../document/session/openProject';
import { useProjectStore } from '../../document/store/projectStore';
import { assetNameOf } from './assetNames';

/** The project as it is now: after every wait another one may be open. */
export const openProject = (): ProjectRecord | null => useProjectStore.getState().project;

let openedByTool: string | null = null;

/** Tells a tool's own opening of a filter from one by the author. */
export function noteOpening(): void {
  openedByTool = currentOpening();
}

export const isOpenedByTool = () => openedByTool !== null && openedByTool === currentOpening();

export const noProject: AiToolResult = { error: 'No project is open.' };
export const noProjectYet: AiToolResult = {
  error: 'No project is open. Call new_project or open_template first.',
};

/** For a tool that waited, and must not write into what was opened meanwhile. */
export const otherProject: AiToolResult = { error: otherProjectOpen };

/** The asset that the model means by the id that the tools gave it, or by the asset's own. */
export function projectAssetIdFor(id: string): string | undefined {
  if (id === '') return undefined;
  return openProject()?.assets.find((each) => each.id === id || each.manifestKey === id)?.id;
}

/** Refuses what may mean the wrong one: files come in under names that a shader pass has already. */
export function whyAmbiguous(id: string): string | undefined {
  const assetId = projectAssetIdFor(id);
  return assetId === undefined || assetId === id || !chainPassIds().includes(id)
    ? undefined
    : `Both a file and a shader pass are called "${id}". Pass "${assetId}" for the file or "pass:${id}" for the shader pass.`;
}

export function chainPassIds(): string[] {
  return asList(openProject()?.manifest.chain?.passes).map((pass) => stringOr(asObject(pass).id));
}

export function layerAndAssetIds(): string[] {
  const project = openProject();
  if (!project) return [];
  const { manifest, assets } = project;
  const layers = asList(manifest.layers).map((layer) => stringOr(asObject(layer).id));
  return [...new Set([...layers, ...assets.map((asset) => assetNameOf(manifest, asset))])];
}
