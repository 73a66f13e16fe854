import { pluralize } from '../../base/pluralize';
import type { FilterManifest } from '../../document/filterManifest';
import { runtimeDelay } from '../../document/manifest/frameHistory';
import type { HistorySettings } from './shaderDraft';

export const historyDelayMin = 1;
export const historyDelayMax = 30;

export const defaultHistorySettings: HistorySettings = { delayFrames: 6 };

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

export function clampHistoryDelay(frames: number): number {
  return Math.min(Math.max(Math.round(frames), historyDelayMin), historyDelayMax);
}

export function framesText({ delayFrames }: HistorySettings): string {
  return pluralize(delayFrames, 'frame');
}

export function historySerializedText({ delayFrames }: HistorySettings): string {
  return `serialized as frameDelayCount: ${delayFrames}`;
}
