/*
 * Turns media layers into rows for the two sides of the 3D stage, the last in the manifest first.
 * Both exported functions go through `mediaRows`, which takes a row from the module's weak cache
 * when the inputs it was made from are unchanged and builds it otherwise.
 */
import { ownMember, stringOr } from '../../../base/json';
import { humanizeId } from '../humanizeId';
import { error, type LayerStackRow, noIssues, type ReorderRule } from '../layerStackRow';
import { type IndexedLayer, layerId, type StackParts } from './stackParts';

const mediaOrder: ReorderRule = { kind: 'mediaOrder' };

export function mediaRowsAfter3D(parts: StackParts): LayerStackRow[] {
  return mediaRows(parts, 'after3D');
}

export function mediaRowsBefore3D(parts: StackParts): LayerStackRow[] {
  return mediaRows(parts, 'before3D');
}

function mediaRows(parts: StackParts, phase: 'before3D' | 'after3D'): LayerStackRow[] {
  // A layer is before 3D only when its stage says exactly that; a missing or unknown stage counts
  // as after 3D. `filter` returns a new array, so `reverse` leaves `parts.media` in manifest
  // order.
  return parts.media
    .filter(({ layer }) => (layer.stage === 'before3D') === (phase === 'before3D'))
    .reverse()
    .map((media) => knownRow(parts, media) ?? mediaRow(parts, media, phase));
}

interface KnownRow {
  readonly assets: unknown;
  readonly index: number;
  readonly row: LayerStackRow;
}

/** Edits leave the other layers' objects as they are, so a drag among hundreds makes one row anew. */
const knownRows = new WeakMap<object, KnownRow>();

/**
 * A row depends on the layer object, the assets and the index, so all three must match. The phase
 * needs no check, as it follows from the layer. This works only while layers and assets are
 * replaced on edit, never changed in place.
 */
function knownRow({ manifest }: StackParts, { layer, index }: IndexedLayer) {
  const known = knownRows.get(layer);
  return known?.assets === manifest.assets && known?.index === index ? known?.row : undefined;
}

function mediaRow(
  parts: StackParts,
  media: IndexedLayer,
  phase: 'before3D' | 'after3D',
): LayerStackRow {
  const { layer, index } = media;
  const id = layerId(media, 'media_');
  const source = stringOr(layer.source);
  const entry = ownMember(parts.manifest.assets, source);
  const what = ownMember(entry, 'type') === 'sequence' ? 'Animated media' : 'Image';
  const where = layer.attachment === 'face' ? 'follows the face' : 'fixed in frame';
  const row: LayerStackRow = {
    id: `layer:${id}`,
    group: phase === 'after3D' ? 'over-everything' : 'camera-picture',
    depth: 0,
    title: stringOr(layer.name) || humanizeId(id),
    subtitle: `${what} · ${where}`,
    kind: 'overlay',
    pipelinePhase: phase,
    source: { kind: 'layer', path: `/layers/${index}`, ref: id },
    reorder: mediaOrder,
    enabled: layer.enabled !== false,
    issues:
      source !== '' && entry !== undefined
        ? noIssues
        : [error(source === '' ? 'No media source selected' : `No asset named ${source}`)],
  };
  // The index is stored because the path, and the id of a layer without one, contain it.
  knownRows.set(layer, { assets: parts.manifest.assets, index, row });
  return row;
}
