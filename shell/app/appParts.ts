/*
 * Describes the modules that the app root fetches by name at run time, and gives them one typed
 * loader. A key of `AppParts` is both the name to load and the way to the type of its exports, so
 * `loadAppPart('DropImport')` gives a module with `importDroppedFiles`. The compiler takes that
 * type on trust from this table, so an export that changes in its module has to change here as
 * well.
 */
import type { ComponentType } from 'react';
import type { ProjectRecord } from '../../document/projectRecord';
import type { LayerKindId } from '../../import/add-layer/layerKinds';
import type { BlendshapeClip } from '../../scene/panels/blendshapes/blendshapeClip';
import type { ShaderPlacement } from '../../shader/draft/shaderDraft';
import type { ShaderEditorRequests } from '../../shader/draft/shaderEditorRequests';
import type { ReadableStore } from '../editor/places';
import { loadPanelModule } from '../store/lazyPanels';
import type { AddLayerStep } from '../store/shellUi';

/**
 * What the app root hosts for other parts of the editor. Each is a module of "src/panels" under the
 * name given here, which merely re-exports these from where the part lives.
 */
export interface AppParts {
  AddLayer: AddLayerPart;
  /** The dialogs that imports wait for. */
  ImportDialogs: { readonly default: ComponentType };
  DropImport: { importDroppedFiles(files: readonly File[]): Promise<unknown> };
  /**
   * Exports a store and no component, so unlike the entries with a `default` it cannot be handed
   * to React's `lazy`.
   */
  ShaderRequests: {
    readonly useShaderEditorRequests: ReadableStore<ShaderEditorRequests>;
  };
  ShaderWizard: { readonly default: ComponentType<ShaderWizardProps> };
  ShaderWorkspace: { readonly default: ComponentType<ShaderWorkspaceProps> };
  ScriptRequests: {
    readonly useScriptEditorRequest: ReadableStore<{ readonly openRequest: number }>;
  };
  ScriptEditorPanel: { readonly default: ComponentType };
  LivePreview: LivePreviewPart;
  FaceMaskEditorHost: { readonly default: ComponentType };
  Reshape2dEditorHost: { readonly default: ComponentType };
  BlendshapeClips: {
    readonly useBlendshapeClipStore: ReadableStore<{
      setClip(clip: BlendshapeClip): void;
    }>;
  };
  ExportPerformanceCard: {
    readonly default: ComponentType<{ readonly project: ProjectRecord; readonly stats: unknown }>;
  };
  /** Draws nothing; answers a local agent's tool calls while it is mounted. */
  AgentTools: { readonly default: ComponentType };
}

export interface AddLayerPart {
  readonly AddLayerDialog: ComponentType<{
    readonly initialStep: AddLayerStep;
    readonly onClose: () => void;
    readonly onChoose: (kind: LayerKindId) => void;
  }>;
  runAddLayer(
    kind: LayerKindId,
    file?: { readonly fileName: string; readonly data: Uint8Array },
  ): Promise<AddLayerResult>;
}

/**
 * Check `next` before reading more: only "shader" brings the fields of a request, and they lie
 * beside it, as in `{ next: 'shader', starterId: 'x' }`. All of them are optional, so `{ next:
 * 'shader' }` alone is complete.
 */
export type AddLayerResult =
  { readonly next: 'none' | 'object-step' } | ({ readonly next: 'shader' } & ShaderWizardRequest);

export interface ShaderWizardRequest {
  readonly attach?: ShaderPlacement;
  readonly starterId?: string;
  readonly seedAssetId?: string;
}

/**
 * `attach` and `starterId` of a request carry other names here. Spreading a request into these
 * props would lose both, and as they are optional the compiler would not complain.
 */
export interface ShaderWizardProps {
  readonly lockedAttach?: ShaderPlacement;
  readonly lockedStarterId?: string;
  readonly seedAssetId?: string;
  readonly onCreated: (created: { readonly assetId: string }) => void;
  readonly onClose: () => void;
}

export interface ShaderWorkspaceProps {
  readonly assetId: string;
  readonly onClose: () => void;
  readonly onOpenWizard: () => void;
}

export interface LivePreviewPart {
  readonly LivePreviewPanel: ComponentType<{ readonly onClose: () => void }>;
  attachLivePreview(): () => void;
  runToAllDestinations(): Promise<unknown>;
}

/** Loads one of these parts; undefined while nobody has written it. */
export const loadAppPart = <Name extends keyof AppParts>(name: Name) =>
  loadPanelModule<AppParts[Name]>(name);
