/*
 * Builds the foot and the occluder shapes from packed JSON, and gives their sizes and middles from
 * the bounds stored beside the packed data. Building unpacks the mesh anew on each call, while
 * sizes and middles need no unpacking. Stored bounds describe the unmirrored shape.
 */
import type { BufferGeometry } from 'three';
import type { Vec3 } from '../../base/json';
import { buildMeshGeometry } from './buildMeshGeometry';
import denseOccluder from './denseOccluder.json';
import footReference from './footReference.json';
import legcolumnOccluder from './legcolumnOccluder.json';
import { type MeshBounds, middleOf, sizeOf, unpackMesh } from './meshRecord';
import standardOccluder from './standardOccluder.json';

/** The shapes that the filter engine can cut a shoe against. */
const occluders = {
  standard: standardOccluder,
  dense: denseOccluder,
  legcolumn: legcolumnOccluder,
};

export type OccluderProfile = keyof typeof occluders;

const footBounds = footReference.bounds as unknown as MeshBounds;

/** The tracked foot: X across, Y up, Z from heel to toe. */
export const buildFootReference = (mirror = false): BufferGeometry =>
  buildMeshGeometry(unpackMesh(footReference), mirror);

export const footReferenceLength = (): number => sizeOf(footBounds)[2];

export const footReferenceCentre = (): Vec3 => middleOf(footBounds);

/**
 * Takes own members only, so a name such as "toString" isn't found on the prototype. Unknown names
 * get the legcolumn shape.
 */
const findOccluder = (profile: string) =>
  Object.hasOwn(occluders, profile) ? occluders[profile as OccluderProfile] : legcolumnOccluder;

export const buildOccluder = (profile: string, mirror = false): BufferGeometry =>
  buildMeshGeometry(unpackMesh(findOccluder(profile)), mirror);

export const occluderBounds = (profile: string): MeshBounds =>
  findOccluder(profile).bounds as unknown as MeshBounds;

export const occluderLargestExtent = (profile: string): number =>
  Math.max(...sizeOf(occluderBounds(profile)));

export function occluderCentre(profile: string, mirror: boolean): Vec3 {
  // Mirroring negates x, so the middle is negated too: sides at -0.053 and 0.0489 become -0.0489
  // and 0.053, and -0.00205 becomes 0.00205.
  const [x, y, z] = middleOf(occluderBounds(profile));
  return [mirror ? -x : x, y, z];
}
