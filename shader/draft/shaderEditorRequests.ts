import { create } from 'zustand';
import type { ShaderPlacement } from './shaderDraft';

export interface ShaderEditorRequests {
  /** Grows with every request to show the shader workspace; 0 until the first. */
  readonly openRequest: number;
  readonly requestedAssetId: string | null;
  /** Grows with every request for a new shader. */
  readonly wizardRequest: number;
  /** Where the new shader has to run; null when the author is to choose. */
  readonly requestedAttach: ShaderPlacement | null;
  readonly requestedStarterId: string | null;
  openEditor(assetId: string): void;
  openWizard(attach?: ShaderPlacement, starterId?: string): void;
}

/** Asks the shell for the shader workspace or the wizard, from anywhere in the page. */
export const useShaderEditorRequests = create<ShaderEditorRequests>()((set) => ({
  openRequest: 0,
  requestedAssetId: null,
  wizardRequest: 0,
  requestedAttach: null,
  requestedStarterId: null,
  openEditor: (requestedAssetId) =>
    set(({ openRequest }) => ({ openRequest: openRequest + 1, requestedAssetId })),
  openWizard: (attach, starterId) =>
    set(({ wizardRequest }) => ({
      wizardRequest: wizardRequest + 1,
      requestedAttach: attach ?? null,
      requestedStarterId: starterId ?? null,
    })),
}));
