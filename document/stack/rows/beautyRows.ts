/*
 * Turns the face features of a filter into rows: one for each untyped artwork layer, one for
 * beauty as a whole and one for the 2D reshape. Artwork can be reordered by zOrder, while the
 * other two are fixed because they change the picture before anything is drawn. Beauty settings
 * may sit in a metadata block or at the top level of the manifest, and both forms end in a single
 * row.
 */
import { asList, asObject, finiteOr, stringOr } from '../../../base/json';
import { fileBaseName } from '../../../base/paths';
import { pluralize } from '../../../base/pluralize';
import { layerBlocks } from '../../manifest/layerBlocks';
import { getAtPointer } from '../../manifest/pointer';
import { humanizeId } from '../humanizeId';
import {
  error,
  fixed,
  type LayerIssue,
  type LayerStackRow,
  type ReorderRule,
  warning,
} from '../layerStackRow';
import { blockRow } from './blockRow';
import { exists, type IndexedLayer, layerId, type StackParts } from './stackParts';

const zOrder: ReorderRule = { kind: 'zOrder' };

/** Layers without a type: artwork that only the beauty engine draws. */
export function artworkRows({ artwork, manifest }: StackParts): LayerStackRow[] {
  // Compared exactly. In another package type the rows still appear, each with a warning, so the
  // author can find the inert layers.
  const isDrawn = manifest.type === 'beauty_effect';
  // Highest zOrder first, a missing one counting as 0; ties keep their incoming order. toSorted
  // leaves the shared parts list untouched.
  return artwork
    .toSorted((a, b) => finiteOr(b.layer.zOrder, 0) - finiteOr(a.layer.zOrder, 0))
    .map((layer) => artworkRow(layer, isDrawn));
}

function artworkRow(artwork: IndexedLayer, isDrawn: boolean): LayerStackRow {
  const { layer, index } = artwork;
  // The id may be made up from the index when the layer has none, so the title and ref stay
  // filled.
  const id = layerId(artwork);
  const texture = stringOr(layer.texture);
  const blendMode = stringOr(layer.blendMode);
  const issues: LayerIssue[] = [];
  if (!isDrawn) {
    issues.push(warning('Only a beauty_effect package draws an untyped layer; this one is inert.'));
  }
  if (!texture) issues.push(error('Artwork layer has no texture'));
  // Missing texture and blend mode are empty strings, which lets the subtitle fall back or add
  // nothing. Only an explicit enabled: false switches the row off.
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

/** What the subtitle calls the settings of older beauty filters. */
const settingWords: Readonly<Record<(typeof layerBlocks.beauty.flags)[number], string>> = {
  '/skinSmoothing': 'skin',
  '/skinWhitening': 'whitening',
  '/teethWhitening': 'teeth',
  '/faceReshape': 'reshape',
};

export function beautyRow({ manifest, metadata }: StackParts): LayerStackRow[] {
  // Keeps the order of the flags list, whatever order the manifest uses. It decides both the words
  // and which setting becomes the main path.
  const settings = layerBlocks.beauty.flags.filter((place) =>
    exists(getAtPointer(manifest, place)),
  );
  const hasBlock = exists(metadata.beauty);
  if (!hasBlock && settings.length === 0) return [];
  const words = settings.map((place) => settingWords[place]).join(', ');
  // With skinSmoothing and faceReshape set, path is "/skinSmoothing" and also holds
  // "/faceReshape".
  const [path = '', ...also] = settings;
  // The id and source are replaced only when there is no metadata block. With one, the row points
  // at the block even if top-level settings exist too.
  return [
    blockRow(manifest, layerBlocks.beauty, {
      ...(!hasBlock && { id: 'block:beauty', source: { kind: 'block', path, also } }),
      group: 'faces-and-hands',
      subtitle: words ? `Beauty · ${words}` : 'Skin, makeup, lenses, reshape',
      kind: 'beauty',
      reorder: fixed('Beauty is applied to the picture before anything is drawn on it.'),
    }),
  ];
}

export function faceReshapeRow({ manifest, metadata }: StackParts): LayerStackRow[] {
  const { features } = asObject(metadata.faceReshape2d);
  // A feature without strokes changes nothing and is not counted, nor is a malformed one. Features
  // with one stroke, no strokes and null give 1, and a count of 0 gives no row.
  const count = asList(features).filter(
    (feature) => asList(asObject(feature).strokes).length > 0,
  ).length;
  if (count === 0) return [];
  return [
    blockRow(manifest, layerBlocks.faceReshape2d, {
      group: 'faces-and-hands',
      subtitle: `Face reshape · ${pluralize(count, 'feature')}`,
      kind: 'reshape2d',
      reorder: fixed('The 2D reshape warps the picture before anything is drawn on it.'),
    }),
  ];
}
