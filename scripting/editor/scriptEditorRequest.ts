import { create } from 'zustand';

interface ScriptEditorRequest {
  /** Grows with every request to show the script editor; 0 until the first. */
  readonly openRequest: number;
  /** The script to show; null for whichever it shows now. */
  readonly requestedAssetId: string | null;
  /** The line to put the cursor on; counts from 1. */
  readonly requestedLine?: number;
  openEditor(assetId?: string, line?: number): void;
}

/** Asks the shell for the script editor, from anywhere in the page. */
export const useScriptEditorRequest = create<ScriptEditorRequest>()((set) => ({
  openRequest: 0,
  requestedAssetId: null,
  openEditor: (requestedAssetId, requestedLine) =>
    set(({ openRequest }) => ({
      openRequest: openRequest + 1,
      requestedAssetId: requestedAssetId ?? null,
      requestedLine,
    })),
}));
