import { asList, asObject } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { isHandAnchored } from '../../document/manifest/anchors';
import { isPassthroughPass } from '../../document/package/packageType';
import { chainPasses } from '../../document/parameters/indexParameterUses';
import {
  isReshape2dNeutral,
  parseReshape2dAsset,
  type Reshape2dAsset,
  reshape2dMetadataKey,
} from './reshape2dAsset';

export function reshape2dOf(manifest: FilterManifest | undefined): Reshape2dAsset {
  return parseReshape2dAsset(asObject(manifest?.metadata)[reshape2dMetadataKey]);
}

/** Puts the face warp into the manifest, which keeps no empty one, and asks for the face if it acts. */
export function withReshape2d(manifest: FilterManifest, asset: Reshape2dAsset): FilterManifest {
  const { [reshape2dMetadataKey]: old, ...rest } = asObject(manifest.metadata);
  if (asset.features.length > 0) {
    const tracking = !isReshape2dNeutral(asset) && { faceTrackingRequired: true };
    return {
      ...manifest,
      // Over the old one: elsewhere among the others it would count as an edit.
      metadata: { ...manifest.metadata, ...tracking, [reshape2dMetadataKey]: { ...asset } },
    };
  }
  const isLastUser =
    old !== undefined &&
    rest.faceTrackingRequired === true &&
    !needsFaceTrackingBesidesReshape(manifest);
  return { ...manifest, metadata: { ...rest, ...(isLastUser && { faceTrackingRequired: false }) } };
}

/** A shader may read the face without the manifest telling, so any one counts. */
export function needsFaceTrackingBesidesReshape(manifest: FilterManifest): boolean {
  const { beauty, faceMask, liveFacePatches, blendshapesRequired } = asObject(manifest.metadata);
  return (
    [beauty, faceMask, liveFacePatches, manifest.game].some(Boolean) ||
    blendshapesRequired === true ||
    Object.keys(manifest.triggers ?? {}).length > 0 ||
    asList(manifest.layers).some((layer) => asObject(layer).attachment === 'face') ||
    Object.values(asObject(manifest.assets)).some(
      (entry) => asObject(entry).type === 'model3d' && !isHandAnchored(entry),
    ) ||
    chainPasses(manifest).some((pass) => !isPassthroughPass(pass))
  );
}
