/*
 * Builds the rows for effects on the face, hands and hair from their metadata blocks. Each builder
 * gives either an empty list or a single row with a fixed place, which is enabled unless the block
 * says exactly `false`. Two look further than their own block: the hand row can come from a flag
 * alone, and the hair row may also point to a pass of the chain.
 */
import { asObject, stringOr } from '../../../base/json';
import { fileBaseName, fileStem } from '../../../base/paths';
import { humanizeId } from '../humanizeId';
import { error, fixed, type LayerStackRow, noIssues, warning } from '../layerStackRow';
import { exists, isHairPass, isHairShaded, type StackParts } from './stackParts';

export function liveFacePatchesRow({ metadata }: StackParts): LayerStackRow[] {
  if (!exists(metadata.liveFacePatches)) return [];
  const { mode, enabled } = asObject(metadata.liveFacePatches);
  // Any other mode, or none, reads as screen space.
  const space = mode === 'modelAnchored' ? 'anchored to the model' : 'screen space';
  return [
    {
      id: 'meta:liveFacePatches',
      group: 'faces-and-hands',
      depth: 0,
      title: 'Live face patches',
      subtitle: `Camera regions · ${space}`,
      kind: 'face',
      source: { kind: 'metadata', path: '/metadata/liveFacePatches' },
      reorder: fixed('Face patches composite after the models, always.'),
      enabled: enabled !== false,
      issues: noIssues,
    },
  ];
}

/**
 * The order matters, because the first flag that is true decides the row. With both
 * `handUVRequired` and `handOcclusionRequired` set, the row is a hand surface and not an occluder.
 */
const handFlags = ['handUVRequired', 'handSurfaceRequired', 'handOcclusionRequired'] as const;

export function handSurfaceRow({ metadata }: StackParts): LayerStackRow[] {
  const hasBlock = exists(metadata.handSurface);
  const flag = handFlags.find((name) => metadata[name] === true);
  if (!hasBlock && flag === undefined) return [];
  // A block outranks the flags, so an occluder row needs the occlusion flag alone and no
  // `handSurface` block.
  const isOccluder = !hasBlock && flag === 'handOcclusionRequired';
  // When only a flag is set, there is no texture or switch to read: the row is enabled, has no
  // preview, and its source points to the flag itself.
  const { textureFile, enabled } = asObject(metadata.handSurface);
  const texture = stringOr(textureFile);
  const look = isOccluder ? 'depth only' : fileBaseName(texture) || 'tint';
  return [
    {
      id: 'meta:handSurface',
      group: 'faces-and-hands',
      depth: 0,
      title: isOccluder ? 'Hand occluder' : 'Hand surface',
      subtitle: `Hand surface · ${look}`,
      kind: 'face',
      source: { kind: 'metadata', path: `/metadata/${hasBlock ? 'handSurface' : flag}` },
      reorder: fixed('The hand surface draws between the face mask and the 3D models.'),
      enabled: enabled !== false,
      issues: noIssues,
      preview: texture || undefined,
    },
  ];
}

export function faceMaskRow({ metadata }: StackParts): LayerStackRow[] {
  if (!exists(metadata.faceMask)) return [];
  const { textureFile, shaderMode, enabled } = asObject(metadata.faceMask);
  const texture = stringOr(textureFile);
  // A shaded mask can do without a texture. Only a painted one that has none gets the warning, and
  // it keeps the plain title `Face mask`.
  const isShaded = shaderMode === 'shader';
  return [
    {
      id: 'meta:faceMask',
      group: 'faces-and-hands',
      depth: 0,
      title: texture ? humanizeId(fileStem(texture)) : 'Face mask',
      subtitle: `Face mask · ${isShaded ? 'shader' : 'painted'}`,
      kind: 'face',
      source: { kind: 'metadata', path: '/metadata/faceMask' },
      reorder: fixed('The face mask draws directly on the face mesh, before the hands.'),
      enabled: enabled !== false,
      issues:
        isShaded || texture ? noIssues : [warning('Paint the mask, or choose artwork for it')],
      preview: texture || undefined,
    },
  ];
}

/** In shader mode the row stands for the pass that colours the hair, too. */
export function hairRow(parts: StackParts): LayerStackRow[] {
  if (!exists(parts.metadata.hair)) return [];
  const hair = asObject(parts.metadata.hair);
  const isShaded = isHairShaded(parts);
  // Takes the first hair pass that is not marked `after3D`. If its index is 2, the row's `also`
  // holds `/chain/passes/2`; if there is no such pass, `also` stays undefined and the row points
  // to the metadata alone.
  const pass = isShaded
    ? parts.passes.find((sorted) => isHairPass(sorted) && sorted.pass.after3D !== true)
    : undefined;
  // Unless the hair is shaded, a mode other than `disappear` is shown as `color`, a missing one
  // included.
  const mode = isShaded || hair.mode === 'disappear' ? hair.mode : 'color';
  return [
    {
      id: 'meta:hair',
      group: 'faces-and-hands',
      depth: 0,
      title: 'Hair',
      subtitle: `Hair · ${mode}`,
      kind: 'face',
      source: {
        kind: 'metadata',
        path: '/metadata/hair',
        also: pass && [`/chain/passes/${pass.index}`],
      },
      reorder: fixed('Hair recolours the tracked hair region and sits with the face layers.'),
      enabled: hair.enabled !== false,
      issues:
        isShaded && !hair.fragmentShader && !hair.fragmentShaderFile
          ? [error('Hair shader has no source')]
          : noIssues,
    },
  ];
}
