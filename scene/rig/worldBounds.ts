import { Box3, type BufferGeometry, Matrix4, Mesh, type Object3D, type SkinnedMesh } from 'three';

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

function addShape(box: Box3, mesh: Mesh): void {
  const { geometry, matrixWorld } = mesh;
  const shape = hasShapes(mesh) ? heldByJoints(mesh).get(whole) : boxOf(geometry);
  if (shape) box.union(part.copy(shape).applyMatrix4(matrixWorld));
}

function boxOf(geometry: BufferGeometry): Box3 | null {
  if (!geometry.boundingBox) geometry.computeBoundingBox();
  return geometry.boundingBox;
}

function addSkin(box: Box3, mesh: SkinnedMesh): void {
  const { skeleton, bindMatrix } = mesh;
  for (const [joint, held] of heldByJoints(mesh)) {
    const bone = skeleton.bones[joint];
    const toBone = skeleton.boneInverses[joint];
    if (!bone || !toBone) continue;
    move.multiplyMatrices(bone.matrixWorld, toBone).multiply(bindMatrix);
    box.union(part.copy(held).applyMatrix4(move));
  }
}

/** Its geometry's own box is of no use then: that has room for all shapes at once, or for none. */
const hasShapes = ({ geometry, morphTargetInfluences }: Mesh) =>
  !!geometry.morphAttributes.position && !!morphTargetInfluences;

interface HeldShape {
  /** How far each morph target had its way when the boxes were found. */
  readonly influences: readonly number[];
  readonly boxes: ReadonlyMap<number, Box3>;
}

const known = new WeakMap<BufferGeometry | Mesh, HeldShape>();
/** Stands for the one joint of what has none. */
const whole = 0;

/** What each bone holds, found once a shape: going through all vertices in every frame would take too long. */
function heldByJoints(mesh: Mesh): ReadonlyMap<number, Box3> {
  const influences = hasShapes(mesh) ? (mesh.morphTargetInfluences ?? []) : [];
  // Copies share the geometry, but each has a shape of its own.
  const owner = influences.length > 0 ? mesh : mesh.geometry;
  const found = known.get(owner);
  if (found?.influences.every((value, target) => value === influences[target])) return found.boxes;
  const boxes = new Map<number, Box3>();
  const { position, skinIndex, skinWeight } = mesh.geometry.attributes;
  const hold = (joint: number) => {
    const held = boxes.get(joint) ?? new Box3();
    boxes.set(joint, held);
    held.expandByPoint(part.min);
  };
  for (let vertex = 0; position && vertex < position.count; vertex++) {
    // Not the skin's own way, which moves the bones, too.
    Mesh.prototype.getVertexAttribute.call(mesh, 'position', vertex, part.min);
    if (!skinIndex || !skinWeight) hold(whole);
    for (let slot = 0; skinIndex && skinWeight && slot < 4; slot++) {
      if (skinWeight.getComponent(vertex, slot) !== 0) hold(skinIndex.getComponent(vertex, slot));
    }
  }
  known.set(owner, { influences: [...influences], boxes });
  return boxes;
}
