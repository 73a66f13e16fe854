/*
 * Decides which settings editor a row of the layer stack gets. The tests run from the most
 * specific to the most general: known row ids, then the sound group, then the kind of the row's
 * source, and text groups last. Passes need a closer look at their inputs. Whatever matches
 * nothing ends as 'elsewhere'.
 */
import { asList, asObject, ownMember } from '../base/json';
import type { ChainPass, FilterManifest } from '../document/filterManifest';
import type { LayerBlockRow } from '../document/manifest/layerBlocks';
import { getAtPointer } from '../document/manifest/pointer';
import { type LayerStackRow, textGroupOf } from '../document/stack/layerStackRow';

export type EditorKind =
  | 'backdrop'
  | 'reshape2d'
  | 'hair'
  | 'handSurface'
  | 'lut'
  | 'audio'
  | 'video'
  | 'shader'
  | 'text'
  | 'media'
  | 'modelObject'
  | 'modelLayer'
  | 'textGroup'
  | 'elsewhere';

const blockKinds: Readonly<Record<LayerBlockRow, EditorKind>> = {
  'meta:backgroundSegmentation': 'backdrop',
  'meta:faceReshape2d': 'reshape2d',
  'meta:hair': 'hair',
  'meta:handSurface': 'handSurface',
  'block:lut': 'lut',
  'meta:beauty': 'elsewhere',
  'meta:faceMask': 'elsewhere',
  'meta:liveFacePatches': 'elsewhere',
  'block:game': 'elsewhere',
};

/** Which editor shows the row's settings. */
export function kindOf(manifest: FilterManifest, row: LayerStackRow): EditorKind {
  const { kind, path, ref } = row.source;
  // Object.hasOwn keeps an id such as 'toString' from matching something inherited. Because this
  // test comes first, a listed id wins over the row's group and source kind.
  if (Object.hasOwn(blockKinds, row.id)) return blockKinds[row.id as LayerBlockRow];
  if (row.group === 'sound') return 'audio';
  if (kind === 'pass') return passKind(manifest, getAtPointer(manifest, path));
  if (kind === 'layer') {
    const { type } = asObject(getAtPointer(manifest, path));
    return type === 'text' || type === 'media' ? type : 'elsewhere';
  }
  // An asset row without a ref skips this branch and can still be matched by the tests below.
  if (kind === 'asset' && ref !== undefined) {
    return ownMember(ownMember(manifest.assets, ref), 'type') === 'model3d'
      ? 'modelObject'
      : 'elsewhere';
  }
  if (kind === 'block' && path === '/assets') return 'modelLayer';
  return textGroupOf(row) === undefined ? 'elsewhere' : 'textGroup';
}

/**
 * A colour table outranks a sequence, so a pass that samples both opens as 'lut'. A pass with
 * neither is a plain 'shader', and a pointer that finds nothing gives 'elsewhere'.
 */
function passKind(manifest: FilterManifest, pass: unknown): EditorKind {
  if (!pass) return 'elsewhere';
  const inputs = asList((pass as ChainPass).inputs).map(asObject);
  const isColourTable = inputs.some(
    ({ source }) =>
      typeof source === 'string' && ownMember(ownMember(manifest.assets, source), 'type') === 'lut',
  );
  if (isColourTable) return 'lut';
  return inputs.some(({ type }) => type === 'sequence') ? 'video' : 'shader';
}
