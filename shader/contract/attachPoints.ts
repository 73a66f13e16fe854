/*
 * Describes the places in a frame where a filter's shader can run, as one record keyed by place.
 * For the two full-frame places the uniform names are filtered out of uniformCatalogue once, when
 * the module loads, and spread into their entries. The feedback and face mask entries take empty
 * name lists instead, and the face mask's count comes from faceMaskContract. Labels, descriptions
 * and notes are fixed text.
 */
import { prose } from '../../base/prose';
import type { PassInputType } from '../../document/filterManifest';
import { faceMaskContract } from './faceMaskContract';
import { uniformCatalogue } from './uniformCatalogue';
import { type ChainAttachPoint, neverEmitStatuses } from './uniformEntry';

/**
 * A new id here needs an entry in attachPoints too, or the Record type there fails to compile.
 */
export type AttachPointId = ChainAttachPoint | 'feedback' | 'face_mask';

/** A place in the runtime's frame where a filter's own shader runs. */
export interface AttachPoint {
  /**
   * Repeats the entry's key in attachPoints. The types don't tie the two together, so change both.
   */
  readonly id: AttachPointId;
  readonly label: string;
  /** Where the manifest declares a shader for this place. */
  readonly manifest: string;
  readonly description: string;
  /**
   * Not always the length of symbols: the face mask entry counts the 20 uniforms of its own
   * contract while its symbols stay empty.
   */
  readonly uniformCount: number;
  /**
   * Input types that can be bound at this place; empty where the entry lists none.
   */
  readonly typedInputs: readonly PassInputType[];
  readonly note: string | null;
  /** What is missing here compared with pre-3D. */
  readonly parityGap: string | null;
  readonly parityGapUniforms: readonly string[];
  /**
   * Every catalogue name bound at this place, including those whose status is in
   * neverEmitStatuses.
   */
  readonly symbols: readonly string[];
  /**
   * The part of symbols left once names with a status in neverEmitStatuses are dropped, in the
   * same order.
   */
  readonly advertisedSymbols: readonly string[];
}

/**
 * Both lists start from one filtered array, so an advertised name is also in symbols. A catalogue
 * entry that lists both places shows up in the results for both.
 */
function boundNames(id: ChainAttachPoint) {
  const bound = uniformCatalogue.filter((entry) => entry.attachPoints.includes(id));
  const reliable = bound.filter((entry) => !neverEmitStatuses.includes(entry.status));
  return {
    symbols: bound.map((entry) => entry.name),
    advertisedSymbols: reliable.map((entry) => entry.name),
  };
}

/**
 * Spread into entries that have no names from the full-frame catalogue. The arrays are shared
 * between those entries, so they must not be changed in place.
 */
const noNames = { parityGapUniforms: [], symbols: [], advertisedSymbols: [] } as const;
/**
 * Computed at load, so uniformCatalogue has to be complete by then; a later change to it would not
 * reach these lists.
 */
const pre3D = boundNames('pre_3d');
const post3D = boundNames('post_3d');

export const attachPoints: Readonly<Record<AttachPointId, AttachPoint>> = {
  pre_3d: {
    id: 'pre_3d',
    label: 'Camera / before 3D',
    manifest: 'chain.passes[] with after3D absent or false',
    description: prose`
      A full-frame pass over the camera picture, before the overlay stage of Face Mask, hand surface
      and 3D models. Its output feeds that stage, so 3D content draws on top of it.`,
    uniformCount: pre3D.symbols.length,
    typedInputs: ['video', 'asset', 'sequence', 'previous_pass', 'feedback', 'depth_mask'],
    note: null,
    parityGap: null,
    parityGapUniforms: [],
    ...pre3D,
  },
  post_3d: {
    id: 'post_3d',
    label: 'Over everything / after 3D',
    manifest: 'chain.passes[] with after3D true',
    description: prose`
      A full-frame pass over the finished AR composite. It takes the composited frame as input and
      its output becomes the new frame, so several post-3D passes chain.`,
    uniformCount: post3D.symbols.length,
    typedInputs: ['asset', 'sequence'],
    note: null,
    parityGap: prose`
      17 of the 38 pre-3D uniforms are not bound at post-3D. Nine of those matter to authors:
      u_faceTransform, u_hasFaceTransform, u_landmarks3D, u_previousFrame, u_frameDelay,
      u_hasDelayedFrame, u_previousSegmentationMask, u_hasDelayedSegmentationMask and
      u_hasDepthMask. hairMatte, u_hasHairMatte, segmentationMask, u_hasSegmentationMask and
      u_currentFrame now bind here too, as rebinds of the textures that the pre-3D stage uploaded,
      and sequence inputs bind beside asset inputs. Video, previous_pass, feedback and depth_mask
      inputs are still not bound here.`,
    parityGapUniforms: [
      'hairMatte',
      'segmentationMask',
      'u_currentFrame',
      'u_faceTransform',
      'u_frameDelay',
      'u_hasDelayedFrame',
      'u_hasDelayedSegmentationMask',
      'u_hasDepthMask',
      'u_hasFaceTransform',
      'u_hasHairMatte',
      'u_hasSegmentationMask',
      'u_landmarks3D',
      'u_previousFrame',
      'u_previousSegmentationMask',
    ],
    ...post3D,
  },
  feedback: {
    id: 'feedback',
    label: 'Same-pass feedback ping-pong',
    manifest: 'chain.passes[].inputs[] with type feedback',
    description: prose`
      A third loop after the pre-3D chain. It copies the output of each feedback pass into that
      pass's write buffer and then swaps its two buffers.`,
    uniformCount: 0,
    typedInputs: [],
    note: prose`
      This loop binds no uniforms. The feedback sampler is bound in the pre-3D loop, from the pass's
      feedback texture unit and under the author's own uniform name, so there is no built-in
      feedback uniform to list here.`,
    parityGap: null,
    ...noNames,
  },
  face_mask: {
    id: 'face_mask',
    label: 'On the selected Face Mask mesh',
    manifest: 'metadata.faceMask',
    description: prose`
      The fragment shader of the selected mask, drawn on the face mesh. It has a contract of its own
      in mesh space and shares nothing of the full-frame uniform list.`,
    uniformCount: faceMaskContract.uniforms.length,
    typedInputs: [],
    note: null,
    parityGap: null,
    ...noNames,
  },
};
