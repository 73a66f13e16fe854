/*
 * Builds the single row for background segmentation, or none when the metadata has no such block.
 * Mode and media name are read once and then drive the title, the subtitle and the issues alike.
 * Whether the media exists is taken from the asset already resolved in parts, not looked up again
 * here.
 */
import { asObject, nonEmptyStringOr, ownMember, stringOr } from '../../../base/json';
import { fileBaseName, fileStem } from '../../../base/paths';
import { type BackgroundSegmentationConfig, showsWrittenShader } from '../../manifest/backdrop';
import { layerBlocks } from '../../manifest/layerBlocks';
import { humanizeId } from '../humanizeId';
import { error, fixed, type LayerIssue, type LayerStackRow, noIssues } from '../layerStackRow';
import { blockRow } from './blockRow';
import { exists, isHairPass, type StackParts } from './stackParts';

/** Stands for the passes that draw the background, too. */
export function backgroundRow(parts: StackParts): LayerStackRow[] {
  if (!exists(parts.metadata.backgroundSegmentation)) return [];
  const block = asObject(parts.metadata.backgroundSegmentation);
  // A block without a mode is treated as blur. The image takes precedence when a sequence is named
  // as well.
  const mode = stringOr(block.mode, 'blur');
  const media = stringOr(block.backgroundImage) || stringOr(block.backgroundSequence);
  const entry = ownMember(parts.manifest.assets, parts.backgroundAsset ?? '');
  // A pass of the hair effect may also read the background asset. It is left out here so that it
  // is not listed under two rows.
  const passes = parts.passes.filter(
    (sorted) => parts.backgroundPassIds.has(sorted.pass.id) && !isHairPass(sorted),
  );
  // The preview prefers the asset's file, then its folder, and last the media name as written,
  // which still works when the asset is missing.
  return [
    blockRow(parts.manifest, layerBlocks.backgroundSegmentation, {
      group: 'background',
      ...describeBackground(block, mode, media),
      kind: 'background',
      also: passes.length > 0 ? passes.map(({ index }) => `/chain/passes/${index}`) : undefined,
      reorder: fixed('The background stage runs first, under everything you add.'),
      issues: backgroundIssues(mode, media, parts.backgroundAsset),
      preview:
        nonEmptyStringOr(ownMember(entry, 'file'), undefined) ??
        nonEmptyStringOr(ownMember(entry, 'folder'), undefined) ??
        (media || undefined),
    }),
  ];
}

function describeBackground(
  block: BackgroundSegmentationConfig,
  mode: string,
  media: string,
): Pick<LayerStackRow, 'title' | 'subtitle'> {
  if (mode === 'blur') return { title: 'Background blur', subtitle: 'Background · blur' };
  // Custom mode covers two cases, a plain colour and a hand-written shader; the check on the block
  // tells them apart.
  if (mode === 'custom' && !showsWrittenShader(block)) {
    return { title: 'Background colour', subtitle: 'Background · colour' };
  }
  if (mode === 'custom') {
    return { title: 'Background shader', subtitle: 'Background · written in GLSL' };
  }
  // "assets/beach.png" gives the subtitle "Background · beach.png" and a title made from "beach".
  return {
    title: media ? humanizeId(fileStem(media)) : 'Backdrop',
    subtitle: `Background · ${fileBaseName(media) || 'nothing chosen'}`,
  };
}

function backgroundIssues(
  mode: string,
  media: string,
  asset: string | undefined,
): readonly LayerIssue[] {
  // A named but unresolved media is an error in whatever mode. Without a name, only the two
  // replace modes complain, since the others need no picture.
  if (media) {
    return asset === undefined
      ? [error(`Background references a missing asset: ${media}`)]
      : noIssues;
  }
  return mode === 'replace' || mode === 'replaceSequence'
    ? [error(`Background mode ${mode} names no asset`)]
    : noIssues;
}
