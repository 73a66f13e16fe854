/*
 * Builds small scenes by hand, bakes them and compares the bounds before and after, or against
 * bounds worked out on paper. The scenes cover nested and mirrored meshes, whole-number positions,
 * bones and instances; a last test covers the first fit to a length. Cubes of side 2 around the
 * origin keep the expected numbers simple.
 */
import {
  Bone,
  Box3,
  BoxGeometry,
  BufferAttribute,
  type BufferGeometry,
  Group,
  InstancedMesh,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Skeleton,
  SkinnedMesh,
  Vector3,
} from 'three';
import { expect, test } from 'vitest';
import { bakeSceneTransforms } from './bakeSceneTransforms';
import { fitToLength } from './placeAsset';

const box = () => new Mesh(new BoxGeometry(2, 2, 2), new MeshBasicMaterial());
/**
 * The `true` measures vertex by vertex, which takes bones and rotations into account instead of
 * turning a ready-made box. Rounding to five places hides floating-point noise.
 */
const boundsOf = (object: Object3D) => {
  const { min, max } = new Box3().setFromObject(object, true);
  return [min.toArray(), max.toArray()].map((point) => point.map((value) => +value.toFixed(5)));
};
/**
 * Direct children only, so a mesh still hanging below another one would be missed and fail the
 * comparison.
 */
const meshesOf = (root: Object3D) => root.children.filter((child) => child instanceof Mesh);

/** Positive when the triangles of a closed surface look outwards. */
function volume(geometry: BufferGeometry): number {
  const positions = geometry.getAttribute('position');
  const corner = (i: number) =>
    new Vector3().fromBufferAttribute(positions, geometry.index!.getX(i));
  let sum = 0;
  for (let i = 0; i < geometry.index!.count; i += 3) {
    // Adds the signed volume of the tetrahedron between the origin and each triangle. Reversing a
    // triangle's order flips its sign, so a cube of side 2 gives 8, or -8 when wound inwards.
    sum += corner(i).dot(corner(i + 1).cross(corner(i + 2))) / 6;
  }
  return sum;
}

test('meshes below meshes stay where the file puts them, with their placement in their vertices', () => {
  const root = new Group();
  const [outer, inner] = [box(), box()];
  const between = new Group();
  root.add(outer.add(between.add(inner)));
  outer.position.set(10, 0, 0);
  // The negative factor mirrors both meshes and doubles their width. The inner one ends at x 8 to
  // 12 and y 4 to 6: its offset of 5 is turned onto y, then moved by 10 along x.
  outer.scale.set(-2, 1, 1);
  between.rotation.z = Math.PI / 2;
  inner.position.set(5, 0, 0);
  // The root is measured first because that refreshes the world matrices on the way down, which
  // measuring `inner` alone would not do for its parents.
  const before = [root, inner].map(boundsOf);
  const { geometry } = inner;

  bakeSceneTransforms(root);
  expect(meshesOf(root)).toEqual([outer, inner]);
  expect([root, inner].map(boundsOf)).toEqual(before);
  for (const mesh of [outer, inner]) {
    expect(mesh.matrixWorld.equals(new Matrix4())).toBe(true);
    // Twice the cube's 8, and positive only if the triangles were turned round after the
    // mirroring.
    expect(volume(mesh.geometry)).toBeCloseTo(16);
  }
  // The geometry the mesh had before is untouched, as baking works on a copy.
  expect(geometry.getAttribute('position')).toEqual(box().geometry.getAttribute('position'));
});

test('positions stored as whole numbers take any placement', () => {
  const root = new Group();
  const mesh = box();
  const { array } = mesh.geometry.getAttribute('position');
  // As a normalised attribute, 32767 reads back as 1. A baked value of 100 lies far outside that
  // range, so the result has to be stored as floats.
  const whole = Int16Array.from(array, (value) => value * 32767);
  mesh.geometry.setAttribute('position', new BufferAttribute(whole, 3, true));
  mesh.scale.setScalar(100);
  root.add(mesh);
  bakeSceneTransforms(root);
  expect(boundsOf(root)).toEqual([
    [-100, -100, -100],
    [100, 100, 100],
  ]);
});

test('a surface on bones becomes a plain one as its bones hold it', () => {
  const root = new Group();
  const geometry = new BoxGeometry(2, 2, 2);
  const { count } = geometry.getAttribute('position');
  geometry.setAttribute('skinIndex', new BufferAttribute(new Uint16Array(count * 4), 4));
  // Each vertex has four weights; the first is 1 and its bone index 0, so the single bone carries
  // the whole surface. Raised by 3, it takes y from -1..1 to 2..4.
  const weights = Float32Array.from({ length: count * 4 }, (_, i) => (i % 4 === 0 ? 1 : 0));
  geometry.setAttribute('skinWeight', new BufferAttribute(weights, 4));
  const strap = new SkinnedMesh(geometry, new MeshBasicMaterial());
  const bone = new Bone();
  root.add(strap, bone);
  strap.bind(new Skeleton([bone], [new Matrix4()]), new Matrix4());
  bone.position.y = 3;
  // Of a mesh with bones, its own scale says nothing.
  strap.scale.setScalar(100);

  bakeSceneTransforms(root);
  expect(meshesOf(root)[0]).not.toBeInstanceOf(SkinnedMesh);
  expect(boundsOf(root)).toEqual([
    [-1, 2, -1],
    [1, 4, 1],
  ]);
});

test('repeated parts keep their places', () => {
  const root = new Group();
  const links = new InstancedMesh(new BoxGeometry(2, 2, 2), new MeshBasicMaterial(), 2);
  links.setMatrixAt(0, new Matrix4().makeTranslation(-5, 0, 0));
  links.setMatrixAt(1, new Matrix4().makeTranslation(5, 0, 0));
  // The scale acts before the turn: offsets of 5 become 10 and half widths 2, giving 12 to either
  // side, which the quarter turn then lays along y.
  links.rotation.z = Math.PI / 2;
  links.scale.set(2, 1, 1);
  bakeSceneTransforms(root.add(links));
  expect(boundsOf(root)).toEqual([
    [-1, -12, -1],
    [1, 12, 1],
  ]);
});

test('the first fit forgets an earlier placement, and stands for nothing at all too', () => {
  const group = new Group();
  group.position.set(1, 2, 3);
  group.rotation.x = 1;
  const mesh = box();
  mesh.scale.x = 0.6;
  mesh.position.y = 7;
  group.add(mesh);
  fitToLength(group, 0.5);
  // The longest side of the mesh is 2, so a length of 0.5 needs a scale of 0.25, with nothing left
  // of the old position and rotation.
  expect(group.matrixWorld.equals(new Matrix4().makeScale(0.25, 0.25, 0.25))).toBe(true);
  group.clear();
  fitToLength(group, 0.5);
  // An empty group has no length to divide by and gets the wanted length itself as its scale.
  expect(group.scale.toArray()).toEqual([0.5, 0.5, 0.5]);
});
