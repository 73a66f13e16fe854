import type { FilterManifest } from '../filterManifest';
import type { ProjectAsset } from '../projectRecord';
import { buildLayerStack } from './layerStack';
import type { LayerStackRow } from './layerStackRow';

interface BuiltStack {
  readonly manifest: FilterManifest;
  readonly assets: readonly ProjectAsset[];
  readonly rows: readonly LayerStackRow[];
}

let latest: BuiltStack | undefined;

/**
 * The open filter's layer stack, built once for all panels that show it. Rows that an edit left alone
 * are the same objects as before, and the very same list comes back when it changed none of them.
 */
export function currentLayerStack(
  manifest: FilterManifest,
  assets: readonly ProjectAsset[],
): readonly LayerStackRow[] {
  if (latest?.manifest === manifest && latest.assets === assets) return latest.rows;
  const rows = keepUnchanged(latest?.rows ?? [], buildLayerStack(manifest, assets));
  latest = { manifest, assets, rows };
  return rows;
}

function keepUnchanged(
  before: readonly LayerStackRow[],
  after: readonly LayerStackRow[],
): readonly LayerStackRow[] {
  let known: Map<string, LayerStackRow> | undefined;
  const findOld = ({ id }: LayerStackRow, place: number) => {
    if (before[place]?.id === id) return before[place];
    known ??= new Map(before.map((row) => [row.id, row]));
    return known.get(id);
  };
  const rows = after.map((row, place) => {
    const old = findOld(row, place);
    return old && isSame(old, row) ? old : row;
  });
  const isOld = rows.length === before.length && rows.every((row, place) => row === before[place]);
  return isOld ? before : rows;
}

/** Compared at every step of a drag: naming the members is much faster than walking over them. */
function isSame(a: LayerStackRow, b: LayerStackRow): boolean {
  return (
    a.title === b.title &&
    a.subtitle === b.subtitle &&
    a.enabled === b.enabled &&
    a.group === b.group &&
    a.kind === b.kind &&
    a.parentId === b.parentId &&
    a.depth === b.depth &&
    a.pipelinePhase === b.pipelinePhase &&
    a.childCount === b.childCount &&
    a.preview === b.preview &&
    isSameRecord(a.source, b.source) &&
    isSameRecord(a.reorder, b.reorder) &&
    isSameRecord(a.issues, b.issues)
  );
}

function isSameRecord(a: object, b: object): boolean {
  return a === b || JSON.stringify(a) === JSON.stringify(b);
}
