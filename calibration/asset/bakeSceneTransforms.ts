import {
  BufferAttribute,
  type BufferGeometry,
  InstancedMesh,
  Matrix4,
  Mesh,
  type Object3D,
  type SkinnedMesh,
  Vector3,
  Vector4,
} from 'three';

/** Hangs every mesh directly under the root, with its placement in its vertices. */
export function bakeSceneTransforms(root: Object3D): void {
  root.updateWorldMatrix(true, false);
  // The one of the two updates that surfaces on bones take part in.
  root.updateMatrixWorld(true);
  const toRoot = root.matrixWorld.clone().invert();
  const meshes: Mesh[] = [];
  root.traverse((object) => {
    if (object !== root && object instanceof Mesh) meshes.push(object);
  });
  // Before anything moves: a mesh below another one would otherwise move twice.
  const baked = meshes.map((mesh) => bakeMesh(mesh, toRoot.clone().multiply(mesh.matrixWorld)));
  for (const mesh of meshes) {
    for (const child of [...mesh.children]) if (!(child instanceof Mesh)) root.attach(child);
  }
  for (const mesh of meshes) mesh.removeFromParent();
  place(root);
  for (const mesh of baked) {
    place(mesh);
    root.add(mesh);
  }
  root.updateWorldMatrix(true, true);
}

function place(object: Object3D): void {
  object.position.set(0, 0, 0);
  object.quaternion.identity();
  object.scale.set(1, 1, 1);
}

function bakeMesh(mesh: Mesh, placement: Matrix4): Mesh {
  const geometry = bakeGeometry(mesh, placement);
  // Bones would go on placing the surface that now has its place.
  const baked = (mesh as Partial<SkinnedMesh>).isSkinnedMesh
    ? new Mesh().copy(mesh as Mesh, false)
    : mesh;
  baked.geometry = geometry;
  baked.morphTargetInfluences = undefined;
  baked.morphTargetDictionary = undefined;
  if (baked instanceof InstancedMesh) bakeInstances(baked, placement);
  return baked;
}

/** A copy with the surface as its bones and morph targets hold it, turned into the root's space. */
function bakeGeometry(mesh: Mesh, placement: Matrix4): BufferGeometry {
  const geometry = mesh.geometry.clone();
  for (const name of ['position', 'normal', 'tangent']) {
    const attribute = mesh.geometry.getAttribute(name);
    if (!attribute) continue;
    // Compact models hold whole numbers, which the placement would overflow.
    const values = new Float32Array(attribute.count * attribute.itemSize);
    const value = attribute.itemSize === 4 ? new Vector4() : new Vector3();
    for (let i = 0; i < attribute.count; i++) {
      mesh.getVertexAttribute(name, i, value).toArray(values, i * attribute.itemSize);
    }
    geometry.setAttribute(name, new BufferAttribute(values, attribute.itemSize));
  }
  geometry.morphAttributes = {};
  geometry.deleteAttribute('skinIndex').deleteAttribute('skinWeight');
  geometry.applyMatrix4(placement);
  if (placement.determinant() < 0) turnInsideOut(geometry);
  return geometry;
}

/** A mirrored surface shows its inside until its triangles run the other way round. */
function turnInsideOut(geometry: BufferGeometry): void {
  const { count } = geometry.index ?? geometry.getAttribute('position');
  const corner = (place: number) => geometry.index?.getX(place) ?? place;
  const indices = Array.from({ length: count }, (_, place) =>
    corner(place % 3 === 0 ? place : place % 3 === 1 ? place + 1 : place - 1),
  );
  geometry.setIndex(indices);
  const tangents = geometry.getAttribute('tangent');
  for (let i = 0; i < (tangents?.count ?? 0); i++) tangents?.setW(i, -tangents.getW(i));
}

/** Each copy was placed within the mesh, whose own place is now inside the vertices. */
function bakeInstances(mesh: InstancedMesh, placement: Matrix4): void {
  const back = placement.clone().invert();
  const instance = new Matrix4();
  for (let i = 0; i < mesh.count; i++) {
    mesh.getMatrixAt(i, instance);
    mesh.setMatrixAt(i, instance.premultiply(placement).multiply(back));
  }
}
