import { isObject } from '../../base/json';
import type { FilterManifest, ManifestPointer } from '../filterManifest';
import { getAtPointer } from './pointer';

/** A layer that has one place of its own in the manifest, unlike a pass or a text. */
export interface LayerBlock {
  /** Id of its row in the layer stack. */
  readonly row: string;
  readonly title: string;
  readonly pointer: ManifestPointer;
  /** Further places that ask the engine for the layer: they go with it. */
  readonly flags: readonly ManifestPointer[];
  /** Members that name a file, and what the file is for. */
  readonly files: Readonly<Record<string, string>>;
  /** When a package that holds the layer is an effect: always, or unless the layer is hidden. */
  readonly makesEffect: 'always' | 'shown' | 'never';
  /** The engine hides the layer by itself while it has lost this part. */
  readonly hidesWithout?: 'face' | 'hand';
}

export const layerBlocks = {
  faceMask: {
    row: 'meta:faceMask',
    title: 'Face mask',
    pointer: '/metadata/faceMask',
    flags: [],
    files: { textureFile: 'Face mask · texture', fragmentShaderFile: 'Face mask · shader' },
    makesEffect: 'shown',
    hidesWithout: 'face',
  },
  handSurface: {
    row: 'meta:handSurface',
    title: 'Hand surface',
    pointer: '/metadata/handSurface',
    flags: [
      '/metadata/handUVRequired',
      '/metadata/handSurfaceRequired',
      '/metadata/handOcclusionRequired',
    ],
    files: { textureFile: 'Hand surface · texture' },
    makesEffect: 'shown',
    hidesWithout: 'hand',
  },
  hair: {
    row: 'meta:hair',
    title: 'Hair',
    pointer: '/metadata/hair',
    flags: ['/metadata/hairSegmentationRequired'],
    files: { fragmentShaderFile: 'Hair · shader' },
    makesEffect: 'always',
  },
  backgroundSegmentation: {
    row: 'meta:backgroundSegmentation',
    title: 'Background',
    pointer: '/metadata/backgroundSegmentation',
    flags: ['/metadata/backgroundSegmentationRequired', '/metadata/compositesOwnBackground'],
    files: { backgroundImage: 'Background · image', lutAsset: 'Background · LUT' },
    makesEffect: 'shown',
  },
  liveFacePatches: {
    row: 'meta:liveFacePatches',
    title: 'Live face patches',
    pointer: '/metadata/liveFacePatches',
    flags: [],
    files: {
      modelAsset: 'Live face patches · model',
      colorLutAsset: 'Live face patches · LUT',
    },
    makesEffect: 'shown',
    hidesWithout: 'face',
  },
  beauty: {
    row: 'meta:beauty',
    title: 'Beauty',
    pointer: '/metadata/beauty',
    // Where older filters keep their beauty settings.
    flags: ['/skinSmoothing', '/skinWhitening', '/teethWhitening', '/faceReshape'],
    files: {},
    makesEffect: 'never',
  },
  faceReshape2d: {
    row: 'meta:faceReshape2d',
    title: '2D Reshape',
    pointer: '/metadata/faceReshape2d',
    flags: [],
    files: {},
    makesEffect: 'always',
  },
  lut: {
    row: 'block:lut',
    title: 'LUT',
    pointer: '/lut',
    flags: [],
    files: { texture: 'Legacy LUT' },
    makesEffect: 'never',
  },
  game: {
    row: 'block:game',
    title: 'Game',
    pointer: '/game',
    flags: [],
    // A game may leave its script unnamed, so that the member alone doesn't tell which one runs.
    files: {},
    makesEffect: 'always',
  },
} as const satisfies Readonly<Record<string, LayerBlock>>;

export type LayerBlockName = keyof typeof layerBlocks;
export type LayerBlockRow = (typeof layerBlocks)[LayerBlockName]['row'];

export const layerBlockList: readonly LayerBlock[] = Object.values(layerBlocks);

/** Whether the filter shows the layer: by its block, or by a flag where it has none. */
export function isLayerShown(manifest: FilterManifest, { pointer, flags }: LayerBlock): boolean {
  const block = getAtPointer(manifest, pointer);
  return isObject(block)
    ? block.enabled !== false
    : flags.some((flag) => getAtPointer(manifest, flag) === true);
}
