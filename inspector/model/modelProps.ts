import type { JsonObject } from '../../base/json';
import type { ManifestPointer } from '../../document/filterManifest';
import type { ProjectAsset } from '../../document/projectRecord';
import type { InspectorContext } from '../inspectorContext';

/** What each part of a 3D object's editor gets. */
export interface ModelProps {
  readonly ctx: InspectorContext;
  /** Key of the object's entry in the manifest's assets, and where that entry is. */
  readonly assetKey: string;
  readonly pointer: ManifestPointer;
  readonly entry: JsonObject;
  /** The model's file; missing when the project doesn't hold it. */
  readonly asset?: ProjectAsset;
}
