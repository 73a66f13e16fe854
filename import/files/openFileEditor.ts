import type { ProjectAsset } from '../../document/projectRecord';
import { useScriptEditorRequest } from '../../scripting/editor/scriptEditorRequest';
import { useShaderEditorRequests } from '../../shader/draft/shaderEditorRequests';

/** Shows a script or a shader in its editor. */
export function openFileEditor({ id, type }: ProjectAsset): void {
  const requests = type === 'script' ? useScriptEditorRequest : useShaderEditorRequests;
  requests.getState().openEditor(id);
}
