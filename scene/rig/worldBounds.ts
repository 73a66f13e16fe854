import {
  Box3,
  type BufferGeometry,
  Matrix4,
  type Mesh,
  type Object3D,
  type SkinnedMesh,
} from 'three';

const part = new Box3();
const move = new Matrix4();

/** The box around an object as it stands now, in scene units; skinned meshes in the pose of their bones. */
export function worldBounds(object: Object3D, box = new Box3()): Box3 {
  box.makeEmpty();
  object.updateWorldMatrix(true, true);
  object.traverse((child) => {
    if ((child as Partial<SkinnedMesh>).isSkinnedMesh) addSkin(box, child as SkinnedMesh);
    else if ((child as Partial<Mesh>).geometry) addShape(box, child as Mesh);
  });
  return box;
}

function addShape(box: Box3, { geometry, matrixWorld }: Mesh): void {
  if (!geometry.boundingBox) geometry.computeBoundingBox();
  if (geometry.boundingBox) box.union(part.copy(geometry.boundingBox).applyMatrix4(matrixWorld));
}

function addSkin(box: Box3, { geometry, skeleton, bindMatrix }: SkinnedMesh): void {
  for (const [joint, held] of heldByJoints(geometry)) {
    const bone = skeleton.bones[joint];
    const toBone = skeleton.boneInverses[joint];
    if (!bone || !toBone) continue;
    move.multiplyMatrices(bone.matrixWorld, toBone).multiply(bindMatrix);
    box.union(part.copy(held).applyMatrix4(move));
  }
}

const known = new WeakMap<BufferGeometry, ReadonlyMap<number, Box3>>();

/** What each bone holds, found once: going through all vertices in every frame would take too long. */
function heldByJoints(geometry: BufferGeometry): ReadonlyMap<number, Box3> {
  const found = known.get(geometry);
  if (found) return found;
  const boxes = new Map<number, Box3>();
  const { position, skinIndex, skinWeight } = geometry.attributes;
  for (let vertex = 0; position && skinIndex && skinWeight && vertex < position.count; vertex++) {
    for (let slot = 0; slot < 4; slot++) {
      if (skinWeight.getComponent(vertex, slot) === 0) continue;
      const joint = skinIndex.getComponent(vertex, slot);
      const held = boxes.get(joint) ?? new Box3();
      boxes.set(joint, held);
      part.min.fromBufferAttribute(position, vertex);
      held.expandByPoint(part.min);
    }
  }
  known.set(geometry, boxes);
  return boxes;
}
