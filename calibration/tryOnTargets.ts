/*
 * Holds what sets fitting a shoe onto a foot apart from fitting a watch onto a wrist, as two
 * records of one shape. Code that takes either record can work without asking which part it has,
 * except that just the foot brings an occluder. Lengths, centres and shapes are given as
 * functions, so loading this module measures and builds nothing.
 */
import type { BufferGeometry, Object3D } from 'three';
import type { Vec3 } from '../base/json';
import type { FittingTarget } from './asset/useAssetFitting';
import {
  buildFootReference,
  buildOccluder,
  footReferenceCentre,
  footReferenceLength,
  type OccluderProfile,
} from './meshes/footMeshes';
import { buildWristReference, wristReferenceCentre, wristReferenceWidth } from './meshes/wristMesh';
import {
  type CalibrationJson,
  footCalibrationFromObject,
  wristCalibrationFromObject,
} from './record/calibrationJson';
import { calibrationFileName } from './record/exportCalibration';

/** A part of the body with what is worn there. */
export interface TryOnTargetSpec extends FittingTarget {
  readonly key: 'foot' | 'wrist';
  readonly label: string;
  readonly assetLabel: string;
  /** How much of the scene the view takes in, in metres. */
  readonly refLenMetres: () => number;
  readonly centre: () => Vec3;
  readonly buildReference: (mirror: boolean) => BufferGeometry;
  /**
   * Absent for the wrist, so test for it before the call.
   */
  readonly buildOccluder?: (profile: OccluderProfile, mirror: boolean) => BufferGeometry;
  readonly frameHint: string;
  /** The right side, then the left one. */
  readonly mirrorLabels: readonly [string, string];
  readonly calFromObject: (object: Object3D, assetName: string) => CalibrationJson;
  readonly exportName: (assetName: string) => string;
}

/**
 * Spread first into each target, so a member written below it with the same name would win. The
 * key also ends up in text that users read: "Loaded a.glb. Drag / rotate / scale onto the foot."
 */
const messages = (key: TryOnTargetSpec['key'], assetLabel: string) => ({
  key,
  assetLabel,
  prompt: `Load a ${assetLabel} to begin.`,
  loadedStatus: (name: string) => `Loaded ${name}. Drag / rotate / scale onto the ${key}.`,
});

export const FOOT_TARGET: TryOnTargetSpec = {
  ...messages('foot', 'shoe GLB'),
  label: 'Foot / Shoe',
  refLenMetres: footReferenceLength,
  firstLength: footReferenceLength,
  centre: footReferenceCentre,
  buildReference: buildFootReference,
  buildOccluder,
  frameHint:
    'The ghost is the OCCLUDER — the foot/ankle shape the SDK cuts against on device (+Z toward the toe). Fit your shoe onto it. "Shoe volume" shows the foot itself instead.',
  mirrorLabels: ['Right foot', 'Left foot'],
  calFromObject: footCalibrationFromObject,
  exportName: (assetName) => calibrationFileName(assetName, 'shoe'),
};

export const WRIST_TARGET: TryOnTargetSpec = {
  ...messages('wrist', 'watch GLB'),
  label: 'Wrist / Watch',
  // Both are multiples of the wrist's width: at 0.06 m across, the view takes in 0.15 m and
  // firstLength is 0.084 m. The foot uses its own length for both.
  refLenMetres: () => 2.5 * wristReferenceWidth(),
  firstLength: () => 1.4 * wristReferenceWidth(),
  centre: wristReferenceCentre,
  buildReference: buildWristReference,
  frameHint:
    'The ghost is the WRIST/HAND (+X across, +Y dorsal/watch-face, +Z forearm toward the elbow, hand at −Z). Seat your watch on the wrist so its face points +Y and the band wraps the forearm.',
  mirrorLabels: ['Right wrist', 'Left wrist'],
  calFromObject: wristCalibrationFromObject,
  exportName: (assetName) => calibrationFileName(assetName, 'watch'),
};

/**
 * Each name here equals the key of its record, so a record's key leads back to it.
 */
export const TRY_ON_TARGETS = { foot: FOOT_TARGET, wrist: WRIST_TARGET } as const;
