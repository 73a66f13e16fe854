import type { Vec3 } from '../../../base/json';

/** Degrees and centimetres, and how fast both change in a second. */
export interface HeadMotionPose {
  /** Pitch, yaw and roll. */
  readonly rotation: Vec3;
  readonly angularVelocity: Vec3;
  readonly position: Vec3;
  readonly velocity: Vec3;
}

const still: Vec3 = [0, 0, 0];

export const restHeadMotionPose: HeadMotionPose = {
  rotation: still,
  angularVelocity: still,
  position: still,
  velocity: still,
};

export const headMotionPresets = [
  {
    id: 'headShake',
    label: 'Head Shake',
    description: 'Yaw oscillation (as if saying "no")',
  },
  {
    id: 'headNod',
    label: 'Head Nod',
    description: 'Pitch oscillation (as if saying "yes")',
  },
  {
    id: 'orbit',
    label: 'Orbit',
    description: 'Slow circular motion in yaw & pitch',
  },
  {
    id: 'figure8',
    label: 'Figure 8',
    description: 'Combined yaw/pitch path with varying speed',
  },
  { id: 'still', label: 'Still', description: 'No motion' },
] as const;

/** One axis of a path: a sine and a cosine part, going round the given number of times a cycle. */
interface Wave {
  readonly sin?: number;
  readonly cos?: number;
  readonly turns?: number;
}

type Waves = readonly [Wave, Wave, Wave];

interface Path {
  readonly rotation: Waves;
  readonly position: Waves;
}

const none: Wave = {};

const paths: ReadonlyMap<string, Path> = new Map([
  ['headShake', { rotation: [none, { sin: 1 }, none], position: [{ sin: 1 }, none, none] }],
  ['headNod', { rotation: [{ sin: 1 }, none, none], position: [none, { cos: 0.4 }, { sin: 0.6 }] }],
  [
    'orbit',
    {
      rotation: [{ cos: 0.6 }, { sin: 1 }, none],
      position: [{ sin: 1 }, { cos: 0.3 }, { cos: 0.8 }],
    },
  ],
  [
    'figure8',
    {
      rotation: [{ sin: 0.5, turns: 2 }, { sin: 1 }, none],
      position: [{ sin: 1 }, { sin: 0.3, turns: 2 }, { cos: 0.7 }],
    },
  ],
]);

/** The head's pose at a point of a preset's cycle, with progress from 0 to 1 and speed in cycles a second. */
export function headMotionSample(
  preset: string,
  progress: number,
  amplitude: number,
  sway: number,
  speed: number,
): HeadMotionPose {
  const path = paths.get(preset);
  if (!path) return restHeadMotionPose;
  const angle = 2 * Math.PI * Math.min(Math.max(progress, 0), 1);
  const rate = 2 * Math.PI * Math.max(0, speed);
  const along = (waves: Waves, size: number) =>
    waves.map(
      ({ sin = 0, cos = 0, turns = 1 }) =>
        size * (sin * Math.sin(turns * angle) + cos * Math.cos(turns * angle)),
    ) as unknown as Vec3;
  const change = (waves: Waves, size: number) =>
    waves.map(
      ({ sin = 0, cos = 0, turns = 1 }) =>
        size * turns * rate * (sin * Math.cos(turns * angle) - cos * Math.sin(turns * angle)),
    ) as unknown as Vec3;
  return {
    rotation: along(path.rotation, amplitude),
    angularVelocity: change(path.rotation, amplitude),
    position: along(path.position, sway),
    velocity: change(path.position, sway),
  };
}
