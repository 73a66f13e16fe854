/*
 * Lets the import of a model wait for the answer of a dialog, or go on without one. The question
 * lies in a store until the dialog's host resolves it, with null for a cancel.
 */
import { createStore } from 'zustand/vanilla';
import type { ModelInspection } from '../../gltf/inspectGlbModel';
import {
  askInDialog,
  type DialogRequest,
  type DialogRequestStore,
  dialogRequestStore,
} from '../dialogRequest';

export interface ModelImportOptions {
  readonly convertVrmNames: boolean;
  readonly includeBlendshapes: boolean;
  readonly includeAnimation: boolean;
  readonly recenterOrigin: boolean;
}

export interface ModelImportRequest extends DialogRequest<ModelImportOptions> {
  readonly fileName: string;
  readonly data: Uint8Array;
  readonly inspection: ModelInspection;
}

/** What the model import dialog's host shows: `useStore(ModelImportRequests, …)`. */
export const ModelImportRequests = createStore<DialogRequestStore<ModelImportRequest>>()(
  dialogRequestStore(),
);

export const keepWholeModel: ModelImportOptions = {
  convertVrmNames: false,
  includeBlendshapes: true,
  includeAnimation: true,
  recenterOrigin: false,
};

/**
 * The number of hosts that are there now. It decides between asking and going on unasked.
 */
let attendants = 0;

/** For the effect of the dialog's host: while none is there, models come in whole and unasked. */
export function attendModelImports(): () => void {
  attendants += 1;
  return () => {
    attendants -= 1;
    // A question that nobody shows any more would never be answered, so the last host to leave
    // cancels it. Of two hosts, the first to go only lowers the count to 1.
    if (attendants === 0) ModelImportRequests.getState().request?.resolve(null);
  };
}

export async function requestModelImportOptions(
  fileName: string,
  data: Uint8Array,
  inspection: ModelInspection,
): Promise<ModelImportOptions | null> {
  if (attendants === 0) return keepWholeModel;
  return askInDialog(ModelImportRequests, { fileName, data, inspection });
}
