/*
 * Hosts the tools that cover the window, the code editor, the shader workspace and the shader
 * wizard, together with dialogs and editors that manage themselves. Other parts of the program
 * don't render a tool; they raise a request in a store, and useRequests turns it into a call of
 * show. One state value holds the open tool, so showing another replaces it, after a question if
 * text is unsaved. Heavy parts come through useAppPart and are undefined until they have loaded,
 * so each is checked before it is drawn.
 */
import { useEffect, useState } from 'react';
import { openingOf } from '../../document/session/openProject';
import { isAnyEditorUnsaved } from '../../document/session/sessionParts';
import { useProjectStore } from '../../document/store/projectStore';
import type { LayerKindId } from '../../import/add-layer/layerKinds';
import { useScriptEditorRequest } from '../../scripting/editor/scriptEditorRequest';
import { installDefaultMaskContractProbe } from '../../shader/contract/maskContractSupport';
import type { ShaderPlacement } from '../../shader/draft/shaderDraft';
import { useShaderEditorRequests } from '../../shader/draft/shaderEditorRequests';
import { useShellUi } from '../../workbench/shellUi';
import { useAppPart } from '../../workbench/useAppPart';
import { LivePreviewDialog } from '../dialogs/LivePreviewDialog';
import { CodeEditorWindow } from './CodeEditorWindow';
import { useRequests } from './useRequests';

interface ShaderWizardRequest {
  readonly attach?: ShaderPlacement;
  readonly starterId?: string;
  readonly seedAssetId?: string;
}

/**
 * The workspace carries its request number because it serves as the component's key: opening the
 * same asset again makes a fresh workspace.
 */
type OpenTool =
  | { readonly kind: 'code' }
  | { readonly kind: 'workspace'; readonly assetId: string; readonly request: number }
  | { readonly kind: 'wizard'; readonly request: ShaderWizardRequest };

/** The tools that other parts of the editor open. One of them at most covers the window. */
export function HostedTools() {
  // A tool works on the project that it was opened in, and ends with it.
  const opening = useProjectStore(({ project }) => openingOf(project));
  const [latest, setLatest] = useState<{ tool: OpenTool; opening: string | null } | null>(null);
  // The tool is stored with the opening it belongs to and compared on each render. When the
  // project changes, the tool is gone in that same render, with no effect needed to clear it.
  const tool = latest?.opening === opening ? latest.tool : null;
  // Closes without a question, for the wizard; the workspace and the code editor close through
  // leave, which asks first.
  const close = () => setLatest(null);
  const leave = () => mayLeaveEditor() && close();
  const show = (next: OpenTool) => {
    // A refusal drops the request and leaves the present tool as it was.
    if (!mayLeaveEditor()) return;
    setLatest({ tool: next, opening });
  };

  useRequests(
    'script',
    useScriptEditorRequest,
    (requests) => requests.openRequest,
    // An open one shows the script itself, and asks about the text it would replace.
    () => tool?.kind !== 'code' && show({ kind: 'code' }),
  );
  useRequests(
    'shader',
    useShaderEditorRequests,
    (requests) => requests.openRequest,
    ({ requestedAssetId: assetId, openRequest: request }) =>
      assetId && show({ kind: 'workspace', assetId, request }),
  );
  // Shares its store with the request above but watches another counter, so opening an asset
  // doesn't raise the wizard.
  useRequests(
    'wizard',
    useShaderEditorRequests,
    (requests) => requests.wizardRequest,
    ({ requestedAttach, requestedStarterId }) => {
      // The store may hold null where the request type allows only a missing value.
      const attach = requestedAttach ?? undefined;
      const starterId = requestedStarterId ?? undefined;
      show({ kind: 'wizard', request: { attach, starterId } });
    },
  );
  const ImportDialogs = useAppPart('ImportDialogs')?.default;
  const AgentTools = useAppPart('AgentTools')?.default;
  useEffect(installDefaultMaskContractProbe, []);

  // The second argument ties the part to its tool, so the wizard and the workspace are asked for
  // only while they are wanted.
  const Wizard = useAppPart('ShaderWizard', tool?.kind === 'wizard')?.default;
  const Workspace = useAppPart('ShaderWorkspace', tool?.kind === 'workspace')?.default;
  // The wizard closes first. openEditor then raises a shader request, which comes back through the
  // hook above and shows the new file in the workspace.
  const openCreated = ({ assetId }: { readonly assetId: string }) => {
    close();
    const { setMode, setTab } = useShellUi.getState();
    setMode('everything');
    setTab('code');
    useShaderEditorRequests.getState().openEditor(assetId);
  };

  return (
    <>
      <AddLayer onShaderWanted={(request) => show({ kind: 'wizard', request })} />
      {tool?.kind === 'wizard' && Wizard && (
        <Wizard
          lockedAttach={tool.request.attach}
          lockedStarterId={tool.request.starterId}
          seedAssetId={tool.request.seedAssetId}
          onCreated={openCreated}
          onClose={close}
        />
      )}
      {tool?.kind === 'workspace' && Workspace && (
        <Workspace
          key={tool.request}
          assetId={tool.assetId}
          onClose={leave}
          onOpenWizard={() => useShaderEditorRequests.getState().openWizard()}
        />
      )}
      {tool?.kind === 'code' && <CodeEditorWindow onClose={leave} />}
      <LivePreviewSetup />
      <ProjectEditors />
      {ImportDialogs && <ImportDialogs />}
      {AgentTools && <AgentTools />}
    </>
  );
}

/**
 * Looks at every registered editor, not just the tool on show. With nothing unsaved it agrees at
 * once; otherwise the browser's dialog holds everything up until the user answers.
 */
function mayLeaveEditor(): boolean {
  return (
    !isAnyEditorUnsaved() ||
    window.confirm('Close this editor?\n\nIts text has unsaved changes. They will be lost.')
  );
}

function AddLayer({
  onShaderWanted,
}: {
  readonly onShaderWanted: (request: ShaderWizardRequest) => void;
}) {
  const isOpen = useShellUi((shell) => shell.addLayerOpen);
  const step = useShellUi((shell) => shell.addLayerStep);
  const part = useAppPart('AddLayer', isOpen);
  // Hooks must run in the same order on each render, so this return comes after them.
  if (!isOpen || !part) return null;
  const { AddLayerDialog, runAddLayer } = part;
  const { setAddLayerOpen } = useShellUi.getState();

  const add = async (kind: LayerKindId) => {
    // The dialog closes before the work starts, and the result decides what follows: a shader goes
    // on to the wizard with the result as its request, an object step opens the dialog again at
    // that step, and anything else ends here.
    setAddLayerOpen(false);
    const result = await runAddLayer(kind);
    if (result.next === 'shader') onShaderWanted(result);
    if (result.next === 'object-step') setAddLayerOpen(true, 'object');
  };
  return (
    <AddLayerDialog initialStep={step} onClose={() => setAddLayerOpen(false)} onChoose={add} />
  );
}

function LivePreviewSetup() {
  const isOpen = useShellUi((shell) => shell.livePreviewSetupOpen);
  // This part is asked for whether or not the dialog is open, as the preview has to be attached
  // without it; only the panel waits for the dialog.
  const part = useAppPart('LivePreview');
  const Panel = useAppPart('LivePreviewPanel', isOpen)?.default;
  // Runs again once the part has loaded. What attachLivePreview returns becomes the effect's
  // cleanup.
  useEffect(() => part?.attachLivePreview(), [part]);
  if (!isOpen || !Panel) return null;
  const close = () => useShellUi.getState().setLivePreviewSetupOpen(false);
  return (
    <LivePreviewDialog width={560} onClose={close}>
      <Panel onClose={close} />
    </LivePreviewDialog>
  );
}

/** Full-window editors that stay in place while a project is open, and show themselves. */
function ProjectEditors() {
  // Selecting a boolean instead of the project spares a redraw on each edit; only opening or
  // closing a project changes it.
  const isOpen = useProjectStore((store) => store.project !== null);
  const MaskHost = useAppPart('FaceMaskEditorHost', isOpen)?.default;
  const ReshapeHost = useAppPart('Reshape2dEditorHost', isOpen)?.default;
  if (!isOpen) return null;
  return (
    <>
      {MaskHost && <MaskHost />}
      {ReshapeHost && <ReshapeHost />}
    </>
  );
}
