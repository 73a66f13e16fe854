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

/** The names that the layer stack gives to what the picture lacks, with the reason where there is one. */
export function nameNotDrawn(
  { manifest }: PackageContents,
  gaps: readonly DrawingGap[],
): readonly string[] {
  const names = buildLayerStack(manifest).flatMap(({ source, title, enabled, childCount }) => {
    if (!enabled || childCount !== undefined) return [];
    const pointers = [source.path, ...(source.also ?? [])];
    const reasons = gaps.filter(({ pointer }) => pointers.includes(pointer));
    if (reasons.length > 0) {
      return [`${title} (${[...new Set(reasons.map(({ reason }) => reason))].join('; ')})`];
    }
    return undrawn.has(source.path) ? [title] : [];
  });
  return [...new Set(names)];
}
