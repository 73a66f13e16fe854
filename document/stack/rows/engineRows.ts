/*
 * Makes the rows for the game, the beauty engine's colour table and the camera. Each function
 * returns a list, so an absent block simply adds nothing; the camera row alone depends on no
 * manifest data.
 */
import { asObject, stringOr } from '../../../base/json';
import { fileBaseName } from '../../../base/paths';
import { layerBlocks } from '../../manifest/layerBlocks';
import { error, fixed, type LayerStackRow, noIssues } from '../layerStackRow';
import { blockRow } from './blockRow';
import { exists, type StackParts } from './stackParts';

/**
 * The look passes `enabled: true`, which overrides the flag that `blockRow` reads from the block.
 */
export function gameRow({ manifest }: StackParts): LayerStackRow[] {
  if (!exists(manifest.game)) return [];
  const script = fileBaseName(stringOr(asObject(manifest.game).script));
  return [
    blockRow(manifest, layerBlocks.game, {
      group: 'over-everything',
      subtitle: `Sprites · ${script || 'script'}`,
      kind: 'game',
      reorder: fixed('Game sprites draw after every shader and under the text.'),
      enabled: true,
    }),
  ];
}

/** The colour table that the beauty engine applies by itself. */
export function lutBlockRow({ manifest }: StackParts): LayerStackRow[] {
  if (!exists(manifest.lut)) return [];
  // An empty texture name shows in three places: the subtitle says "no table", the row carries an
  // error and there is no preview.
  const texture = stringOr(asObject(manifest.lut).texture);
  return [
    blockRow(manifest, layerBlocks.lut, {
      group: 'camera-picture',
      subtitle: `Colour · ${fileBaseName(texture) || 'no table'}`,
      kind: 'colour',
      reorder: fixed('The beauty engine applies its LUT at a fixed point in its own pipeline.'),
      issues: texture ? noIssues : [error('LUT block has no table')],
      preview: texture || undefined,
    }),
  ];
}

/**
 * The source is synthetic with an empty path, because the camera has no place in the manifest to
 * point at.
 */
export function cameraRow(): LayerStackRow[] {
  return [
    {
      id: 'camera',
      group: 'camera',
      depth: 0,
      title: 'Camera',
      subtitle: 'The picture underneath',
      kind: 'camera',
      source: { kind: 'synthetic', path: '' },
      reorder: fixed('The camera is always the bottom.'),
      enabled: true,
      issues: noIssues,
    },
  ];
}
