import type { Vec3 } from '../../base/json';
import { FACE_ANCHOR_PRESETS } from '../../document/manifest/faceAnchorPresets';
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
  readonly normal: Vec3;
  readonly tangent: Vec3;
}

const right: Vec3 = [1, 0, 0];
const up: Vec3 = [0, 1, 0];
const front: Vec3 = [0, 0, 1];
const origin: Vec3 = [0, 0, 0];

const add = (a: Vec3, b: Vec3): Vec3 => [a[0] + b[0], a[1] + b[1], a[2] + b[2]];
const scale = (a: Vec3, factor: number): Vec3 => [a[0] * factor, a[1] * factor, a[2] * factor];
const subtract = (a: Vec3, b: Vec3): Vec3 => [a[0] - b[0], a[1] - b[1], a[2] - b[2]];
const dot = (a: Vec3, b: Vec3) => a[0] * b[0] + a[1] * b[1] + a[2] * b[2];
const cross = (a: Vec3, b: Vec3): Vec3 => [
  a[1] * b[2] - a[2] * b[1],
  a[2] * b[0] - a[0] * b[2],
  a[0] * b[1] - a[1] * b[0],
];
const sum = (vectors: readonly Vec3[]) => vectors.reduce(add, origin);

function normalised(vector: Vec3): Vec3 | undefined {
  const length = Math.hypot(...vector);
  return Number.isFinite(length) && length >= 0.00000001 ? scale(vector, 1 / length) : undefined;
}

const triangleCount = CANONICAL_FACE_TRIANGLES.length / 3;

const triangleVertices = (triangle: number) =>
  CANONICAL_FACE_TRIANGLES.slice(triangle * 3, triangle * 3 + 3) as [number, number, number];

/** Points away from the head centre, whichever way round the corners are listed. */
export function triangleNormal(a: Vec3, b: Vec3, c: Vec3): Vec3 | undefined {
  const normal = normalised(cross(subtract(b, a), subtract(c, a)));
  return normal && dot(normal, a) < 0 ? scale(normal, -1) : normal;
}

/** The direction in which u grows. */
function triangleTangent(corners: readonly [number, number, number]): Vec3 {
  const [a, b, c] = corners.map((corner) => CANONICAL_FACE_VERTICES[corner]!) as [Vec3, Vec3, Vec3];
  const [uvA, uvB, uvC] = corners.map((corner) => CANONICAL_FACE_UVS[corner]!);
  const [du1, dv1] = [uvB![0] - uvA![0], uvB![1] - uvA![1]];
  const [du2, dv2] = [uvC![0] - uvA![0], uvC![1] - uvA![1]];
  const determinant = du1 * dv2 - du2 * dv1;
  if (Math.abs(determinant) < 0.000000001) return right;
  const along = subtract(scale(subtract(b, a), dv2), scale(subtract(c, a), dv1));
  return normalised(scale(along, 1 / determinant)) ?? right;
}

function triangleDirection(triangle: number): SurfaceDirection | undefined {
  const corners = triangleVertices(triangle);
  const [a, b, c] = corners.map((corner) => CANONICAL_FACE_VERTICES[corner]!);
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
  const t =
    normalised(subtract(tangent, scale(n, dot(tangent, n)))) ?? normalised(cross(up, n)) ?? right;
  const b = cross(n, t);
  return [t, normalised(b) ?? b, n];
}

/** A point on a triangle; weights count in the order of its corners, a third each unless given. */
export function triangleAnchorFrame(
  triangle: number,
  weights: readonly (number | undefined)[] = [],
): AnchorFrame | undefined {
  if (!Number.isInteger(triangle) || triangle < 0 || triangle >= triangleCount) return undefined;
  const parts = [0, 1, 2].map((corner) => Math.max(0, weights[corner] ?? 1 / 3));
  const total = parts.reduce((all, part) => all + part, 0);
  if (!(Number.isFinite(total) && total > 0.000001)) return undefined;
  const direction = triangleDirection(triangle);
  const position = sum(
    triangleVertices(triangle).map((vertex, corner) =>
      scale(CANONICAL_FACE_VERTICES[vertex]!, parts[corner]! / total),
    ),
  );
  return direction && { position, basis: anchorBasis(direction) };
}

export function vertexAnchorFrame(vertex: number): AnchorFrame | undefined {
  const position = CANONICAL_FACE_VERTICES[vertex];
  const direction = position && vertexDirection(vertex);
  return direction && { position, basis: anchorBasis(direction) };
}

const centreOf = (vertices: readonly Vec3[]) => scale(sum(vertices), 1 / vertices.length);

function buildPresetFrame(id: string): AnchorFrame | undefined {
  if (id === 'headcenter') return { position: origin, basis: [right, up, front] };
  if (id === 'facemeshcenter') {
    return { position: centreOf(CANONICAL_FACE_VERTICES), basis: [right, up, front] };
  }
  const vertices = FACE_ANCHOR_PRESETS.find((preset) => preset.id.toLowerCase() === id)?.vertices;
  if (!vertices?.length) return undefined;
  const around = vertices.map(vertexDirection).filter((direction) => direction !== undefined);
  return {
    position: centreOf(vertices.map((vertex) => CANONICAL_FACE_VERTICES[vertex]!)),
    basis: anchorBasis({
      normal: normalised(sum(around.map(({ normal }) => normal))) ?? front,
      tangent: normalised(sum(around.map(({ tangent }) => tangent))) ?? right,
    }),
  };
}

const presetFrames = new Map<string, AnchorFrame | undefined>();

export function presetAnchorFrame(presetId: string): AnchorFrame | undefined {
  const id = presetId.toLowerCase();
  if (!presetFrames.has(id)) presetFrames.set(id, buildPresetFrame(id));
  return presetFrames.get(id);
}
