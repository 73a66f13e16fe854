/*
 * Checks that the measured box follows the bones, the mesh's own place and the morph influences.
 * Two points, at the origin and at (1, 4, 0), are enough to work out the expected corners by hand.
 */
import { Bone, BufferGeometry, Float32BufferAttribute, Mesh, Skeleton, SkinnedMesh } from 'three';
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
  // Binding takes the tip's place at height 2 as neutral, so the box still fits the plain
  // geometry.
  mesh.bind(new Skeleton([root, tip]));
  expect(worldBounds(mesh).max.toArray()).toEqual([1, 4, 0]);
  // Raised by 3, the tip takes its point from 4 to 7; the mesh's own step of 10 takes x from 1 to
  // 11.
  tip.position.y = 5;
  mesh.position.x = 10;
  expect(worldBounds(mesh).max.toArray()).toEqual([11, 7, 0]);
});

test('the box of a model with face shapes fits its present shape, with bones and without', () => {
  const geometry = new BufferGeometry();
  geometry.setAttribute('position', new Float32BufferAttribute([0, 0, 0, 1, 4, 0], 3));
  geometry.morphAttributes.position = [new Float32BufferAttribute([0, 0, 0, 6, 0, 0], 3)];
  geometry.morphTargetsRelative = true;
  const skinned = geometry.clone();
  skinned.setAttribute('skinIndex', new Float32BufferAttribute([0, 0, 0, 0, 0, 0, 0, 0], 4));
  skinned.setAttribute('skinWeight', new Float32BufferAttribute([1, 0, 0, 0, 1, 0, 0, 0], 4));
  const skin = new SkinnedMesh(skinned);
  const bone = new Bone();
  skin.add(bone);
  skin.bind(new Skeleton([bone]));
  for (const mesh of [new Mesh(geometry), skin]) {
    // The shape adds 6 to x, so half of it gives 1 + 3 = 4. The last 0 shows that a box found for
    // another influence isn't kept.
    const widths = [0, 0.5, 1, 0].map((influence) => {
      mesh.morphTargetInfluences = [influence];
      return worldBounds(mesh).max.x;
    });
    expect(widths).toEqual([1, 4, 7, 1]);
  }
});
