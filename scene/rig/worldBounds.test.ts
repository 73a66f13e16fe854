import { Bone, BufferGeometry, Float32BufferAttribute, Skeleton, SkinnedMesh } from 'three';
import { expect, test } from 'vitest';
import { worldBounds } from './worldBounds';

test('the box of a skinned model follows its bones', () => {
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new Float32BufferAttribute([0, 0, 0, 1, 4, 0], 3));
  geometry.setAttribute('skinIndex', new Float32BufferAttribute([0, 0, 0, 0, 1, 0, 0, 0], 4));
  geometry.setAttribute('skinWeight', new Float32BufferAttribute([1, 0, 0, 0, 1, 0, 0, 0], 4));
  const [root, tip] = [new Bone(), new Bone()];
  tip.position.y = 2;
  const mesh = new SkinnedMesh(geometry);
  mesh.add(root.add(tip));
  mesh.updateMatrixWorld(true);
  mesh.bind(new Skeleton([root, tip]));
  expect(worldBounds(mesh).max.toArray()).toEqual([1, 4, 0]);
  tip.position.y = 5;
  mesh.position.x = 10;
  expect(worldBounds(mesh).max.toArray()).toEqual([11, 7, 0]);
});
