import { asList, asObject } from '../base/json';
import type { FilterManifest } from '../document/filterManifest';
import { withPasses } from '../document/manifest/chainPasses';
import { passthroughPass } from '../document/manifest/defaultManifest';
import { mergeAtPointer } from '../document/manifest/pointer';
import type { ProjectRecord } from '../document/projectRecord';
import { buildLayerStack } from '../document/views/layerStack';
import { deleteAll, type LayerRemovalPlan } from './planLayerRemoval';

type Contents = Pick<ProjectRecord, 'manifest' | 'assets'>;

/** The filter after the planned removal. */
export function withoutLayer({ manifest, assets }: Contents, plan: LayerRemovalPlan): Contents {
  const removed = deleteAll(manifest, plan.pointers);
  return {
    manifest: tidy(manifest, removed),
    assets: assets.filter(({ id }) => !plan.assetIds.includes(id)),
  };
}

/** Puts right what no pointer can: an empty chain, a flag for tracking, names of rows that are gone. */
export function tidy(before: FilterManifest, after: FilterManifest): FilterManifest {
  let tidied = forgetNames(before, after);
  const hadPasses = asList(asObject(before.chain).passes).length > 0;
  if (hadPasses && asList(asObject(after.chain).passes).length === 0) {
    tidied = withPasses(tidied, [passthroughPass]);
  }
  const lostHair = before.metadata?.hair !== undefined && after.metadata?.hair === undefined;
  return lostHair
    ? mergeAtPointer(tidied, '/metadata', { hairSegmentationRequired: false })
    : tidied;
}

/** Ids are given anew: the next layer must not be born with the name of a removed one. */
function forgetNames(before: FilterManifest, after: FilterManifest): FilterManifest {
  const names = Object.entries(asObject(after.metadata?.studioLayerNames));
  if (names.length === 0) return after;
  const left = new Set(buildLayerStack(after).map(({ id }) => id));
  const gone = new Set(
    buildLayerStack(before)
      .map(({ id }) => id)
      .filter((id) => !left.has(id)),
  );
  const kept = names.filter(([id]) => !gone.has(id));
  if (kept.length === names.length) return after;
  const studioLayerNames = kept.length > 0 ? Object.fromEntries(kept) : undefined;
  return mergeAtPointer(after, '/metadata', { studioLayerNames });
}
