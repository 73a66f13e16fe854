/*
 * Finds strands of bones that should dangle, in two passes over the joints of all skins. The first
 * starts from bones with spring words in their names and climbs to the top of the strand; the
 * second takes unnamed strands that branch off away from the limbs. Both hand a start bone to the
 * same inner function, which walks down, claims the bones and names the chain. The name pass has
 * to run first, because a claimed bone cannot join a later chain. Broken hierarchies that run in a
 * circle are cut off by step limits and a check for repeats.
 */
import type { GltfDocument, GltfNode } from './glbJson';
import { listOf, readGlbJson } from './readGltf';
import { jointName } from './skinJoints';
import { hasLimbToken, hasSpringToken, isBodyBoneName, isSpringBoneName } from './springNames';

export interface DetectedSpringChain {
  readonly name: string;
  /** From root to tip. */
  readonly bones: readonly string[];
  /**
   * Which pass found it: by a spring word in a name, or only by its place in the skeleton.
   */
  readonly reason: 'prefix' | 'shape';
  readonly confidence: 'high' | 'low';
}

export interface SpringDetectionResult {
  readonly chains: readonly DetectedSpringChain[];
  readonly error: string | null;
  /**
   * False with a null error means a readable model without joints; true with no chains means that
   * nothing was found.
   */
  readonly hasJoints: boolean;
}

export interface SpringDetectionOptions {
  /**
   * Counts bones, 2 by default. Chains found by shape need at least three whatever is given here.
   */
  readonly minLength?: number;
  readonly maxLength?: number;
}

const maxClimb = 8;
/**
 * Also ends the search when the parents run in a circle.
 */
const maxAncestors = 64;
const shortestShapeChain = 3;

/** The skeleton of a model: its nodes, which of them are joints, and each node's parent. */
interface Skeleton {
  readonly nodes: readonly GltfNode[];
  readonly joints: ReadonlySet<number>;
  readonly parents: ReadonlyMap<number, number>;
}

function readSkeleton(json: GltfDocument): Skeleton {
  const nodes = listOf(json.nodes);
  const joints = new Set(listOf(json.skins).flatMap((skin) => listOf(skin?.joints)));
  const parents = new Map<number, number>();
  nodes.forEach((node, index) => {
    // If several nodes claim the same child, the last one counts as its parent.
    for (const child of listOf(node?.children)) parents.set(child, index);
  });
  return { nodes, joints, parents };
}

/**
 * Children that are no joints are ignored, so an attached mesh node does not make a bone a fork.
 */
const jointChildren = (nodes: readonly GltfNode[], isJoint: (n: number) => boolean, node: number) =>
  listOf(nodes[node]?.children).filter(isJoint);

/** Follows single joint children from the start, up to `max` nodes, ending before a body bone. */
export function walkSpringChain(
  nodes: readonly GltfNode[],
  start: number,
  isJoint: (node: number) => boolean,
  max: number,
): number[] {
  // The start is taken unchecked, so the result has at least one bone.
  const chain = [start];
  for (let current = start; chain.length < max; ) {
    const children = jointChildren(nodes, isJoint, current);
    const next = children[0];
    // Ends at a tip or a fork. A forking bone is itself included, but none of its branches.
    if (next === undefined || children.length !== 1) break;
    // The second check stops a chain that bites its own tail.
    if (isBodyBoneName(jointName(nodes, next)) || chain.includes(next)) break;
    chain.push(next);
    current = next;
  }
  return chain;
}

/** Removes a closing number: Hair_01 and Hair.001 give Hair. */
export const stripNumericSuffix = (name: string) => name.replace(/[._-]?\d+$/, '') || name;

/** Finds hair, ears, tails and the like among a model's bones, by name and by shape. */
export function detectSpringChains(
  bytes: Uint8Array,
  extension: string,
  options?: SpringDetectionOptions,
): SpringDetectionResult {
  const { json, error } = readGlbJson(bytes, extension);
  return error === null ? findSpringChains(json, options) : { chains: [], error, hasJoints: false };
}

/** The same for a document that has been read already. */
export function findSpringChains(
  json: GltfDocument | null,
  { minLength = 2, maxLength = 8 }: SpringDetectionOptions = {},
): SpringDetectionResult {
  if (!json) return { chains: [], error: 'Model could not be parsed.', hasJoints: false };
  const skeleton = readSkeleton(json);
  const { nodes, joints, parents } = skeleton;
  if (joints.size === 0) return { chains: [], error: null, hasJoints: false };

  const isJoint = (node: number) => joints.has(node);
  const childCounts = new Map<number, number>();
  const childCount = (node: number) => {
    const count = childCounts.get(node) ?? jointChildren(nodes, isJoint, node).length;
    childCounts.set(node, count);
    return count;
  };
  const isSpring = (node: number) => isSpringBoneName(jointName(nodes, node));
  // Bones already in a chain; no bone belongs to two.
  const taken = new Set<number>();
  const chains: DetectedSpringChain[] = [];
  const names = new Set<string>();

  const addChain = (start: number, reason: DetectedSpringChain['reason']) => {
    if (taken.has(start)) return;
    const walk = walkSpringChain(nodes, start, isJoint, maxLength);
    // A walk that meets a claimed bone is dropped whole, not shortened.
    if (walk.length < minLength || walk.some((node) => taken.has(node))) return;
    for (const node of walk) taken.add(node);
    const bones = walk.map((node) => jointName(nodes, node));
    // After a climb the top bone may have a meaningless name: Link, Tail_01, Tail_02 is named
    // after Tail_01 and becomes Tail.
    const bone = bones.find(isSpringBoneName) ?? bones[0]!;
    const short = stripNumericSuffix(bone);
    // When the short name is taken, the bone's full name serves: a second strand from Hair_04 is
    // called Hair_04, not Hair.
    const name = names.has(short) ? bone : short;
    names.add(name);
    const confidence = reason === 'prefix' ? 'high' : 'low';
    chains.push({ name, bones, reason, confidence });
  };

  for (const joint of joints) {
    if (!isSpring(joint)) continue;
    const parent = parents.get(joint);
    // Hair_02 as the only joint child of Hair_01 belongs to that bone's chain. Below a fork each
    // branch starts its own.
    const continuesRun =
      parent !== undefined && isJoint(parent) && isSpring(parent) && childCount(parent) === 1;
    // Climbing may lead several bones to the same top; the first claims it and the others are
    // turned away.
    if (!continuesRun) addChain(climb(skeleton, joint, childCount), 'prefix');
  }
  for (const joint of joints) {
    if (isBodyBoneName(jointName(nodes, joint)) || isBelowLimb(skeleton, joint)) continue;
    const parent = parents.get(joint);
    // A strand shows by its shape only where it leaves a fork. A lone child is just the next bone
    // of something longer.
    if (parent === undefined || childCount(parent) < 2) continue;
    const walk = walkSpringChain(nodes, joint, isJoint, maxLength);
    // The length is checked here because adding a chain asks only for the general minimum.
    if (walk.length >= Math.max(shortestShapeChain, minLength)) addChain(joint, 'shape');
  }
  return { chains, error: null, hasJoints: true };
}

/** Takes in unnamed single links above a spring-named bone. */
function climb(
  { nodes, joints, parents }: Skeleton,
  joint: number,
  childCount: (node: number) => number,
): number {
  let top = joint;
  for (let step = 0; step < maxClimb; step++) {
    const parent = parents.get(top);
    // A parent with several joint children is a fork and belongs to none of its strands.
    if (parent === undefined || !joints.has(parent) || childCount(parent) !== 1) break;
    if (isBodyBoneName(jointName(nodes, parent))) break;
    top = parent;
  }
  return top;
}

function isBelowLimb({ nodes, parents }: Skeleton, joint: number): boolean {
  let ancestor = parents.get(joint);
  for (let step = 0; step < maxAncestors && ancestor !== undefined; step++) {
    const name = jointName(nodes, ancestor);
    // The nearest telling ancestor decides, and a spring word is asked first: below a skirt bone
    // that hangs from a leg, the answer is no.
    if (hasSpringToken(name)) return false;
    if (hasLimbToken(name)) return true;
    ancestor = parents.get(ancestor);
  }
  return false;
}

/**
 * Drops the error, so an unreadable model looks like one without chains.
 */
export const listSpringChains = (
  bytes: Uint8Array,
  extension: string,
  options?: SpringDetectionOptions,
) => detectSpringChains(bytes, extension, options).chains;
