/*
 * Builds the row of a layer block from defaults read out of the manifest, then lays the caller's
 * look over them.
 */
import { asObject } from '../../../base/json';
import type { FilterManifest } from '../../filterManifest';
import type { LayerBlock } from '../../manifest/layerBlocks';
import { getAtPointer } from '../../manifest/pointer';
import { type LayerSource, type LayerStackRow, noIssues } from '../layerStackRow';

type Look = Pick<LayerStackRow, 'group' | 'subtitle' | 'kind' | 'reorder'> &
  Partial<LayerStackRow> &
  Pick<LayerSource, 'also'>;

/** The row of a layer that has a block of its own. */
export function blockRow(
  manifest: FilterManifest,
  { row, title, pointer }: LayerBlock,
  { also, ...look }: Look,
): LayerStackRow {
  // `look` is spread last, so a caller may replace `title`, `source`, `enabled` or `issues`. A
  // replaced `source` loses `also`, which goes only into the default one.
  return {
    id: row,
    depth: 0,
    title,
    source: { kind: pointer.startsWith('/metadata/') ? 'metadata' : 'block', path: pointer, also },
    enabled: asObject(getAtPointer(manifest, pointer)).enabled !== false,
    issues: noIssues,
    ...look,
  };
}
