/*
 * Guards the face and head tables, first by fixed counts and sample rows, then by topology and
 * volume. Where winding is consistent, two triangles that share an edge run along it in opposite
 * directions, so an edge without its reverse lies on a border. The face must have such a border
 * along its oval, and the head must have none.
 */
import { Vector3 } from 'three';
import { describe, expect, it } from 'vitest';
import {
  CANONICAL_FACE_TRIANGLES,
  CANONICAL_FACE_UVS,
  CANONICAL_FACE_VERTICES,
} from './canonicalFaceMesh';
import { faceBounds, faceOvalAspect, LANDMARK_GROUPS, landmarkPosition } from './faceLandmarks';
import { HEAD_OCCLUDER_TRIANGLES, HEAD_OCCLUDER_VERTICES } from './headOccluderMesh';

/** Every directed edge of a triangle list, as "from>to". */
function directedEdges(triangles: ArrayLike<number>): string[] {
  const edges: string[] = [];
  for (let at = 0; at < triangles.length; at += 3) {
    const [a, b, c] = [triangles[at], triangles[at + 1], triangles[at + 2]];
    edges.push(`${a}>${b}`, `${b}>${c}`, `${c}>${a}`);
  }
  return edges;
}

const reversed = (edge: string) => edge.split('>').reverse().join('>');

describe('the canonical face', () => {
  it('is the published mesh in the published order', () => {
    expect(CANONICAL_FACE_VERTICES).toHaveLength(468);
    expect(CANONICAL_FACE_TRIANGLES).toHaveLength(898 * 3);
    expect(CANONICAL_FACE_TRIANGLES.slice(0, 3)).toEqual([173, 155, 133]);
    expect(landmarkPosition(1)).toEqual([0, -1.126865, 7.475604]);
    expect(landmarkPosition(454)).toEqual([7.664182, 0.673132, -2.435867]);
    expect(landmarkPosition(468)).toBeUndefined();
    expect(CANONICAL_FACE_UVS[152]).toEqual([0.49998, 0.95445]);
    expect(CANONICAL_FACE_UVS[234]![0]).toBe(0.00756);
    expect(faceBounds.width).toBeCloseTo(15.48619, 6);
    expect(faceOvalAspect).toBeCloseTo(0.87665, 5);
  });

  it('has outlines that follow its edges, and the oval for its only border', () => {
    const edges = new Set(directedEdges(CANONICAL_FACE_TRIANGLES));
    const { FACE_OVAL, LEFT_EYEBROW, RIGHT_EYE, LIPS_OUTER, LIPS_INNER } = LANDMARK_GROUPS;
    for (const outline of [FACE_OVAL, LEFT_EYEBROW, RIGHT_EYE, LIPS_OUTER, LIPS_INNER]) {
      outline.forEach((vertex, i) => {
        const edge = `${vertex}>${outline[(i + 1) % outline.length]}`;
        // An outline may run with or against the winding, so either direction will do; the modulo
        // also checks the step from last to first.
        expect(edges.has(edge) || edges.has(reversed(edge)), edge).toBe(true);
      });
    }
    // Only the set of end points is compared here; that the oval's order follows mesh edges was
    // tested above.
    const border = [...edges].filter((edge) => !edges.has(reversed(edge)));
    expect(new Set(border.flatMap((edge) => edge.split('>').map(Number)))).toEqual(
      new Set(FACE_OVAL),
    );
  });
});

describe('the head', () => {
  it('closes the face into one outward-facing sphere', () => {
    expect(HEAD_OCCLUDER_VERTICES).toHaveLength(675 * 3);
    expect(HEAD_OCCLUDER_TRIANGLES).toHaveLength(1346 * 3);
    const edges = directedEdges(HEAD_OCCLUDER_TRIANGLES);
    const distinct = new Set(edges);
    // A repeated directed edge would mean neighbours with clashing winding, or more than two
    // triangles on one edge.
    expect(distinct.size).toBe(edges.length);
    expect(edges.every((edge) => distinct.has(reversed(edge)))).toBe(true);
    // Euler's formula for a sphere, V − E + F = 2. Every edge is listed once in each direction, so
    // E is 4038 / 2 = 2019, and 675 − 2019 + 1346 = 2.
    expect(new Set(HEAD_OCCLUDER_TRIANGLES).size - edges.length / 2 + 1346).toBe(2);

    const point = (vertex = 0) => new Vector3().fromArray(HEAD_OCCLUDER_VERTICES, vertex * 3);
    let volume = 0;
    for (let at = 0; at < HEAD_OCCLUDER_TRIANGLES.length; at += 3) {
      const [a, b, c] = HEAD_OCCLUDER_TRIANGLES.subarray(at, at + 3);
      // This is the signed volume of the tetrahedron between the triangle and the origin. Over a
      // closed mesh the sum is the enclosed volume, and it would be negative if the triangles
      // faced inwards.
      volume += point(a).dot(point(b).cross(point(c))) / 6;
    }
    expect(volume).toBeGreaterThan(4100);
    expect(volume).toBeLessThan(4300);
  });

  it('keeps to its bounds and joins', () => {
    const axis = (offset: number) => [...HEAD_OCCLUDER_VERTICES].filter((_, i) => i % 3 === offset);
    // Lists the minimum and maximum of x, then of y, then of z.
    const bounds = [0, 1, 2].flatMap((i) => [Math.min(...axis(i)), Math.max(...axis(i))]);
    expect(bounds.map((value) => Number(value.toFixed(4)))).toEqual([
      -7.8162, 7.7431, -9.4034, 15.2106, -14.8187, 7.5866,
    ]);
    // These are triangles 898 to 901, straight after as many as the face has. Each joins face
    // vertices such as 356 and 454 to ones numbered above 467, which only the head has.
    expect([...HEAD_OCCLUDER_TRIANGLES.subarray(898 * 3, 902 * 3)]).toEqual([
      356, 454, 503, 356, 503, 494, 400, 377, 497, 400, 497, 502,
    ]);
  });
});
