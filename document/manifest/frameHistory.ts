import { asList, asObject, clampFinite, finiteOr } from '../../base/json';
import type { FilterManifest } from '../filterManifest';

/** How far back the runtime looks in a filter that keeps a history and names no delay. */
export const runtimeDelay = 15;

/** How many pictures ago the filter's shaders look; 0 without a history. */
export function picturesLookedBack({ metadata }: FilterManifest): number {
  if (metadata?.temporalEffectsRequired !== true) return 0;
  return Math.round(clampFinite(finiteOr(metadata.frameDelayCount, runtimeDelay), 1, 60));
}

/** How many pictures a filter has to draw until it looks as it will: trails build up. */
export function picturesUntilSettled(manifest: FilterManifest): number {
  const inputs = asList(manifest.chain?.passes).flatMap((pass) => asList(asObject(pass).inputs));
  const feedsBack = inputs.some((input) => asObject(input).type === 'feedback');
  return Math.max(picturesLookedBack(manifest), feedsBack ? runtimeDelay : 0);
}
