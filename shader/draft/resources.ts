/*
 * Lists what a shader can read beside its main input and answers which of it a place offers, needs
 * or can bind. The table drives the lookups: messages take their wording from it, and availability
 * is tested by handing an entry's uniform names to the shader contract. What is offered goes by
 * placement, while what can be bound goes by attach point, so the two answers can differ for one
 * resource.
 */
import { isEmittableAt } from '../contract/shaderContract';
import type { HeaderAttachPoint } from '../header/headerRequest';
import type { ShaderPlacement, ShaderResource } from './shaderDraft';

interface ResourceEntry {
  readonly key: ShaderResource;
  readonly label: string;
  readonly note: string;
  /** How messages name it. */
  readonly words?: string;
  /** What the runtime must bind for it. */
  readonly uniforms?: readonly string[];
}

/** What a shader can read beside its main input, in the order shown. */
export const SHADER_RESOURCES: readonly ResourceEntry[] = [
  {
    key: 'cam',
    label: 'The raw camera frame',
    note: 'before anything ran',
    words: 'the raw camera frame',
  },
  {
    key: 'img',
    label: 'Images you add',
    note: 'still textures',
    words: 'an image or video input',
  },
  { key: 'vid', label: 'Videos you add', note: 'Studio converts them', words: 'a video input' },
  { key: 'fb', label: 'Its own last frame', note: 'for trails', words: 'its own last frame' },
  {
    key: 'hist',
    label: 'The colour frame from earlier',
    note: 'delayed colour',
    uniforms: ['u_previousFrame', 'u_hasDelayedFrame'],
  },
  {
    key: 'histMask',
    label: 'The person cut-out from then',
    note: 'delayed mask',
    uniforms: ['u_previousSegmentationMask', 'u_hasDelayedSegmentationMask'],
  },
  {
    key: 'person',
    label: 'The person cut-out',
    note: 'turns segmentation on',
    words: 'the person cut-out',
    uniforms: ['segmentationMask', 'u_hasSegmentationMask'],
  },
  {
    key: 'hair',
    label: 'The hair cut-out',
    note: 'turns hair segmentation on',
    words: 'the hair cut-out',
    uniforms: ['hairMatte', 'u_hasHairMatte'],
  },
  {
    key: 'depth',
    label: 'Face and head depth',
    note: 'depth mask',
    words: 'face and head depth',
    uniforms: ['u_hasDepthMask'],
  },
  {
    key: 'face',
    label: 'Face landmarks and pose',
    note: 'turns face tracking on',
    words: 'face landmarks',
    uniforms: ['u_hasFace', 'u_landmarks2D'],
  },
  {
    key: 'hand',
    label: 'Hand landmarks',
    note: 'turns hand tracking on',
    words: 'hand landmarks',
    uniforms: ['u_hasHand', 'u_handLandmarks'],
  },
  {
    key: 'trig',
    label: 'Values a reaction drives',
    note: 'configured on this pass · listed in Reactions',
  },
];

/**
 * A mask is offered none of these. The raw camera frame is offered over everything alone, since
 * bg, camera and hair already have the camera picture as their main input.
 */
export function resourcesOfferedAt(placement: ShaderPlacement): readonly ResourceEntry[] {
  if (placement === 'mask') return [];
  return SHADER_RESOURCES.filter(({ key }) => key !== 'cam' || placement === 'post');
}

/** What a place can't do without: its main input is cut out by it. */
export function resourceOfPlacement(placement: ShaderPlacement): ShaderResource | undefined {
  // The other places have no key here, so the lookup gives undefined for them.
  return ({ bg: 'person', hair: 'hair' } as const)[placement as string];
}

/**
 * Every uniform of the entry must be emittable there; one that isn't rules the resource out. An
 * entry without uniforms, such as fb or trig, passes at any attach point.
 */
export function isResourceAvailableAt(key: ShaderResource, attachPoint: HeaderAttachPoint) {
  const { uniforms = [] } = entryOf(key);
  return uniforms.every((name) => isEmittableAt(name, attachPoint));
}

/**
 * Entries without words, such as hist, are named by their bare key.
 */
export function resourceRequirementWords(key: ShaderResource): string {
  return entryOf(key).words ?? key;
}

/**
 * The assertion holds as long as each ShaderResource has an entry. The compiler doesn't check
 * that, so a new key without one would make the callers throw.
 */
function entryOf(key: ShaderResource): ResourceEntry {
  return SHADER_RESOURCES.find((entry) => entry.key === key)!;
}
