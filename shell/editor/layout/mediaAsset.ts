/*
 * Resolves a media layer's source to a project asset: the source's manifest entry goes to both
 * lookups, and the packaged sequence counts only when the first lookup finds nothing.
 */
import { ownMember } from '../../../base/json';
import type {
  FilterManifest,
  ManifestAssetEntry,
  MediaLayer,
} from '../../../document/filterManifest';
import type { ProjectAsset } from '../../../document/projectRecord';
import { findMediaSourceAsset, findPackagedSequence } from '../../store/projectAssetLookup';

/** The picture or sequence that a media layer shows. */
export function mediaAsset(
  { source = '' }: MediaLayer,
  entries: FilterManifest['assets'],
  assets: readonly ProjectAsset[],
): ProjectAsset | undefined {
  const entry = ownMember(entries, source) as ManifestAssetEntry | undefined;
  return findMediaSourceAsset(source, entry, assets) ?? findPackagedSequence(entry, assets);
}
