import { asList, asObject, ownMember } from '../../base/json';
import type { FilterManifest } from '../../document/filterManifest';
import { isHandAnchored } from '../../document/manifest/anchors';
import { layerBlocks } from '../../document/manifest/layerBlocks';
import { getAtPointer } from '../../document/manifest/pointer';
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
    layerBlocks.beauty.flags.some((flag) => Boolean(getAtPointer(manifest, flag))) ||
    blendshapesRequired === true ||
    Object.keys(manifest.triggers ?? {}).length > 0 ||
    [manifest.audio, manifest.assets].some(holdsTrigger) ||
    // Artwork without a type lies on the skin.
    asList(manifest.layers)
      .map(asObject)
      .some(({ attachment, type }) => attachment === 'face' || !type) ||
    Object.values(asObject(manifest.assets)).some(
      (entry) => asObject(entry).type === 'model3d' && !isHandAnchored(entry),
    ) ||
    chainPasses(manifest).some((pass) => !isPassthroughPass(pass))
  );
}

/** Sounds, clips of models and their materials each keep the gesture that they wait for. */
function holdsTrigger(value: unknown): boolean {
  if (typeof value !== 'object' || value === null) return false;
  return Boolean(ownMember(value, 'trigger')) || Object.values(value).some(holdsTrigger);
}
