/*
 * Lists the 3D models among the assets under one holder row. Models are filtered, sorted and
 * turned into rows first, because the holder takes its count, its enabled state and its linked
 * paths from the finished rows. The holder's id is the `parentId` of the model rows and of their
 * reorder rule, which ties the two levels together.
 */
import { asObject, finiteOr, type JsonObject, stringOr } from '../../../base/json';
import { fileStem } from '../../../base/paths';
import { isHandAnchored, matchHandAnchorPreset } from '../../manifest/anchors';
import { isEntryShown } from '../../manifest/assetVisibility';
import { anchorPresetId, FACE_ANCHOR_PRESETS } from '../../manifest/faceAnchorPresets';
import { joinPointer } from '../../manifest/pointer';
import { findProjectFile } from '../../manifest/projectFiles';
import type { ProjectAsset } from '../../projectRecord';
import { humanizeId } from '../humanizeId';
import { error, fixed, type LayerStackRow, noIssues, type ReorderRule } from '../layerStackRow';
import type { StackParts } from './stackParts';
import { holderSubtitle, isHolderEnabled } from './textRows';

const holderId = 'models';
const holderOrder = fixed(
  'The 3D stage is fixed between the hand surface and the post-3D shaders.',
);
const renderOrder: ReorderRule = { kind: 'renderOrder', parentId: holderId };

/** The 3D model layer with its models, the highest `renderOrder` first. */
export function modelRows(parts: StackParts): LayerStackRow[] {
  // A model without a finite `renderOrder` counts as 0, so orders 2, none and -1 are listed in
  // just that sequence. Equal orders keep the sequence of the asset list, since the sort is
  // stable.
  const models = parts.assets
    .filter(([, entry]) => entry.type === 'model3d')
    .sort(([, a], [, b]) => finiteOr(b.renderOrder, 0) - finiteOr(a.renderOrder, 0))
    .map(([key, entry]) => modelRow(parts, key, entry));
  // With no models the holder still appears if the metadata sets `modelLayer` to true, which gives
  // an empty layer a row of its own.
  return models.length > 0 || parts.metadata.modelLayer === true
    ? [holderRow(models), ...models]
    : [];
}

function holderRow(models: readonly LayerStackRow[]): LayerStackRow {
  return {
    id: holderId,
    group: 'faces-and-hands',
    depth: 0,
    title: '3D model layer',
    subtitle: holderSubtitle(models.length, 'object'),
    kind: 'model',
    source: { kind: 'block', path: '/assets', also: models.map(({ source }) => source.path) },
    reorder: holderOrder,
    enabled: isHolderEnabled(models),
    issues: noIssues,
    childCount: models.length,
  };
}

/**
 * The title falls back from the project's name to the file's stem and then to the asset key.
 * Without a file the row carries an error, and its preview is the entry's folder if that is a
 * string.
 */
function modelRow(parts: StackParts, key: string, entry: JsonObject): LayerStackRow {
  const file = stringOr(entry.file);
  const asset = findProjectFile(parts.manifest, parts.projectAssets, key);
  return {
    id: `asset:${key}`,
    group: 'faces-and-hands',
    parentId: holderId,
    depth: 1,
    title: projectName(asset, file) || humanizeId(file ? fileStem(file) : key),
    subtitle: modelPlace(entry),
    kind: 'model',
    source: { kind: 'asset', path: joinPointer('/assets', key), ref: key },
    reorder: renderOrder,
    enabled: isEntryShown(entry, asset),
    issues: file ? noIssues : [error('Model asset has no file')],
    preview: file || stringOr(entry.folder, undefined),
  };
}

/** What the author calls the model's file; an entry by name alone is shown by that name. */
function projectName(asset: ProjectAsset | undefined, file: string): string | undefined {
  // The name is used only when the project asset was found through this very file path.
  return file && asset?.originalPath === file ? asset.name : undefined;
}

/**
 * The checks run from the strongest claim to the weakest: game world, hand, face preset, then the
 * plain face anchor. An entry with both a game world and a hand anchor therefore reads as game
 * world, and anything unmatched ends at the nose tip.
 */
function modelPlace(entry: JsonObject): string {
  const { gameWorld, headAnchor, faceAnchor, handAnchor } = entry;
  if (gameWorld === true) {
    return asObject(headAnchor).enabled === true ? 'Head-anchored · game world' : 'Game world';
  }
  if (isHandAnchored(entry)) {
    const spot = matchHandAnchorPreset(handAnchor);
    return spot ? `Pinned · ${spot.label.toLowerCase()}` : 'Hand-anchored';
  }
  const presetId = anchorPresetId(faceAnchor);
  const preset = FACE_ANCHOR_PRESETS.find(({ id }) => id === presetId);
  if (preset) return `Pinned · ${preset.label.toLowerCase()}`;
  return faceAnchor === 'canonical'
    ? 'Face-anchored · canonical origin'
    : 'Face-anchored · nose tip';
}
