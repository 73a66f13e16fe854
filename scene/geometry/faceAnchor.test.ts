/*
 * Checks how anchor data becomes a place and a direction on the face, first through the anchor
 * frames, then through pin placement, and how glue defaults are filled in. Expected positions come
 * from the landmark table, either directly or blended by a small helper, rather than from the
 * frames under test.
 */
import { Vector3 } from 'three';
import { describe, expect, it } from 'vitest';
import type { Vec3 } from '../../base/json';
import { FACE_ANCHOR_PRESETS } from '../../document/manifest/faceAnchorPresets';
import {
  presetAnchorFrame,
  resolveAnchorFrame,
  triangleAnchorFrame,
  triangleNormal,
} from './anchorFrames';
import { CANONICAL_FACE_TRIANGLES } from './canonicalFaceMesh';
import { missingGlueDefaults, withGlueDefaults } from './faceAnchor';
import { landmarkPosition } from './faceLandmarks';
import { pinPlacement } from './pinPlacement';

const noseTip = landmarkPosition(1)!;

/**
 * Blends the corners without scaling, so the weights given here must already add up to 1.
 */
const weighted = (triangle: number, weights: Vec3) =>
  CANONICAL_FACE_TRIANGLES.slice(triangle * 3, triangle * 3 + 3).reduce(
    (sum, vertex, i) => sum.addScaledVector(new Vector3(...landmarkPosition(vertex)!), weights[i]!),
    new Vector3(),
  );

describe('face points', () => {
  it('gives every preset a right-handed frame that looks out of the face', () => {
    for (const { id } of FACE_ANCHOR_PRESETS) {
      const [tangent, bitangent, normal] = presetAnchorFrame(id)!.basis.map(
        (axis) => new Vector3(...axis),
      );
      // For unit axes at right angles, a left-handed frame would give the negated normal, at
      // distance 2.
      expect(tangent!.clone().cross(bitangent!).distanceTo(normal!), id).toBeLessThan(1e-9);
      // A component above 0.2 keeps the normal within about 78 degrees of +Z, and the tangent
      // equally close to +X.
      expect(normal!.z, id).toBeGreaterThan(0.2);
      expect(tangent!.x, id).toBeGreaterThan(0.2);
    }
  });

  // Each row pairs raw weights with their scaled form: 2, 1, 1 over a total of 4 gives 0.5, 0.25,
  // 0.25.
  it.each([
    [undefined, [1 / 3, 1 / 3, 1 / 3]],
    [
      [2, 1, 1],
      [0.5, 0.25, 0.25],
    ],
    [
      [1, -1, 1],
      [0.5, 0, 0.5],
    ],
  ])('places triangle weights %j', (bary, weights) => {
    const frame = resolveAnchorFrame({ triangle: { index: 0, bary } });
    const place = new Vector3(...frame!.position);
    expect(place.distanceTo(weighted(0, weights as unknown as Vec3))).toBeLessThan(1e-9);
  });

  it('has no frame for points off the face', () => {
    // The 898 triangles are numbered from 0, so 897 is the last valid index; likewise vertex 468
    // is one past the end.
    for (const index of [898, 1.5, -1]) expect(triangleAnchorFrame(index)).toBeUndefined();
    expect(triangleAnchorFrame(0, [0, 0, 0])).toBeUndefined();
    expect(resolveAnchorFrame({ vertex: 468 })).toBeUndefined();
    expect(resolveAnchorFrame({ triangle: { index: 'x' } })).toBeUndefined();
  });

  it('has one normal whichever way round a triangle is listed', () => {
    const [a, b, c] = [1, 2, 44].map((point) => new Vector3(...landmarkPosition(point)!));
    // Swapping two corners negates the cross product, and the turn away from the head centre
    // undoes that.
    expect(triangleNormal(a!, b!, c!)).toEqual(triangleNormal(a!, c!, b!));
  });
});

describe('pinning a model', () => {
  const offset = { position: [0, 1, 0], rotation: [0, 0, 90] };

  // The name in other letter case is expected to give the same result as no anchor: the nose tip
  // without the offset. In the broken offset a single null voids the whole vector, so 1 and 2 are
  // dropped too.
  it.each([
    ['no anchor', undefined, noseTip, [0, 0, 0]],
    ['the head centre', 'canonical', [0, 0, 0], [0, 0, 0]],
    ['a named point', { preset: 'noseTip', offset }, noseTip, [0, 1, 0]],
    ['a name in other letter case', { preset: 'NoseTip', offset }, noseTip, [0, 0, 0]],
    [
      'a vertex behind an unknown name',
      { preset: 'x', vertex: 152, offset },
      landmarkPosition(152),
      [0, 1, 0],
    ],
    [
      'a broken offset',
      { preset: 'headCenter', offset: { position: [1, null, 2] } },
      [0, 0, 0],
      [0, 0, 0],
    ],
  ])('puts %s at its place', (_, anchor, position, offsetPosition) => {
    const placement = pinPlacement(anchor);
    expect(placement.position).toEqual(position);
    expect(placement.offsets.position).toEqual(offsetPosition);
    // None of these anchors asks for PositionAndDirection, so no turn is expected.
    expect(placement.orientation).toBeUndefined();
  });

  it('turns the model with the surface when asked', () => {
    const { orientation } = pinPlacement({
      preset: 'cheekLeft',
      orientation: 'PositionAndDirection',
    });
    const [tangent, , normal] = presetAnchorFrame('cheekLeft')!.basis;
    const turned = (axis: Vec3) => new Vector3(...axis).applyQuaternion(orientation!);
    // The model's own +Z must land on the surface normal and its +X on the tangent, which together
    // fix the whole rotation.
    expect(turned([0, 0, 1]).distanceTo(new Vector3(...normal))).toBeLessThan(1e-6);
    expect(turned([1, 0, 0]).distanceTo(new Vector3(...tangent))).toBeLessThan(1e-6);
  });

  it('adds only the glue settings that are missing', () => {
    const anchor = { glue: true, glueLift: 0.2 };
    // The given lift of 0.2 wins over the default of 0.6, since only null or undefined counts as
    // missing.
    expect(withGlueDefaults(anchor)).toEqual({ glue: true, glueLift: 0.2, glueHug: 0 });
    expect(missingGlueDefaults(anchor)).toEqual({ glueHug: 0 });
    expect(missingGlueDefaults(undefined)).toEqual({ glueLift: 0.6, glueHug: 0 });
  });
});
