import { isObject } from '../../base/json';
import type { FilterManifest } from '../filterManifest';
import type { ProjectAsset } from '../projectRecord';
import { authorTitle } from './authorTitle';
import type { LayerStackRow } from './layerStackRow';
import { backgroundRow } from './rows/backgroundRow';
import { artworkRows, beautyRow, faceReshapeRow } from './rows/beautyRows';
import { cameraRow, gameRow, lutBlockRow } from './rows/engineRows';
import { mediaRowsAfter3D, mediaRowsBefore3D } from './rows/mediaRows';
import { modelRows } from './rows/modelRows';
import { passRowsAfter3D, passRowsBefore3D } from './rows/passRows';
import { soundRows } from './rows/soundRows';
import { readStackParts, type StackParts } from './rows/stackParts';
import { textRows } from './rows/textRows';
import { faceMaskRow, hairRow, handSurfaceRow, liveFacePatchesRow } from './rows/trackedRows';

export type { LayerStackRow } from './layerStackRow';

/** The engine's pipeline, from what it draws last down to the camera picture. */
const pipeline: readonly ((parts: StackParts) => LayerStackRow[])[] = [
  textRows,
  gameRow,
  mediaRowsAfter3D,
  passRowsAfter3D,
  liveFacePatchesRow,
  modelRows,
  handSurfaceRow,
  faceMaskRow,
  hairRow,
  artworkRows,
  beautyRow,
  faceReshapeRow,
  mediaRowsBefore3D,
  passRowsBefore3D,
  lutBlockRow,
  backgroundRow,
  soundRows,
  cameraRow,
];

/** Everything that a filter shows and plays, top first. */
export function buildLayerStack(
  manifest: FilterManifest,
  projectAssets: readonly ProjectAsset[] = [],
): LayerStackRow[] {
  const parts = readStackParts(manifest, projectAssets);
  const stages = pipeline.map((rowsOf) => rowsOf(parts));
  // Many times faster than flatMap on long lists.
  const rows = withUniqueIds(([] as LayerStackRow[]).concat(...stages));
  if (!isObject(parts.metadata.studioLayerNames)) return rows;
  return rows.map((row) => {
    const title = authorTitle(manifest, row.id);
    return title ? { ...row, title } : row;
  });
}

/** Gives the later rows of one id "#1", "#2" and so on. */
function withUniqueIds(rows: LayerStackRow[]): LayerStackRow[] {
  if (new Set(rows.map(({ id }) => id)).size === rows.length) return rows;
  const repeats = new Map<string, number>();
  return rows.map((row) => {
    let id = row.id;
    let count = repeats.get(id) ?? 0;
    // A layer may itself be called "a#1".
    while (repeats.has(id)) {
      count += 1;
      id = `${row.id}#${count}`;
    }
    repeats.set(row.id, count);
    if (id === row.id) return row;
    repeats.set(id, 0);
    return { ...row, id };
  });
}
