import type { FilterManifest } from '../../../document/filterManifest';
import { beautyFromManifest } from '../../../face/beauty/beautySettings';
import { BEAUTY_AXES } from './beautyAxes';

/** The skin values of the filter, 0 for each that it doesn't set. */
export function skinValues({ metadata }: FilterManifest) {
  const { skin } = beautyFromManifest(metadata?.beauty);
  return Object.fromEntries(BEAUTY_AXES.map((axis) => [axis, skin[axis]])) as Record<
    (typeof BEAUTY_AXES)[number],
    number
  >;
}
