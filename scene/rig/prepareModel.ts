import { type Mesh, type Object3D, SkinnedMesh, Vector3 } from 'three';
import { clone } from 'three/addons/utils/SkeletonUtils.js';
import type { Vec3 } from '../../base/json';
import type { ProjectAsset } from '../../document/projectRecord';
import { worldBounds } from './worldBounds';

export interface PreparedModel {
  readonly object: Object3D;
  /** Found just now, for a model that still waits for its centring offset. */
  readonly measuredCentre: Vec3 | undefined;
}

/** A copy of a loaded model for one place on stage, with a skeleton of its own. */
export function prepareModel(
  loaded: Object3D,
  { centerOffset, autoRecenter }: Pick<ProjectAsset, 'centerOffset' | 'autoRecenter'>,
): PreparedModel {
  const object = clone(loaded);
  object.traverse((part) => {
    // Bones carry a mesh out of the bounds that it was made with.
    if ((part as Mesh).isMesh) part.frustumCulled = false;
    if ((part as Partial<SkinnedMesh>).isSkinnedMesh) part.raycast = raycastAsPosed;
  });
  if (centerOffset) {
    object.position.set(...centerOffset).negate();
    return { object, measuredCentre: undefined };
  }
  const measuredCentre = autoRecenter ? measureCentre(object) : undefined;
  if (measuredCentre) object.position.sub(new Vector3(...measuredCentre));
  return { object, measuredCentre };
}

/** A skin's bounds are found once and kept, whatever its bones do afterwards. */
function raycastAsPosed(this: Object3D, ...found: Parameters<Object3D['raycast']>): void {
  const skin = this as SkinnedMesh;
  skin.computeBoundingSphere();
  SkinnedMesh.prototype.raycast.apply(skin, found);
}

/** All else a copy shares with the loaded model. */
export function disposeSkeletons(copy: Object3D): void {
  copy.traverse((part) => (part as Partial<SkinnedMesh>).skeleton?.dispose());
}

function measureCentre(object: Object3D): Vec3 | undefined {
  const box = worldBounds(object);
  return box.isEmpty() ? undefined : box.getCenter(new Vector3()).toArray();
}
