import type { ProjectAsset } from '../../document/projectRecord';
import { useScriptEditorRequest } from '../../scripting/editor/scriptEditorRequest';
import { loadAppPart } from '../../shell/app/appParts';
import { toast } from '../../ui/notices/toast';

/** Shows a script or a shader in its editor. */
export async function openFileEditor({ id, type }: ProjectAsset): Promise<void> {
  if (type === 'script') return useScriptEditorRequest.getState().openEditor(id);
  const requests = await loadAppPart('ShaderRequests');
  if (requests) requests.useShaderEditorRequests.getState().openEditor(id);
  else toast.info('The shader workspace is not here yet');
}
