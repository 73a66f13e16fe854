import { loadPanelModule } from './lazyPanels';

/**
 * What the shell needs of parts that are more than a panel. Each is a module of "src/panels" under the
 * name given here, which merely re-exports these from where the part lives.
 */
export interface AppParts {
  SceneView: typeof import('../src/panels/SceneView');
  FaceMask: typeof import('../src/panels/FaceMask');
  AddLayer: typeof import('../src/panels/AddLayer');
  /** The dialogs that imports wait for. */
  ImportDialogs: typeof import('../src/panels/ImportDialogs');
  DropImport: typeof import('../src/panels/DropImport');
  ShaderWizard: typeof import('../src/panels/ShaderWizard');
  ShaderWorkspace: typeof import('../src/panels/ShaderWorkspace');
  LivePreview: typeof import('../src/panels/LivePreview');
  LivePreviewPanel: typeof import('../src/panels/LivePreviewPanel');
  FaceMaskEditorHost: typeof import('../src/panels/FaceMaskEditorHost');
  Reshape2dEditorHost: typeof import('../src/panels/Reshape2dEditorHost');
  BlendshapeClips: typeof import('../src/panels/BlendshapeClips');
  ExportPerformanceCard: typeof import('../src/panels/ExportPerformanceCard');
  /** Draws nothing; answers a local agent's tool calls while it is mounted. */
  AgentTools: typeof import('../src/panels/AgentTools');
}

export const loadAppPart = <Name extends keyof AppParts>(name: Name) =>
  loadPanelModule<AppParts[Name]>(name);
