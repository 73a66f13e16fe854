/*
 * Steps a lone bone's springs at 60 frames a second while the head turns steadily by 60 degrees a
 * second, until update reports rest, then again without the simulation.
 */
import { Bone, Group } from 'three';
import { expect, test } from 'vitest';
import { SpringPhysics } from './springPhysics';

const shake = { angularVelocity: [0, 60, 0], velocity: [0, 0, 0] } as const;

/** Seconds until the bone stands still, and how far it is turned then, in degrees. */
function settle(springs: SpringPhysics, bone: Bone, isSimulated: boolean) {
  let frames = 1;
  while (springs.update(1 / 60, shake, isSimulated) && frames < 60_000) frames += 1;
  return { seconds: frames / 60, angle: (bone.rotation.x * 180) / Math.PI };
}

// With the default wind the bone is drawn towards -60 degrees: a limit of 80 lets it get there,
// one of 25 holds it at -25.
test.each([
  { limit: 80, held: -60 },
  { limit: 25, held: -25 },
])(
  'a bone with a limit of $limit° swings until it hangs still, and back to rest',
  ({ limit, held }) => {
    const bone = new Bone();
    bone.name = 'Ear';
    const boneGroups = [{ bones: ['Ear'], limit, stiffness: 20, damping: 8 }];
    const springs = new SpringPhysics(new Group().add(bone), { boneGroups });
    const swung = settle(springs, bone, true);
    expect(swung.seconds).toBeGreaterThan(0.1);
    expect(swung.angle).toBeCloseTo(held, 1);
    expect(settle(springs, bone, false).angle).toBeCloseTo(0, 1);
  },
);
