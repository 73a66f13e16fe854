import type { BufferGeometry } from 'three';
import type { Vec3 } from '../../base/json';
import { buildMeshGeometry } from './buildMeshGeometry';
import { boundsOfPositions, middleOf, sizeOf, unpackMesh } from './meshRecord';
import wristReference from './wristReference.json';

const wrist = unpackMesh(wristReference);
const wristBounds = boundsOfPositions(Float32Array.from(wrist.vertices));

/** The tracked wrist: X across, Y towards the back of the hand, Z towards the elbow. */
export const buildWristReference = (mirror = false): BufferGeometry =>
  buildMeshGeometry(wrist, mirror);

export const wristReferenceWidth = (): number => sizeOf(wristBounds)[0];

export const wristReferenceCentre = (): Vec3 => middleOf(wristBounds);
