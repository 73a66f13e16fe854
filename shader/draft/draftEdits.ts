import type { ProjectAsset } from '../../document/projectRecord';
import { faceMaskContract } from '../contract/faceMaskContract';
import { newInputSlot, renumberInputSlot } from './draftAssets';
import { resourceOfPlacement } from './resources';
import type { ShaderDraft, ShaderPlacement, ShaderResource } from './shaderDraft';

/** A change of the draft, worked out from its latest state. */
export type EditDraft = (change: (draft: ShaderDraft) => ShaderDraft) => void;

/** How many files a shader there can read. */
export function inputLimit(placement: ShaderPlacement): number {
  return placement === 'mask' ? faceMaskContract.shaderInputLimit : Number.POSITIVE_INFINITY;
}

/** Connects a file as the last input; one that is connected or has no room changes nothing. */
export function withInput(draft: ShaderDraft, asset: ProjectAsset | undefined): ShaderDraft {
  const { attach, inputs, resources } = draft;
  const isFull = inputs.length >= inputLimit(attach);
  if (!asset || isFull || inputs.some(({ assetId }) => assetId === asset.id)) return draft;
  const slot = newInputSlot(asset, inputs.length);
  const resource = slot.media === 'video' ? 'vid' : 'img';
  return { ...draft, inputs: [...inputs, slot], resources: { ...resources, [resource]: true } };
}

export function withoutInput(draft: ShaderDraft, id: string): ShaderDraft {
  const inputs = draft.inputs.filter((slot) => slot.id !== id);
  return { ...draft, inputs: inputs.map(renumberInputSlot) };
}

/** Swaps the input with its neighbour. */
export function withMovedInput(draft: ShaderDraft, id: string, by: 1 | -1): ShaderDraft {
  const place = draft.inputs.findIndex((slot) => slot.id === id);
  const [slot, neighbour] = [draft.inputs[place], draft.inputs[place + by]];
  if (!slot || !neighbour) return draft;
  const inputs = draft.inputs.with(place, neighbour).with(place + by, slot);
  return { ...draft, inputs: inputs.map(renumberInputSlot) };
}

/** What the place itself needs stays on. */
export function withResource(draft: ShaderDraft, key: ShaderResource, isOn: boolean): ShaderDraft {
  if (key === resourceOfPlacement(draft.attach)) return draft;
  return { ...draft, resources: { ...draft.resources, [key]: isOn } };
}
