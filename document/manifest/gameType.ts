import { isObject, stringOr } from '../../base/json';
import type { FilterManifest } from '../filterManifest';
import { gameDefaults } from './defaultManifest';
import { merge } from './pointer';

/** A game runs a script. Packages from elsewhere may write the type in capitals. */
export function isGame({ type }: Pick<FilterManifest, 'type'>): boolean {
  return stringOr(type).trim().toLowerCase() === 'game';
}

/** The author's own choice of type; a game also gets what every game needs. */
export function withManifestType(manifest: FilterManifest, type: string): FilterManifest {
  const becomesGame = isGame({ type });
  const metadata = merge(manifest.metadata, {
    studioTypeAuto: undefined,
    ...(becomesGame && { faceTrackingRequired: true, blendshapesRequired: true }),
  });
  const game = becomesGame && !isObject(manifest.game) ? { game: gameDefaults } : {};
  return { ...manifest, type, metadata, ...game };
}
