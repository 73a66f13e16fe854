/*
 * Checks how a chain's name picks its kind and how the sliders turn that kind's values into joint
 * values.
 */
import { expect, it } from 'vitest';
import { springChainFromDetected, springChainKind, tuneSpringChain } from './springTuning';

const hair = springChainFromDetected({
  name: 'Hair',
  bones: ['Hair_01', 'Hair_02', 'Hair_03'],
  reason: 'prefix',
  confidence: 'high',
});

const valuesOf = (member: string, chain: ReturnType<typeof tuneSpringChain>) =>
  chain.joints.map((joint) => (typeof joint === 'string' ? undefined : joint[member]));

it('tells the kind of a chain by the first word that fits', () => {
  // "Beard" contains "ear", and "Earring_Tail" is an ear because the words are tried in their
  // listed order, not by their place in the name.
  const names = ['Beard', 'Earring_Tail', 'Bangs', 'HairTail', 'Skirt'];
  expect(names.map(springChainKind)).toEqual(['ear', 'ear', 'hair', 'hair', 'generic']);
});

it('scales each joint with the sliders, from root to tip', () => {
  // At 0.8 and 0.45 both scales are 1, so hair's own values show, with 0.475 halfway between 0.8
  // and 0.15.
  const neutral = tuneSpringChain(hair, 0.8, 0.45, 0.2);
  expect(valuesOf('stiffness', neutral)).toEqual([0.8, 0.475, 0.15]);
  expect(valuesOf('dragForce', neutral)).toEqual([0.5, 0.5, 0.5]);
  expect(valuesOf('gravityPower', neutral)).toEqual([0.1, 0.15, 0.2]);
  expect(valuesOf('stiffness', tuneSpringChain(hair, 1.6, 0.45, 0))).toEqual([1.6, 0.95, 0.3]);
  // Unclamped, the drag would be 0.5 × 0.95 / 0.45, about 1.06.
  expect(valuesOf('dragForce', tuneSpringChain(hair, 1, 0.95, 0))).toEqual([0.95, 0.95, 0.95]);
});

it('keeps what the author wrote, and reads joints named by their bone alone', () => {
  const authored = {
    name: 'Cape',
    limit: 10,
    center: 'Hips',
    joints: ['Cape_01', { bone: 'Cape_02', hitRadius: 2 }],
  };
  expect(tuneSpringChain(authored, 0.8, 0.45, 0)).toMatchObject({
    limit: 10,
    center: 'Hips',
    joints: [
      { bone: 'Cape_01', stiffness: 0.9 },
      { bone: 'Cape_02', hitRadius: 2, stiffness: 0.25 },
    ],
  });
});
