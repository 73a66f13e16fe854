/*
 * Mounts the hosted tools in a browser and drives them through the request stores, as other parts
 * of the editor do. The steps build on one another: each begins with the tool that the last one
 * left open.
 */
import { expect, test, vi } from 'vitest';
import { page } from 'vitest/browser';
import { registerSessionPart } from '../../document/session/sessionParts';
import { useProjectStore } from '../../document/store/projectStore';
import { useScriptEditorRequest } from '../../scripting/editor/scriptEditorRequest';
import { useShaderEditorRequests } from '../../shader/draft/shaderEditorRequests';
import { mount } from '../../ui/testing/mount';
import { lazyPanelModules } from '../../workbench/lazyPanels';
import { HostedTools } from './HostedTools';

const modules = lazyPanelModules as Record<string, () => Promise<object>>;
// The loader is replaced before mounting, so the host gets this small workspace instead of the
// real one.
modules.ShaderWorkspace = async () => ({
  default: ({ assetId }: { readonly assetId: string }) => <p>Shader {assetId}</p>,
});

test('one tool shows at a time, unsaved text is asked about, and a tool ends with its project', async () => {
  const { createNewProject } = useProjectStore.getState();
  createNewProject('one');
  mount(<HostedTools />);
  const { openEditor } = useShaderEditorRequests.getState();
  const code = page.getByRole('dialog', { name: 'Code editor' });
  openEditor('a');
  await expect.element(page.getByText('Shader a')).toBeVisible();

  // Registering a part that reports unsaved text is enough to make the host ask; the returned
  // function takes the part away again.
  const leave = registerSessionPart({
    revision: () => null,
    addTo: (contents) => contents,
    isUnsaved: () => true,
  });
  // Only the first question is answered with no, so the workspace must stay open.
  const confirm = vi.spyOn(window, 'confirm').mockReturnValueOnce(false);
  useScriptEditorRequest.setState({ openRequest: 1 });
  expect(confirm).toHaveBeenCalledOnce();
  await expect.element(page.getByText('Shader a')).toBeVisible();
  leave();

  useScriptEditorRequest.setState({ openRequest: 2 });
  await expect.element(code).toBeVisible();
  await expect.element(page.getByText('Shader a')).not.toBeInTheDocument();

  // The open script editor answers further requests itself, with a question of its own.
  const leaveScript = registerSessionPart({
    revision: () => null,
    addTo: (contents) => contents,
    isUnsaved: () => true,
  });
  useScriptEditorRequest.setState({ openRequest: 3 });
  // The count is still one, so the host asked nothing this time.
  expect(confirm).toHaveBeenCalledOnce();
  leaveScript();
  // A new project ends the open tool without anyone closing it.
  createNewProject('two');
  await expect.element(code).not.toBeInTheDocument();
});
