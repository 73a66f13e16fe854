import { asList, asObject, finiteOr, isObject, type JsonObject, ownMember } from '../../base/json';
import type { FilterManifest } from '../filterManifest';
import type { LayerStackRow, ReorderRule } from './layerStackRow';

/** Gives the manifest's changed members, or undefined when the order can't be written. */
type OrderWriter = (
  manifest: FilterManifest,
  topFirst: readonly LayerStackRow[],
) => Partial<FilterManifest> | undefined;

const writers: Readonly<Record<ReorderRule['kind'], OrderWriter>> = {
  fixed: () => undefined,
  passOrder: (manifest, topFirst) => {
    const passes = writeNumbers(
      asList(asObject(manifest.chain).passes),
      listIndices(topFirst.toReversed()),
      'order',
      'ascending',
    );
    return passes && ({ chain: { ...manifest.chain, passes } } as Partial<FilterManifest>);
  },
  renderOrder: writeRenderOrder,
  zOrder: (manifest, topFirst) => {
    const layers = writeNumbers(
      asList(manifest.layers),
      listIndices(topFirst),
      'zOrder',
      'descending',
    );
    return layers && ({ layers } as Partial<FilterManifest>);
  },
  textOrder: writeLayerPlaces,
  mediaOrder: writeLayerPlaces,
};

/**
 * Puts the siblings into the new order. Replaces members of the copy and leaves what they held as it
 * was, so a shallow copy is enough. False when the order can't be written.
 */
export function applyStackOrder(
  copy: FilterManifest,
  rule: ReorderRule,
  siblings: readonly LayerStackRow[],
  order: readonly string[],
): boolean {
  const rows = new Map(siblings.map((row) => [row.id, row]));
  const topFirst = order.map((id) => rows.get(id)).filter((row) => row !== undefined);
  const changes = topFirst.length === order.length ? writers[rule.kind](copy, topFirst) : undefined;
  if (!changes) return false;
  Object.assign(copy, changes);
  return true;
}

/**
 * The numbers for a new order, one for each place. Distinct ones are only traded, so that whatever
 * stands between the siblings keeps its place; with equal ones among them they become consecutive.
 */
export function renumberOrders(
  numbers: readonly number[],
  direction: 'ascending' | 'descending',
): number[] {
  const step = direction === 'ascending' ? 1 : -1;
  const sorted = numbers.toSorted((a, b) => (a - b) * step);
  const [start = 0] = sorted;
  return new Set(sorted).size === sorted.length
    ? sorted
    : sorted.map((_, place) => start + place * step);
}

function writeNumbers(
  list: readonly unknown[],
  indices: readonly number[],
  member: 'order' | 'zOrder',
  direction: 'ascending' | 'descending',
): unknown[] | undefined {
  if (!indices.every((index) => isObject(list[index]))) return undefined;
  const items = indices.map((index) => list[index] as JsonObject);
  const numbers = renumberOrders(
    items.map((item) => finiteOr(item[member], 0)),
    direction,
  );
  const edited = [...list];
  indices.forEach((index, place) => {
    edited[index] = { ...items[place], [member]: numbers[place] };
  });
  return edited;
}

function writeRenderOrder(
  { assets }: FilterManifest,
  topFirst: readonly LayerStackRow[],
): Partial<FilterManifest> | undefined {
  const entries = topFirst.map(({ source }) => [
    source.ref ?? '',
    ownMember(assets, source.ref ?? ''),
  ]);
  if (!entries.every((pair): pair is [string, JsonObject] => isObject(pair[1]))) return undefined;
  const numbers = renumberOrders(
    entries.map(([, entry]) => finiteOr(entry.renderOrder, 0)),
    'descending',
  );
  const edited = entries.map(([key, entry], place) => [
    key,
    { ...entry, renderOrder: numbers[place] },
  ]);
  return { assets: { ...assets, ...Object.fromEntries(edited) } };
}

/** Texts and media have no order number: the later in the list is drawn over the earlier. */
function writeLayerPlaces(
  manifest: FilterManifest,
  topFirst: readonly LayerStackRow[],
): Partial<FilterManifest> | undefined {
  const layers = [...asList(manifest.layers)];
  const drawOrder = topFirst.toReversed();
  const indices = listIndices(drawOrder);
  if (!indices.every((index) => index in layers)) return undefined;
  // A layer without an id is known by its place until now, and has to be found again.
  const moved = indices.map((index, place) => {
    const layer = asObject(layers[index]);
    const id = drawOrder[place]?.source.ref;
    return layer.id === id ? layer : { ...layer, id };
  });
  indices
    .toSorted((a, b) => a - b)
    .forEach((index, place) => {
      layers[index] = moved[place];
    });
  return { layers } as Partial<FilterManifest>;
}

/** Where the rows stand in the list that their pointers lead to. */
function listIndices(rows: readonly LayerStackRow[]): number[] {
  return rows.map(({ source }) => Number(source.path.slice(source.path.lastIndexOf('/') + 1)));
}
