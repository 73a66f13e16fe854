/*
 * Builds the rows for the game's sprites, the LUT block and the camera, none of which can be
 * reordered; each says why. The first two appear only when the manifest has their block. The
 * camera row is unconditional, and its source is synthetic with an empty path because no part of
 * the manifest stands behind it.
 */
import { asObject, stringOr } from '../../../base/json';
import { fileBaseName } from '../../../base/paths';
import { error, fixed, type LayerStackRow, noIssues } from '../layerStackRow';
import { exists, type StackParts } from './stackParts';

export function gameRow({ manifest }: StackParts): LayerStackRow[] {
  if (!exists(manifest.game)) return [];
  // A game without a script name still gets its row, with the plain word `script` in the subtitle
  // and no issue.
  const script = fileBaseName(stringOr(asObject(manifest.game).script));
  return [
    {
      id: 'block:game',
      group: 'over-everything',
      depth: 0,
      title: 'Game',
      subtitle: `Sprites · ${script || 'script'}`,
      kind: 'game',
      source: { kind: 'block', path: '/game' },
      reorder: fixed('Game sprites draw after every shader and under the text.'),
      enabled: true,
      issues: noIssues,
    },
  ];
}

/** The colour table that the beauty engine applies by itself. */
export function lutBlockRow({ manifest }: StackParts): LayerStackRow[] {
  if (!exists(manifest.lut)) return [];
  const lut = asObject(manifest.lut);
  // An empty texture shows in three places: `no table` in the subtitle, an error among the issues,
  // and no preview.
  const texture = stringOr(lut.texture);
  return [
    {
      id: 'block:lut',
      group: 'camera-picture',
      depth: 0,
      title: 'LUT',
      subtitle: `Colour · ${fileBaseName(texture) || 'no table'}`,
      kind: 'colour',
      source: { kind: 'block', path: '/lut' },
      reorder: fixed('The beauty engine applies its LUT at a fixed point in its own pipeline.'),
      enabled: lut.enabled !== false,
      issues: texture ? noIssues : [error('LUT block has no table')],
      preview: texture || undefined,
    },
  ];
}

/**
 * Returns a list of one, the same shape as the other builders give.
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
