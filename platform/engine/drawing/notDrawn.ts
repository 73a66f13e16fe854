import type { ManifestPointer } from '../../../document/filterManifest';
import { type LayerBlockName, layerBlocks } from '../../../document/manifest/layerBlocks';
import type { PackageContents } from '../../../document/packageContents';
import { buildLayerStack } from '../../../document/stack/layerStack';
import type { DrawingGap } from './frame';

const isDrawn: Readonly<Record<LayerBlockName, boolean>> = {
  faceMask: true,
  handSurface: true,
  hair: true,
  backgroundSegmentation: true,
  liveFacePatches: false,
  beauty: true,
  faceReshape2d: true,
  lut: true,
  game: true,
};

/** What the engine has no way to draw, by where it stands in the manifest. */
const undrawn: ReadonlySet<ManifestPointer> = new Set([
  ...Object.entries(layerBlocks).flatMap(([name, { pointer }]) =>
    isDrawn[name as LayerBlockName] ? [] : [pointer],
  ),
  ...layerBlocks.beauty.flags,
]);

/** What the picture lacks, by its names in the layer stack, with the reason where there is one. */
export interface MissingParts {
  readonly notDrawn: readonly string[];
  /** Those among them that fail or lack a file on phones as well. */
  readonly broken: readonly string[];
}

export function nameMissingParts(
  { manifest }: PackageContents,
  gaps: readonly DrawingGap[],
): MissingParts {
  const broken = new Set<string>();
  const names = buildLayerStack(manifest).flatMap(({ source, title, enabled, childCount }) => {
    if (!enabled || childCount !== undefined) return [];
    const pointers = [source.path, ...(source.also ?? [])];
    const reasons = gaps.filter(({ pointer }) => pointers.includes(pointer));
    if (reasons.length > 0) {
      const name = `${title} (${[...new Set(reasons.map(({ reason }) => reason))].join('; ')})`;
      if (reasons.some(({ isBroken }) => isBroken)) broken.add(name);
      return [name];
    }
    return undrawn.has(source.path) ? [title] : [];
  });
  return { notDrawn: [...new Set(names)], broken: [...broken] };
}
