/*
 * Turns an object's placement into a calibration record and applies such a record to an object.
 * Both builders read the world matrix through placementOf; the foot's numbers are then rounded and
 * the wrist's are not. On the way back only the matrix counts, and it is checked in full before
 * the object is touched.
 */
import { Euler, MathUtils, Matrix4, type Object3D, Quaternion, Vector3 } from 'three';
import { ownMember, type Vec3 } from '../../base/json';
import { roundToDecimals } from '../../ui/controls/snapToStep';

/** Seats an asset on a tracked part of the body; members in the order in which they are written. */
export interface CalibrationJson {
  /** Column by column. */
  readonly matrix: readonly number[];
  /**
   * The same placement in readable form; applyCalibration doesn't read it, so editing it alone
   * moves nothing.
   */
  readonly trs: {
    readonly translationMetres: Vec3;
    readonly rotationEulerDegrees: Vec3;
    readonly scale: Vec3;
  };
  readonly footFrame?: string;
  readonly wristFrame?: string;
  readonly matrixConvention: string;
  readonly units: 'metres';
  readonly shoeAsset?: string;
  readonly watchAsset?: string;
  /**
   * Neither builder below sets this member.
   */
  readonly reflection?: ReflectionValues;
}

export interface ReflectionValues {
  readonly matcapStrength: number;
  readonly envReflect: number;
  readonly iblIntensity: number;
}

const convention = (product: string) =>
  `column-major 4x4 (as Matrix4.toArray gives it); SDK does ${product}; no transpose`;

/** Never gives -0, which would show as "-0" or "-0.000". */
export const roundedTo = (decimals: number) => (value: number) =>
  roundToDecimals(value, decimals) + 0;

/**
 * The matrix keeps six decimals, a micrometre in its translation. An absent or empty asset name
 * adds no member, since spreading undefined or '' yields nothing.
 */
export function footCalibrationFromObject(object: Object3D, assetName?: string): CalibrationJson {
  const { matrix, translation, rotation, scale } = placementOf(object);
  return {
    matrix: matrix.map(roundedTo(6)),
    trs: {
      translationMetres: mapAxes(translation, roundedTo(5)),
      rotationEulerDegrees: mapAxes(rotation, roundedTo(3)),
      scale: mapAxes(scale, roundedTo(5)),
    },
    footFrame: 'X=width, Y=up, Z=heel->toe (metres)',
    matrixConvention: convention('shoe = footMatrix * calibration'),
    units: 'metres',
    ...(assetName && { shoeAsset: assetName }),
  };
}

export function wristCalibrationFromObject(object: Object3D, assetName?: string): CalibrationJson {
  const { matrix, translation, rotation, scale } = placementOf(object);
  return {
    matrix,
    trs: { translationMetres: translation, rotationEulerDegrees: rotation, scale },
    wristFrame: 'X=across, Y=dorsal (watch face), Z=forearm (metres)',
    matrixConvention: convention('watch = wristMatrix * calibration'),
    units: 'metres',
    ...(assetName && { watchAsset: assetName }),
  };
}

const mapAxes = ([x, y, z]: Vec3, map: (value: number) => number): Vec3 => [map(x), map(y), map(z)];

function placementOf(object: Object3D) {
  // Brings the parents and the object itself up to date first; otherwise a move since the last
  // drawn frame would be missed.
  object.updateWorldMatrix(true, false);
  const [position, quaternion, scale] = [new Vector3(), new Quaternion(), new Vector3()];
  object.matrixWorld.decompose(position, quaternion, scale);
  const { x, y, z } = new Euler().setFromQuaternion(quaternion, 'XYZ');
  return {
    matrix: object.matrixWorld.toArray() as readonly number[],
    translation: position.toArray() as Vec3,
    rotation: mapAxes([x, y, z], MathUtils.radToDeg),
    scale: scale.toArray() as Vec3,
  };
}

/** Places the object as a calibration file says; false, with nothing changed, when it says nothing usable. */
export function applyCalibration(object: Object3D, calibration: unknown): boolean {
  const entries = ownMember(calibration, 'matrix');
  // Number.isFinite doesn't convert, so the string "1" is refused along with NaN and Infinity.
  if (!Array.isArray(entries) || entries.length !== 16 || !entries.every(Number.isFinite)) {
    return false;
  }
  const matrix = new Matrix4().fromArray(entries);
  if (!hasInverse(matrix)) return false;
  // Writes the object's own placement, while placementOf reads the one in the world; the two agree
  // as long as the parents add no transform. Shear is lost here.
  matrix.decompose(object.position, object.quaternion, object.scale);
  // Includes the children, so that what is measured next sees the new placement.
  object.updateWorldMatrix(true, true);
  return true;
}

/** Without one, the asset would be squeezed flat. Compared with its size, since assets come in any unit. */
function hasInverse(matrix: Matrix4): boolean {
  // At unit length the scale drops out: columns of length 0.000001 count like those of length 1. A
  // zero column stays zero.
  const axis = (column: number) => new Vector3().setFromMatrixColumn(matrix, column).normalize();
  // The volume that the three directions span: 1 at right angles, 0 when they lie in one plane.
  // The sign shows only mirroring, hence the absolute value.
  return Math.abs(axis(0).dot(axis(1).cross(axis(2)))) > 1e-9;
}
