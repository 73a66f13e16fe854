import { Euler, MathUtils, Vector3 } from 'three';
import { CANONICAL_FACE_VERTICES } from '../../../../scene/geometry/canonicalFaceMesh';
import { LANDMARK_GROUPS } from '../../../../scene/geometry/faceLandmarks';
import type { Landmarks } from '../../tracking/trackingMessages';
import type { MovePlace } from '../gl/warpGrid';
import { cameraProjection, findHeadPose, type HeadPose } from './headPose';

/** A box that leans with the face, in pixels of the picture. */
export interface FaceBox {
  readonly centreX: number;
  readonly centreY: number;
  readonly width: number;
  readonly height: number;
  /** Radians, clockwise. */
  readonly roll: number;
}

const mostPoints = 478;
/** The outer corners of both eyes. */
const [eyeAtLeft, eyeAtRight] = [33, 263];

/**
 * What the filter knows of the face. As on a phone, some of it stays as it was when the face is lost:
 * shaders have to ask `isTracked` first.
 */
export class FaceReading {
  isTracked = false;
  /** x and y of each point in fractions of the picture, from its top left corner. */
  readonly points2D = new Float32Array(mostPoints * 2);
  readonly points3D: Landmarks = new Float32Array(mostPoints * 3);
  pointCount = 0;
  centre: readonly [number, number] = [0, 0];
  size: readonly [number, number] = [0, 0];

  /** The head's pose as `findHeadPose` gives it, column by column. */
  readonly transform = new Float32Array(16);
  pose: HeadPose | null = null;

  update(landmarks: Landmarks | null, width: number, height: number): void {
    this.isTracked = landmarks !== null;
    this.pointCount = landmarks ? landmarks.length / 3 : 0;
    if (!landmarks) {
      this.size = [0, 0];
      this.pose = null;
      return;
    }
    this.points3D.set(landmarks);
    this.pose = findHeadPose(landmarks, width, height);
    this.transform.set(this.pose.matrix.elements);
    let [minX, minY, maxX, maxY] = [Infinity, Infinity, -Infinity, -Infinity];
    for (let point = 0; point < this.pointCount; point += 1) {
      const x = landmarks[point * 3]!;
      const y = landmarks[point * 3 + 1]!;
      this.points2D[point * 2] = x;
      this.points2D[point * 2 + 1] = y;
      minX = Math.min(minX, x);
      maxX = Math.max(maxX, x);
      minY = Math.min(minY, y);
      maxY = Math.max(maxY, y);
    }
    this.size = [maxX - minX, maxY - minY];
    this.centre = [(minX + maxX) / 2, (minY + maxY) / 2];
  }

  /** Pitch, yaw and roll in degrees. */
  get turns(): readonly [number, number, number] {
    if (!this.pose) return [0, 0, 0];
    const { x, y, z } = new Euler().setFromRotationMatrix(this.pose.matrix, 'YXZ');
    return [x, y, z].map(MathUtils.radToDeg) as [number, number, number];
  }

  /** Carries the points along with a picture that was warped. */
  move(move: MovePlace): void {
    const to = { x: 0, y: 0 };
    for (let point = 0; point < this.pointCount; point += 1) {
      move(this.points2D[point * 2]!, this.points2D[point * 2 + 1]!, to);
      this.points2D.set([to.x, to.y], point * 2);
      this.points3D.set([to.x, to.y], point * 3);
    }
  }

  /** Landmarks as they would lie on a face that moves with the head, but shows no expression. */
  stillPoints(width: number, height: number): Landmarks {
    const points: Landmarks = new Float32Array(CANONICAL_FACE_VERTICES.length * 3);
    if (!this.pose) return points;
    const seen = cameraProjection(width / height).multiply(this.pose.matrix);
    CANONICAL_FACE_VERTICES.forEach((vertex, at) => {
      const { x, y, z } = new Vector3(...vertex).applyMatrix4(seen);
      points.set([x / 2 + 0.5, 0.5 - y / 2, z], at * 3);
    });
    return points;
  }

  /** Null while there is no face. */
  box(width: number, height: number): FaceBox | null {
    if (!this.isTracked) return null;
    const at = (point: number) =>
      [this.points2D[point * 2]! * width, this.points2D[point * 2 + 1]! * height] as const;
    const [leftX, leftY] = at(eyeAtLeft);
    const [rightX, rightY] = at(eyeAtRight);
    const roll = Math.atan2(rightY - leftY, rightX - leftX);
    const [cos, sin] = [Math.cos(roll), Math.sin(roll)];
    const oval = LANDMARK_GROUPS.FACE_OVAL.map((point) => {
      const [x, y] = at(point);
      return [x * cos + y * sin, y * cos - x * sin] as const;
    });
    const along = span(oval.map(([x]) => x));
    const down = span(oval.map(([, y]) => y));
    return {
      centreX: along.middle * cos - down.middle * sin,
      centreY: along.middle * sin + down.middle * cos,
      width: along.length,
      height: down.length,
      roll,
    };
  }
}

function span(values: readonly number[]) {
  const [low, high] = [Math.min(...values), Math.max(...values)];
  return { middle: (low + high) / 2, length: high - low };
}
