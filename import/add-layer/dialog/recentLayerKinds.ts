/*
 * Keeps the last chosen kinds in stored JSON, checking them against the catalogue on reading.
 */
import { asList } from '../../../base/json';
import { readStoredJson, writeStoredJson } from '../../../ui/storedJson';
import { type CatalogueKindId, layerKinds } from '../layerKinds';

const storageKey = 'kelvra.studio.addLayer.recent';
export const recentLayerKindLimit = 2;

/** The kinds that the author chose last, the latest first. */
export function readRecentLayerKinds(): CatalogueKindId[] {
  const known = layerKinds.map(({ id }) => id);
  const stored = asList(readStoredJson(storageKey)).filter((id): id is CatalogueKindId =>
    known.includes(id as CatalogueKindId),
  );
  // Duplicates go before the cut, so that they use up no place: lut, lut, hair gives lut, hair.
  return [...new Set(stored)].slice(0, recentLayerKindLimit);
}

export function writeRecentLayerKinds(kinds: readonly CatalogueKindId[]): void {
  writeStoredJson(storageKey, kinds);
}

export function withRecentKind(
  kinds: readonly CatalogueKindId[],
  latest: CatalogueKindId,
): CatalogueKindId[] {
  // With lut, text stored, choosing text gives text, lut; choosing hair gives hair, lut.
  return [latest, ...kinds.filter((kind) => kind !== latest)].slice(0, recentLayerKindLimit);
}
