/*
 * Makes the rows for content that follows the face, hands or hair. Each function returns an empty
 * list when the metadata does not ask for its layer, and otherwise passes its look to `blockRow`,
 * which supplies the title, source and enabled state unless the look overrides them. The hand and
 * hair rows need more care: the first can exist through a flag alone, and the second may also
 * stand for a shader pass.
 */
import { asObject, stringOr } from '../../../base/json';
import { fileBaseName, fileStem } from '../../../base/paths';
import { layerBlocks } from '../../manifest/layerBlocks';
import { getAtPointer } from '../../manifest/pointer';
import { humanizeId } from '../humanizeId';
import { error, fixed, type LayerStackRow, noIssues, warning } from '../layerStackRow';
import { blockRow } from './blockRow';
import { exists, isHairPass, isHairShaded, type StackParts } from './stackParts';

export function liveFacePatchesRow({ manifest, metadata }: StackParts): LayerStackRow[] {
  if (!exists(metadata.liveFacePatches)) return [];
  const { mode } = asObject(metadata.liveFacePatches);
  // Any mode other than `modelAnchored`, a missing one included, is described as screen space.
  const space = mode === 'modelAnchored' ? 'anchored to the model' : 'screen space';
  return [
    blockRow(manifest, layerBlocks.liveFacePatches, {
      group: 'faces-and-hands',
      subtitle: `Camera regions · ${space}`,
      kind: 'face',
      reorder: fixed('Face patches composite after the models, always.'),
    }),
  ];
}

export function handSurfaceRow({ manifest, metadata }: StackParts): LayerStackRow[] {
  const { title, pointer, flags } = layerBlocks.handSurface;
  const hasBlock = exists(metadata.handSurface);
  // The first flag set to exactly `true` wins, in the order `layerBlocks` lists them.
  const flag = flags.find((place) => getAtPointer(manifest, place) === true);
  if (!hasBlock && flag === undefined) return [];
  // A block outranks the flags. With only `handOcclusionRequired` set, the row becomes "Hand
  // occluder" and "depth only"; with a block as well, it keeps the usual title and shows the
  // texture's name or "tint".
  const isOccluder = !hasBlock && flag === '/metadata/handOcclusionRequired';
  const texture = stringOr(asObject(metadata.handSurface).textureFile);
  const look = isOccluder ? 'depth only' : fileBaseName(texture) || 'tint';
  // The source is replaced so that it points at whatever caused the row, the block or the flag.
  // The `!` holds because the early return has ruled out having neither.
  return [
    blockRow(manifest, layerBlocks.handSurface, {
      group: 'faces-and-hands',
      title: isOccluder ? 'Hand occluder' : title,
      subtitle: `Hand surface · ${look}`,
      kind: 'face',
      source: { kind: 'metadata', path: hasBlock ? pointer : flag! },
      reorder: fixed('The hand surface draws between the face mask and the 3D models.'),
      preview: texture || undefined,
    }),
  ];
}

export function faceMaskRow({ manifest, metadata }: StackParts): LayerStackRow[] {
  if (!exists(metadata.faceMask)) return [];
  const { textureFile, shaderMode } = asObject(metadata.faceMask);
  // An empty name adds no `title`, so the block's own title stays. It also brings the warning,
  // except in shader mode, which needs no artwork.
  const texture = stringOr(textureFile);
  const isShaded = shaderMode === 'shader';
  return [
    blockRow(manifest, layerBlocks.faceMask, {
      group: 'faces-and-hands',
      ...(texture && { title: humanizeId(fileStem(texture)) }),
      subtitle: `Face mask · ${isShaded ? 'shader' : 'painted'}`,
      kind: 'face',
      reorder: fixed('The face mask draws directly on the face mesh, before the hands.'),
      issues:
        isShaded || texture ? noIssues : [warning('Paint the mask, or choose artwork for it')],
      preview: texture || undefined,
    }),
  ];
}

/** In shader mode the row stands for the pass that colours the hair, too. */
export function hairRow(parts: StackParts): LayerStackRow[] {
  if (!exists(parts.metadata.hair)) return [];
  const hair = asObject(parts.metadata.hair);
  const isShaded = isHairShaded(parts);
  // Only a hair pass before 3D is linked, which matches `passRowsBefore3D`: that function hides
  // the pass in shader mode, while one after 3D is still listed by itself.
  const pass = isShaded
    ? parts.passes.find((sorted) => isHairPass(sorted) && sorted.pass.after3D !== true)
    : undefined;
  // Only `shader` and `disappear` are shown by name; any other value, or none, reads as `color`.
  const mode = isShaded || hair.mode === 'disappear' ? hair.mode : 'color';
  return [
    blockRow(parts.manifest, layerBlocks.hair, {
      group: 'faces-and-hands',
      subtitle: `Hair · ${mode}`,
      kind: 'face',
      also: pass && [`/chain/passes/${pass.index}`],
      reorder: fixed('Hair recolours the tracked hair region and sits with the face layers.'),
      issues:
        isShaded && !hair.fragmentShader && !hair.fragmentShaderFile
          ? [error('Hair shader has no source')]
          : noIssues,
    }),
  ];
}
