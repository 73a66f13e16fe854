import { unzlibSync } from 'fflate';
import type { Vec3 } from '../../base/json';

/** In metres. */
export interface MeshBounds {
  readonly min: Vec3;
  readonly max: Vec3;
}

export interface MeshRecord {
  /** x, y and z of one vertex after another, in metres. */
  readonly vertices: ArrayLike<number>;
  /** Three vertex numbers for each triangle. */
  readonly indices: ArrayLike<number>;
}

/** A mesh as scripts/generateReferenceMeshes.mjs writes it. */
export interface PackedMesh {
  readonly decimals: number;
  readonly vertices: string;
  readonly indices: string;
}

export function unpackMesh({ decimals, vertices, indices }: PackedMesh): MeshRecord {
  const unit = 10 ** decimals;
  return {
    vertices: unpackNumbers(vertices, 3).map((value) => value / unit),
    indices: unpackNumbers(indices, 1),
  };
}

/** Reads whole numbers that are stored as their difference from the one so many places before. */
function unpackNumbers(text: string, distance: number): number[] {
  const packed = Uint8Array.from(atob(text), (character) => character.charCodeAt(0));
  const numbers: number[] = [];
  let change = 0;
  let shift = 0;
  for (const byte of unzlibSync(packed)) {
    change |= (byte & 127) << shift;
    shift += 7;
    if (byte > 127) continue;
    const signed = change & 1 ? -(change + 1) / 2 : change / 2;
    numbers.push((numbers[numbers.length - distance] ?? 0) + signed);
    change = 0;
    shift = 0;
  }
  return numbers;
}

export function boundsOfPositions(positions: ArrayLike<number>): MeshBounds {
  const min: [number, number, number] = [Infinity, Infinity, Infinity];
  const max: [number, number, number] = [-Infinity, -Infinity, -Infinity];
  for (let at = 0; at < positions.length; at += 3) {
    for (const axis of [0, 1, 2] as const) {
      const value = positions[at + axis] ?? Number.NaN;
      min[axis] = Math.min(min[axis], value);
      max[axis] = Math.max(max[axis], value);
    }
  }
  return { min, max };
}

/** The length of each side. */
export const sizeOf = ({ min, max }: MeshBounds): Vec3 => [
  max[0] - min[0],
  max[1] - min[1],
  max[2] - min[2],
];

export const middleOf = ({ min, max }: MeshBounds): Vec3 => [
  (min[0] + max[0]) / 2,
  (min[1] + max[1]) / 2,
  (min[2] + max[2]) / 2,
];
