/*
 * Describes skeletons as nested objects of names, turns them into glTF nodes and compares the
 * chains found in them. Most cases reduce a chain to its name and length, as in Hair×3. The last
 * test pins down the name rules on which the detection rests.
 */
import { describe, expect, it } from 'vitest';
import { findSpringChains, stripNumericSuffix } from './springChains';
import { isBodyBoneName, isSpringBoneName, nameTokens } from './springNames';

/** Bones as a tree of names; every one is a joint. */
interface Bones {
  readonly [name: string]: Bones;
}

/**
 * Every node becomes a joint of a single skin. A node takes its index before its children are
 * added, so parents come before their descendants.
 */
function detect(tree: Bones) {
  const nodes: { name: string; children: number[] }[] = [];
  const add = (bones: Bones): number[] =>
    Object.entries(bones).map(([name, below]) => {
      const children: number[] = [];
      const index = nodes.push({ name, children }) - 1;
      // Filled only now, because the children's indices are known after they have been added; the
      // node already holds this very array.
      children.push(...add(below));
      return index;
    });
  add(tree);
  return findSpringChains({ nodes, skins: [{ joints: [...nodes.keys()] }] }).chains;
}

/** One bone below the other. */
const strand = (...names: readonly string[]): Bones =>
  names.reduceRight<Bones>((below, name) => ({ [name]: below }), {});

const numbered = (name: string, count: number) =>
  Array.from({ length: count }, (_, i) => `${name}_${String(i + 1).padStart(2, '0')}`);

describe('finding spring chains', () => {
  it('takes a named strand from its root', () => {
    const bones = ['Hair_Root', 'Hair_01', 'Hair_02', 'Hair_03'];
    expect(detect({ Head: strand(...bones) })).toEqual([
      { name: 'Hair_Root', bones, reason: 'prefix', confidence: 'high' },
    ]);
  });

  // Some results need a second look. Of twelve hairs the last four form no chain, since each
  // continues the run above it. Hair_04 keeps its number because Hair is already taken. Link joins
  // the tail's chain, but the name comes from the first bone with a spring word.
  it.each<[string, Bones, string[]]>([
    ['stops after eight bones', { Head: strand(...numbered('Hair', 12)) }, ['Hair×8']],
    ['needs two bones', { Head: strand('Hair') }, []],
    [
      'keeps names apart',
      {
        Head: {
          ...strand('Hair_01', 'Hair_02', 'Hair_03'),
          ...strand('Hair_04', 'Hair_05', 'Hair_06'),
        },
      },
      ['Hair×3', 'Hair_04×3'],
    ],
    [
      'leaves a branching bone out of its strands',
      { Head: { HairTop: { ...strand('HairA', 'HairA1'), ...strand('HairB', 'HairB1') } } },
      ['HairA×2', 'HairB×2'],
    ],
    ['climbs over nameless links', { Head: strand('Link', 'Tail_01', 'Tail_02') }, ['Tail×3']],
    [
      'finds a dangle by its shape',
      { Hips: { Spine: {}, ...strand('Bone.001', 'Bone.002', 'Bone.003') } },
      ['Bone×3'],
    ],
    [
      'wants three bones for a shape',
      { Hips: { Spine: {}, ...strand('Bone.001', 'Bone.002') } },
      [],
    ],
    [
      'takes fingers for no dangle',
      { 'Hand.L': { Palm: {}, ...strand('Bone.001', 'Bone.002', 'Bone.003') } },
      [],
    ],
  ])('%s', (_, tree, expected) => {
    expect(detect(tree).map(({ name, bones }) => `${name}×${bones.length}`)).toEqual(expected);
  });

  it('ends on a skeleton that runs in a circle', () => {
    const nodes = [
      { name: 'Hair_01', children: [1] },
      { name: 'Hair_02', children: [0] },
    ];
    // Each bone counts as the continuation of the other, so neither starts a chain; what matters
    // is that the search returns.
    expect(findSpringChains({ nodes, skins: [{ joints: [0, 1] }] }).hasJoints).toBe(true);
  });
});

it('tells dangling bones from body bones', () => {
  // Beard matches through the letters "ear" inside it, and Hair_Head because a spring word
  // outweighs a body word.
  const spring = ['Beard', 'Hair_Head', 'SpringEarL', 'J_Sec_Hair1_01'];
  // Forearm also contains "ear", yet it is a known body word and must not count as a spring bone.
  const body = ['Forearm.L', 'J_Bip_C_Head', 'LeftUpperArm', 'Fingers2'];
  expect(spring.filter(isSpringBoneName)).toEqual(spring);
  expect(body.filter(isBodyBoneName)).toEqual(body);
  expect(body.filter(isSpringBoneName)).toEqual([]);
  expect(nameTokens('J_Sec_Hair1_01')).toEqual(['j', 'sec', 'hair', '1', '01']);
  // A name of digits alone stays whole, as nothing would be left of it.
  expect(['Hair.001', 'Hair12', '007'].map(stripNumericSuffix)).toEqual(['Hair', 'Hair', '007']);
});
