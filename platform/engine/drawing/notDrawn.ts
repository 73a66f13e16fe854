import type { PackageContents } from '../../../document/packageContents';
import { buildLayerStack } from '../../../document/views/layerStack';
import type { DrawingGap } from './frame';

/** What the engine has no way to draw, by where it stands in the manifest. */
const undrawn = [
  /^\/metadata\/liveFacePatches$/,
  /^\/(skinSmoothing|skinWhitening|teethWhitening|faceReshape)$/,
];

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
    return undrawn.some((pattern) => pattern.test(source.path)) ? [title] : [];
  });
  return [...new Set(names)];
}
