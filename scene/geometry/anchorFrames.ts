/*
 * Turns an anchor description into a position on the canonical face and an orthonormal basis
 * there. `resolveAnchorFrame` chooses the preset, triangle or vertex route. The surface routes
 * gather a normal from triangle corners and a tangent from their UVs, and `anchorBasis` squares
 * the two up. Preset frames are built once for each lower-case id and then shared through a
 * module-level map, while triangle and vertex frames are worked out on each call.
 */
import { Vector3 } from 'three';
import { asList, asObject, isObject, type Vec3 } from '../../base/json';
import { anchorPresetId, FACE_ANCHOR_PRESETS } from '../../document/manifest/faceAnchorPresets';
import {
  CANONICAL_FACE_TRIANGLES,
  CANONICAL_FACE_UVS,
  CANONICAL_FACE_VERTICES,
} from './canonicalFaceMesh';

/** A point of the face and how the surface lies there. */
export interface AnchorFrame {
  /** Centimetres from the head centre. */
  readonly position: Vec3;
  /** Tangent, bitangent and outward normal: unit vectors of a right-handed frame. */
  readonly basis: readonly [Vec3, Vec3, Vec3];
}

interface SurfaceDirection {
  readonly normal: Vector3;
  readonly tangent: Vector3;
}

/**
 * These three are shared and also handed out as fallbacks, so clone them before calling any of
 * three's in-place methods.
 */
const right = new Vector3(1, 0, 0);
const up = new Vector3(0, 1, 0);
const front = new Vector3(0, 0, 1);

const vertexAt = (vertex: number) => new Vector3(...CANONICAL_FACE_VERTICES[vertex]!);

const sum = (vectors: readonly Vector3[]) =>
  vectors.reduce((total, vector) => total.add(vector), new Vector3());

/**
 * Gives undefined for a length that is nearly zero or not finite, which leaves the choice of a
 * fallback to the caller. The input stays unchanged.
 */
function normalised(vector: Vector3): Vector3 | undefined {
  const length = vector.length();
  return Number.isFinite(length) && length >= 0.00000001
    ? vector.clone().divideScalar(length)
    : undefined;
}

const triangleCount = CANONICAL_FACE_TRIANGLES.length / 3;

const triangleVertices = (triangle: number) =>
  CANONICAL_FACE_TRIANGLES.slice(triangle * 3, triangle * 3 + 3) as [number, number, number];

/** Points away from the head centre, whichever way round the corners are listed. */
export function triangleNormal(a: Vector3, b: Vector3, c: Vector3): Vector3 | undefined {
  const normal = normalised(b.clone().sub(a).cross(c.clone().sub(a)));
  // The head centre is the origin, so a negative dot product with a corner means that the normal
  // points inwards.
  return normal && normal.dot(a) < 0 ? normal.negate() : normal;
}

/** The direction in which u grows. */
function triangleTangent(corners: readonly [number, number, number]): Vector3 {
  const [a, b, c] = corners.map(vertexAt) as [Vector3, Vector3, Vector3];
  const [uvA, uvB, uvC] = corners.map((corner) => CANONICAL_FACE_UVS[corner]!);
  const [du1, dv1] = [uvB![0] - uvA![0], uvB![1] - uvA![1]];
  const [du2, dv2] = [uvC![0] - uvA![0], uvC![1] - uvA![1]];
  // Solves edge = du · T + dv · B for T over two edges. With (du, dv) of (1, 0) and (0, 1) the
  // determinant is 1 and T is simply b − a. Near zero the UV triangle has no area, and +X stands
  // in.
  const determinant = du1 * dv2 - du2 * dv1;
  if (Math.abs(determinant) < 0.000000001) return right;
  // `sub` and `multiplyScalar` change b and c in place, which works because `vertexAt` made new
  // vectors for this call.
  const along = b.sub(a).multiplyScalar(dv2).sub(c.sub(a).multiplyScalar(dv1));
  return normalised(along.divideScalar(determinant)) ?? right;
}

function triangleDirection(triangle: number): SurfaceDirection | undefined {
  const corners = triangleVertices(triangle);
  const [a, b, c] = corners.map(vertexAt);
  const normal = triangleNormal(a!, b!, c!);
  return normal && { normal, tangent: triangleTangent(corners) };
}

/** The mean direction of all triangles around the vertex. */
function vertexDirection(vertex: number): SurfaceDirection | undefined {
  const around: SurfaceDirection[] = [];
  for (let triangle = 0; triangle < triangleCount; triangle++) {
    const direction = triangleVertices(triangle).includes(vertex) && triangleDirection(triangle);
    if (direction) around.push(direction);
  }
  const normal = normalised(sum(around.map((direction) => direction.normal)));
  const tangent = normalised(sum(around.map((direction) => direction.tangent)));
  return normal && { normal, tangent: tangent ?? right };
}

function anchorBasis({ normal, tangent }: SurfaceDirection): AnchorFrame['basis'] {
  const n = normalised(normal) ?? normal;
  // A mean tangent need not lie in the surface, so it is projected onto the plane of n. If nothing
  // is left, up × n serves, which is +X for a normal of +Z; +X itself remains for a vertical
  // normal.
  const t =
    normalised(tangent.clone().projectOnPlane(n)) ?? normalised(up.clone().cross(n)) ?? right;
  // The order n × t keeps the frame right-handed: +Z × +X gives +Y.
  const b = n.clone().cross(t);
  return [t.toArray(), (normalised(b) ?? b).toArray(), n.toArray()];
}

/** A point on a triangle; weights count in the order of its corners, a third each unless given. */
export function triangleAnchorFrame(
  triangle: number,
  weights: readonly (number | undefined)[] = [],
): AnchorFrame | undefined {
  // The index can come straight from anchor data behind a cast, so `isInteger` is what turns away
  // strings and fractions.
  if (!Number.isInteger(triangle) || triangle < 0 || triangle >= triangleCount) return undefined;
  // Negative weights count as 0, and the parts are later divided by their total: [1, -1, 1]
  // becomes 1, 0, 1 over 2, so 0.5, 0, 0.5.
  const parts = [0, 1, 2].map((corner) => Math.max(0, weights[corner] ?? 1 / 3));
  const total = parts.reduce((all, part) => all + part, 0);
  // NaN passes through `Math.max` into the total and is stopped here.
  if (!(Number.isFinite(total) && total > 0.000001)) return undefined;
  const direction = triangleDirection(triangle);
  const position = sum(
    triangleVertices(triangle).map((vertex, corner) =>
      vertexAt(vertex).multiplyScalar(parts[corner]! / total),
    ),
  );
  return direction && { position: position.toArray(), basis: anchorBasis(direction) };
}

export function vertexAnchorFrame(vertex: number): AnchorFrame | undefined {
  const position = CANONICAL_FACE_VERTICES[vertex];
  const direction = position && vertexDirection(vertex);
  return direction && { position, basis: anchorBasis(direction) };
}

/**
 * An empty list would give NaN, so `buildPresetFrame` returns before it gets here with one.
 */
const centreOf = (vertices: readonly number[]): Vec3 =>
  sum(vertices.map(vertexAt)).divideScalar(vertices.length).toArray();

const plainBasis: AnchorFrame['basis'] = [right.toArray(), up.toArray(), front.toArray()];

/**
 * The id must already be in lower case, because both literals and the lookup compare against that
 * form.
 */
function buildPresetFrame(id: string): AnchorFrame | undefined {
  if (id === 'headcenter') return { position: [0, 0, 0], basis: plainBasis };
  if (id === 'facemeshcenter') {
    return { position: centreOf([...CANONICAL_FACE_VERTICES.keys()]), basis: plainBasis };
  }
  const vertices = FACE_ANCHOR_PRESETS.find((preset) => preset.id.toLowerCase() === id)?.vertices;
  if (!vertices?.length) return undefined;
  const around = vertices.map(vertexDirection).filter((direction) => direction !== undefined);
  return {
    position: centreOf(vertices),
    basis: anchorBasis({
      normal: normalised(sum(around.map(({ normal }) => normal))) ?? front,
      tangent: normalised(sum(around.map(({ tangent }) => tangent))) ?? right,
    }),
  };
}

const presetFrames = new Map<string, AnchorFrame | undefined>();

export function presetAnchorFrame(presetId: string): AnchorFrame | undefined {
  const id = presetId.toLowerCase();
  // Testing with `has` means that an unknown id, stored as undefined, is not searched for again.
  if (!presetFrames.has(id)) presetFrames.set(id, buildPresetFrame(id));
  return presetFrames.get(id);
}

/** The point an anchor names, or none when it names no valid one. */
export function resolveAnchorFrame(anchor: unknown): AnchorFrame | undefined {
  const { triangle, vertex } = asObject(anchor);
  const preset = anchorPresetId(anchor);
  if (preset) return presetAnchorFrame(preset);
  // An object here settles the matter: if its index is invalid the result is undefined, and
  // `vertex` is not tried.
  if (isObject(triangle)) {
    // A null weight must become undefined to get the default third, since Number(null) would be 0.
    const weights = asList(triangle.bary).map((weight) =>
      weight == null ? undefined : Number(weight),
    );
    return triangleAnchorFrame(triangle.index as number, weights);
  }
  return typeof vertex === 'number' ? vertexAnchorFrame(vertex) : undefined;
}
