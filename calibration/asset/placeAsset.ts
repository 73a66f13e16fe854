import { Box3, type Object3D, Vector3 } from 'three';

/** Back to the size and place that the asset has in its file. */
export function resetPlacement(group: Object3D): void {
  group.position.set(0, 0, 0);
  group.quaternion.identity();
  group.scale.set(1, 1, 1);
  group.updateWorldMatrix(true, true);
}

/** Gives the longest side of what the group holds this length. */
export function fitToLength(group: Object3D, length: number): void {
  resetPlacement(group);
  const size = new Box3().setFromObject(group).getSize(new Vector3());
  group.scale.setScalar(length / (Math.max(size.x, size.y, size.z) || 1));
  group.updateWorldMatrix(true, true);
}
