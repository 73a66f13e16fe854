import type { FilterManifest } from '../../document/filterManifest';
import { type ModelTransform, readModelTransform } from '../../document/manifest/modelEntries';
import type { ProjectAsset } from '../../document/projectRecord';

const atRest: ModelTransform = { position: [0, 0, 0], rotation: [0, 0, 0], scale: [1, 1, 1] };

/** Where a model stands. The Inspector moves the manifest entry alone, so that one counts. */
export function modelTransformOf(manifest: FilterManifest, model: ProjectAsset): ModelTransform {
  return readModelTransform(manifest, model) ?? { ...atRest, ...model.transform };
}
