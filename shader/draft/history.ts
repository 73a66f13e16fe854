import { pluralize } from '../../base/pluralize';
import type { FilterManifest } from '../../document/filterManifest';
import type { HistoryPrefill, HistorySettings } from './shaderDraft';

export const historyDelayMin = 1;
export const historyDelayMax = 30;

export const defaultHistorySettings: HistorySettings = { delayFrames: 6, prefill: 'current' };

/** How far back the runtime looks in a filter that keeps a history and names no delay. */
const runtimeDelay = 15;

/** The delay that the manifest names. One holds for the whole filter. */
export function storedHistoryDelay({ metadata }: FilterManifest): number | undefined {
  const delay = metadata?.frameDelayCount;
  return typeof delay === 'number' && Number.isFinite(delay) ? delay : undefined;
}

/** How far back the filter's shaders look, or would once it keeps a history. */
export function historyDelay(manifest: FilterManifest): number {
  const unnamed =
    manifest.metadata?.temporalEffectsRequired === true
      ? runtimeDelay
      : defaultHistorySettings.delayFrames;
  return storedHistoryDelay(manifest) ?? unnamed;
}

/** What the delayed readers give before the history has filled. */
export const historyPrefillOptions: readonly {
  readonly value: HistoryPrefill;
  readonly label: string;
  readonly phrase: string;
}[] = [
  { value: 'current', label: 'Give the current frame', phrase: 'the current frame' },
  { value: 'black', label: 'Give transparent black', phrase: 'transparent black' },
  { value: 'first', label: 'Hold the first frame', phrase: 'the first frame it saw' },
];

export function prefillPhrase(prefill: HistoryPrefill): string {
  const option = historyPrefillOptions.find(({ value }) => value === prefill);
  return (option ?? historyPrefillOptions[0]!).phrase;
}

export function clampHistoryDelay(frames: number): number {
  return Math.min(Math.max(Math.round(frames), historyDelayMin), historyDelayMax);
}

export function framesText({ delayFrames }: Pick<HistorySettings, 'delayFrames'>): string {
  return pluralize(delayFrames, 'frame');
}

export function historySerializedText({ delayFrames, prefill }: HistorySettings): string {
  return `serialized as delayFrames: ${delayFrames}, prefill: ${prefill}`;
}
