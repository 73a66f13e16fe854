/*
 * Turns the beauty parts of a manifest into rows of the layer stack: one for each untyped artwork
 * layer, and at most one each for the beauty settings and the 2D reshape. Artwork can be reordered
 * by `zOrder`, while the other two are fixed and carry the reason as text. Each row's `source`
 * points to the place in the manifest that it was made from.
 */
import { asList, asObject, finiteOr, stringOr } from '../../../base/json';
import { fileBaseName } from '../../../base/paths';
import { humanizeId } from '../humanizeId';
import {
  error,
  fixed,
  type LayerIssue,
  type LayerStackRow,
  noIssues,
  type ReorderRule,
  warning,
} from '../layerStackRow';
import { exists, type IndexedLayer, layerId, type StackParts } from './stackParts';

const zOrder: ReorderRule = { kind: 'zOrder' };

/** Layers without a type: artwork that only the beauty engine draws. */
export function artworkRows({ artwork, manifest }: StackParts): LayerStackRow[] {
  const isDrawn = manifest.type === 'beauty_effect';
  // The highest `zOrder` comes first and a missing one counts as 0, so 5, none and -1 appear in
  // that order. Equal values keep their given order, as the sort is stable, and the sort leaves
  // `artwork` itself untouched.
  return artwork
    .toSorted((a, b) => finiteOr(b.layer.zOrder, 0) - finiteOr(a.layer.zOrder, 0))
    .map((layer) => artworkRow(layer, isDrawn));
}

function artworkRow(artwork: IndexedLayer, isDrawn: boolean): LayerStackRow {
  // `index` ends up in the row's pointer, so it has to be the layer's place in `manifest.layers`,
  // not its place after sorting.
  const { layer, index } = artwork;
  const id = layerId(artwork);
  const texture = stringOr(layer.texture);
  const blendMode = stringOr(layer.blendMode);
  const issues: LayerIssue[] = [];
  if (!isDrawn) {
    issues.push(warning('Only a beauty_effect package draws an untyped layer; this one is inert.'));
  }
  if (!texture) issues.push(error('Artwork layer has no texture'));
  return {
    id: `layer:${id}`,
    group: 'faces-and-hands',
    depth: 0,
    title: humanizeId(id),
    subtitle: `Face artwork · ${fileBaseName(texture) || 'no texture'}${blendMode && ` · ${blendMode}`}`,
    kind: 'beauty',
    source: { kind: 'layer', path: `/layers/${index}`, ref: id },
    reorder: zOrder,
    enabled: layer.enabled !== false,
    issues,
    preview: texture || undefined,
  };
}

/** Top-level members of older beauty filters, with their word in the subtitle. */
export const beautyMembers = [
  ['skinSmoothing', 'skin'],
  ['skinWhitening', 'whitening'],
  ['teethWhitening', 'teeth'],
  ['faceReshape', 'reshape'],
] as const;

/**
 * The metadata block and the older top-level members share a single row. Where both exist, the
 * block supplies the id and the source, and the members still supply the subtitle. Without the
 * block the row counts as enabled, since only an explicit `false` in it turns the row off.
 */
export function beautyRow({ manifest, metadata }: StackParts): LayerStackRow[] {
  const members = beautyMembers.filter(([name]) => exists(manifest[name]));
  const hasBlock = exists(metadata.beauty);
  if (!hasBlock && members.length === 0) return [];
  const words = members.map(([, word]) => word).join(', ');
  // With `skinSmoothing` and `faceReshape` present, `path` is `/skinSmoothing` and `also` holds
  // `/faceReshape`. The empty default applies when there is only the metadata block, whose source
  // does not use it.
  const [path = '', ...also] = members.map(([name]) => `/${name}`);
  return [
    {
      id: hasBlock ? 'meta:beauty' : 'block:beauty',
      group: 'faces-and-hands',
      depth: 0,
      title: 'Beauty',
      subtitle: words ? `Beauty · ${words}` : 'Skin, makeup, lenses, reshape',
      kind: 'beauty',
      source: hasBlock
        ? { kind: 'metadata', path: '/metadata/beauty' }
        : { kind: 'block', path, also },
      reorder: fixed('Beauty is applied to the picture before anything is drawn on it.'),
      enabled: asObject(metadata.beauty).enabled !== false,
      issues: noIssues,
    },
  ];
}

export function faceReshapeRow({ metadata }: StackParts): LayerStackRow[] {
  const { features, enabled } = asObject(metadata.faceReshape2d);
  // Features without strokes do not count, so a block that holds nothing else gets no row.
  const count = asList(features).filter(
    (feature) => asList(asObject(feature).strokes).length > 0,
  ).length;
  if (count === 0) return [];
  return [
    {
      id: 'meta:faceReshape2d',
      group: 'faces-and-hands',
      depth: 0,
      title: '2D Reshape',
      subtitle: `Face reshape · ${count} ${count === 1 ? 'feature' : 'features'}`,
      kind: 'reshape2d',
      source: { kind: 'metadata', path: '/metadata/faceReshape2d' },
      reorder: fixed('The 2D reshape warps the picture before anything is drawn on it.'),
      enabled: enabled !== false,
      issues: noIssues,
    },
  ];
}
