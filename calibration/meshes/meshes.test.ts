/*
 * Checks the stored meshes after unpacking: their extents, their first vertex and triangles, and
 * whether their surfaces are closed. Open edges are counted from the index alone, by looking for
 * the same edge running the other way. The mirrored foot is compared with the right one, and the
 * measures are checked against numbers, including those for unknown profile names and an empty
 * mesh.
 */
import type { BufferGeometry } from 'three';
import { expect, test } from 'vitest';
import {
  buildFootReference,
  buildOccluder,
  footReferenceCentre,
  footReferenceLength,
  occluderBounds,
  occluderCentre,
  occluderLargestExtent,
} from './footMeshes';
import { boundsOfPositions } from './meshRecord';
import { buildWristReference, wristReferenceCentre, wristReferenceWidth } from './wristMesh';

/** Edges that have a triangle on one side only. Where surfaces cross, there are fewer edges than corners. */
function countOpenEdges({ index }: BufferGeometry): number {
  const corners = index!.array;
  // From a corner to the next one of the same triangle, wrapping round: place 5 gives corners 5
  // and 3.
  const edgeFrom = (place: number) => [
    corners[place]!,
    corners[place - (place % 3) + ((place + 1) % 3)]!,
  ];
  // One number for a directed edge; distinct as long as vertex numbers stay below a million.
  const key = ([a, b]: number[]) => a! * 1e6 + b!;
  const edges = new Set(Array.from(corners, (_, place) => key(edgeFrom(place))));
  // An edge that ran twice in the same direction would be lost in the set. That happens where
  // neighbours are wound differently or more than two triangles meet.
  expect(edges.size).toBe(corners.length);
  // In a closed surface the neighbouring triangle runs along the shared edge in reverse, so an
  // edge without its reverse is open.
  return corners.filter((_, place) => !edges.has(key(edgeFrom(place).reverse()))).length;
}

const boundsOf = ({ boundingBox }: BufferGeometry) =>
  [boundingBox!.min, boundingBox!.max].map((point) =>
    point.toArray().map((value) => +value.toFixed(4)),
  );

/**
 * The number of open edges expected of each occluder.
 */
const profiles = { standard: 0, dense: 9, legcolumn: 24 };

test('every part is one surface within its bounds, open where it should be', () => {
  const foot = buildFootReference();
  expect(boundsOf(foot)).toEqual([
    [-0.053, -0.0323, -0.1693],
    [0.0489, 0.0843, 0.077],
  ]);
  const start = [...foot.getAttribute('position').array.slice(0, 3)];
  expect(start.map((value) => +value.toFixed(5))).toEqual([-0.02862, -0.00094, 0.06446]);
  expect([...foot.index!.array.slice(0, 6)]).toEqual([0, 1, 2, 3, 4, 5]);
  expect(countOpenEdges(foot)).toBe(0);
  expect(countOpenEdges(buildWristReference())).toBe(0);
  for (const [profile, openEdges] of Object.entries(profiles)) {
    const occluder = buildOccluder(profile);
    const { min, max } = occluderBounds(profile);
    expect(boundsOf(occluder)).toEqual([min, max]);
    expect(countOpenEdges(occluder)).toBe(openEdges);
  }
});

test('the left side is the mirrored right one, and its middle lies opposite', () => {
  const [right, left] = [buildFootReference(), buildFootReference(true)];
  expect(boundsOf(left)).toEqual([
    [-0.0489, -0.0323, -0.1693],
    [0.053, 0.0843, 0.077],
  ]);
  // Mirrored triangles look inwards.
  expect(left.getAttribute('normal').getY(0)).toBeCloseTo(-right.getAttribute('normal').getY(0));
  // The index stays the same while x is negated, and this is what turns the winding round.
  expect(left.index!.array.every((corner, i) => corner === right.index!.array[i])).toBe(true);
  expect(occluderCentre('dense', true)[0]).toBe(-occluderCentre('dense', false)[0]);
});

test('measures that views and first fits go by', () => {
  expect(footReferenceLength()).toBeCloseTo(0.2463, 10);
  expect(footReferenceCentre()[2]).toBeCloseTo(-0.04615, 10);
  expect(occluderLargestExtent('dense')).toBeCloseTo(0.183, 10);
  // Neither is an own member of the table, though "toString" is inherited; both must fall back to
  // legcolumn.
  for (const unknown of ['', 'toString']) {
    expect(occluderLargestExtent(unknown)).toBeCloseTo(0.2743, 10);
    expect(buildOccluder(unknown).index!.count).toBe(buildOccluder('legcolumn').index!.count);
  }
  // The hand lies towards -Z and is what makes the mesh as wide as it is.
  expect(wristReferenceWidth()).toBeGreaterThan(0.08);
  expect(wristReferenceWidth()).toBeLessThan(0.12);
  expect(wristReferenceCentre()[2]).toBeLessThan(0);
  // With no positions the starting values remain, so min lies above max.
  expect(boundsOfPositions([])).toEqual({
    min: [Infinity, Infinity, Infinity],
    max: [-Infinity, -Infinity, -Infinity],
  });
});
