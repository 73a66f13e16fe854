import { asObject } from '../../base/json';
import { useProjectStore } from '../../document/store/projectStore';
import {
  isReshape2dNeutral,
  parseReshape2dAsset,
  type Reshape2dAsset,
  reshape2dMetadataKey,
} from '../../face/reshape/reshape2dAsset';

/** The face warp that the preview shows. */
export function currentReshape2dAsset(): Reshape2dAsset {
  const { project } = useProjectStore.getState();
  return parseReshape2dAsset(asObject(project?.manifest.metadata)[reshape2dMetadataKey]);
}

/** The same as the engine takes it: "" for none. */
export function currentReshape2dText(): string {
  const asset = currentReshape2dAsset();
  return isReshape2dNeutral(asset) ? '' : JSON.stringify(asset);
}
