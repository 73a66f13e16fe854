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
 * are the same objects as before, so that a view can redraw the others only.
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
  const known = new Map(before.map((row) => [row.id, row]));
  return after.map((row) => {
    const old = known.get(row.id);
    return old && isSame(old, row) ? old : row;
  });
}

/** Rows are small plain records. */
function isSame(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (typeof a !== 'object' || typeof b !== 'object' || !a || !b) return false;
  const names = Object.keys(a);
  return (
    names.length === Object.keys(b).length &&
    names.every((name) => isSame(a[name as keyof typeof a], b[name as keyof typeof b]))
  );
}
