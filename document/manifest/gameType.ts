import { isObject } from '../../base/json';
import type { FilterManifest } from '../filterManifest';
import { gameDefaults } from './defaultManifest';
import { merge } from './pointer';

/** The author's own choice of type; a game also gets what every game needs. */
export function withManifestType(manifest: FilterManifest, type: string): FilterManifest {
  const isGame = type === 'game';
  const metadata = merge(manifest.metadata, {
    studioTypeAuto: undefined,
    ...(isGame && { faceTrackingRequired: true, blendshapesRequired: true }),
  });
  const game = isGame && !isObject(manifest.game) ? { game: gameDefaults } : {};
  return { ...manifest, type, metadata, ...game };
}
