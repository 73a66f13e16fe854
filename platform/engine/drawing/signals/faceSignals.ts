import type { Vector3 } from 'three';
import { blendshapeNames } from '../../../../scripting/triggers/blendshapeNames';
import {
  blendshapeToDerivedSignal,
  unfedSignalValues,
} from '../../../../scripting/triggers/signals';
import type { HeadPose } from '../sight/headPose';

/** Tells how far a part of the face has gone, from measures on the head in centimetres. */
type Reader = (face: FaceMeasures) => number;

/** 0 at the first measure, 1 at the second, whichever is larger. */
const between = (value: number, none: number, full: number) =>
  Math.min(1, Math.max(0, (value - none) / (full - none)));

/** The eyes by their side in the picture, as landmarks count them: a mirrored face swaps them. */
const eyes = {
  Left: {
    inner: 362,
    outer: 263,
    lids: [
      [386, 374],
      [385, 380],
      [387, 373],
    ],
    iris: 473,
  },
  Right: {
    inner: 133,
    outer: 33,
    lids: [
      [159, 145],
      [158, 153],
      [160, 144],
    ],
    iris: 468,
  },
} as const;
type Side = keyof typeof eyes;

/** Places on the head, looked up once a picture. */
class FaceMeasures {
  private readonly places = new Map<number, Vector3>();

  constructor(private readonly pose: HeadPose) {}

  at(point: number): Vector3 {
    const known = this.places.get(point) ?? this.pose.placeOnHead(point);
    this.places.set(point, known);
    return known;
  }

  distance(one: number, other: number): number {
    return this.at(one).distanceTo(this.at(other));
  }

  /** Height over width: 0.35 for an open eye. */
  eyeOpening(side: Side): number {
    const { inner, outer, lids } = eyes[side];
    const heights = lids.map(([above, below]) => this.distance(above, below));
    return heights.reduce((sum, height) => sum + height, 0) / 3 / this.distance(inner, outer);
  }

  /** Of the iris within its eye, to the picture's right and up; 0 looks straight ahead. */
  gaze(side: Side): { readonly across: number; readonly up: number } {
    const { inner, outer, iris } = eyes[side];
    const width = this.distance(inner, outer);
    const middle = this.at(inner).clone().add(this.at(outer)).multiplyScalar(0.5);
    const offset = this.at(iris).clone().sub(middle);
    return { across: offset.x / width / 0.2, up: (offset.y / width - 0.02) / 0.12 };
  }

  get mouthWidth(): number {
    return this.distance(61, 291);
  }

  get lipGap(): number {
    return this.distance(13, 14);
  }
}

const blink = (side: Side) => (face: FaceMeasures) => between(face.eyeOpening(side), 0.31, 0.13);
const smile: Reader = (face) => between(face.mouthWidth, 4.6, 5.4);
const browOuter = (point: number) => (face: FaceMeasures) => between(face.at(point).y, 4.75, 5.05);
const browDown = (point: number) => (face: FaceMeasures) => between(face.at(point).y, 4.65, 4.2);

const readers: ReadonlyMap<string, Reader> = new Map<string, Reader>([
  ['eyeBlinkLeft', blink('Left')],
  ['eyeBlinkRight', blink('Right')],
  ['eyeWideLeft', (face) => between(face.eyeOpening('Left'), 0.42, 0.55)],
  ['eyeWideRight', (face) => between(face.eyeOpening('Right'), 0.42, 0.55)],
  ['eyeLookInLeft', (face) => between(-face.gaze('Left').across, 0, 1)],
  ['eyeLookOutLeft', (face) => between(face.gaze('Left').across, 0, 1)],
  ['eyeLookInRight', (face) => between(face.gaze('Right').across, 0, 1)],
  ['eyeLookOutRight', (face) => between(-face.gaze('Right').across, 0, 1)],
  ['eyeLookUpLeft', (face) => between(face.gaze('Left').up, 0, 1)],
  ['eyeLookUpRight', (face) => between(face.gaze('Right').up, 0, 1)],
  ['eyeLookDownLeft', (face) => between(-face.gaze('Left').up, 0, 1)],
  ['eyeLookDownRight', (face) => between(-face.gaze('Right').up, 0, 1)],
  ['jawOpen', (face) => between(face.lipGap, 0.2, 1.9)],
  ['jawLeft', (face) => between(face.at(152).x, 0.4, 1.4)],
  ['jawRight', (face) => between(face.at(152).x, -0.4, -1.4)],
  ['mouthSmileLeft', smile],
  ['mouthSmileRight', smile],
  ['mouthLeft', (face) => between(face.at(13).x, 0.4, 1.4)],
  ['mouthRight', (face) => between(face.at(13).x, -0.4, -1.4)],
  ['mouthPucker', (face) => between(face.mouthWidth, 4.3, 3.2) * between(face.lipGap, 1.4, 0.7)],
  ['mouthFunnel', (face) => between(face.mouthWidth, 4.4, 3.4) * between(face.lipGap, 0.5, 1.3)],
  ['browInnerUp', (face) => between((face.at(107).y + face.at(336).y) / 2, 4.9, 5.25)],
  ['browOuterUpLeft', browOuter(300)],
  ['browOuterUpRight', browOuter(70)],
  ['browDownLeft', browDown(336)],
  ['browDownRight', browDown(107)],
]);

/** The blendshapes that landmarks can't tell: they always read 0 here. */
export const unreadBlendshapes: ReadonlySet<string> = new Set(
  blendshapeNames.filter((name) => !readers.has(name)),
);

const derivedToBlendshape = new Map(
  Array.from(blendshapeToDerivedSignal, ([blendshape, derived]) => [derived, blendshape]),
);

/** What the face does, each from 0 to 1 under the names that triggers and scripts use. */
export class FaceSignals {
  private readonly values = new Map<string, number>();
  private face: FaceMeasures | null = null;
  /** Without it the filter gets to know nothing of the face. */
  isFed = true;

  update(pose: HeadPose | null): void {
    this.face = pose && new FaceMeasures(pose);
    this.values.clear();
  }

  get isFaceThere(): boolean {
    return this.isFed && this.face !== null;
  }

  read(signal: string): number {
    if (!this.isFed) return 0;
    if (signal === 'faceLost') return this.face ? 0 : 1;
    if (signal === 'faceFound') return this.face ? 1 : 0;
    const constant = unfedSignalValues.get(signal);
    if (constant !== undefined) return Number(constant);
    const name = derivedToBlendshape.get(signal) ?? signal;
    const known = this.values.get(name);
    if (known !== undefined) return known;
    const value = this.face ? (readers.get(name)?.(this.face) ?? 0) : 0;
    this.values.set(name, value);
    return value;
  }

  /** Every blendshape that can be told. */
  all(): Record<string, number> {
    return Object.fromEntries([...readers.keys()].map((name) => [name, this.read(name)]));
  }
}
