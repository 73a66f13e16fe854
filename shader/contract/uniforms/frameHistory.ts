/*
 * Describes as static data how a pre-3D pass reads an earlier camera frame and the person mask of
 * the same moment. The entries work as two pairs of sampler and flag that share one delay, and a
 * sampler's gateUniform holds the name of its flag as plain text. A shader tests the flag first
 * and samples afterwards. The mask pair depends on the frame pair, because the mask is bound
 * inside the delayed-frame branch.
 */
import { prose } from '../../../base/prose';
import type { UniformFacts } from '../uniformEntry';

/**
 * The two flags have no gateUniform, since they are written on every path. A mask flag of 1
 * implies a frame flag of 1, but not the reverse, so the frame can be usable while the mask is
 * not. With the default delay of 15, the history must hold 16 frames before u_hasDelayedFrame
 * turns 1. One copy at 720x1280 takes 720 * 1280 * 4 = 3,686,400 bytes, so 60 of them come to
 * about 221 MB. The samplers have different texture units, 14 and 13, because one pass can have
 * both bound.
 */
export const frameHistoryUniforms: readonly UniformFacts[] = [
  {
    name: 'u_previousFrame',
    glslType: 'sampler2D',
    attachPoints: ['pre_3d'],
    gateUniform: 'u_hasDelayedFrame',
    requires: 'metadata.temporalEffectsRequired = true',
    gate: prose`
      Bound only once the history holds more than u_frameDelay frames. Until then u_hasDelayedFrame
      is 0 and the sampler is not bound.`,
    firstFrame: 'Undefined until u_hasDelayedFrame is 1.',
    coordinateSystem: '0..1 across the pass output; the texture has the size of iResolution.',
    uvOrigin: 'Sample it at textureCoordinate.',
    meaning: prose`
      The CAMERA frame from u_frameDelay frames ago. It comes from the history buffer that all passes
      share, not from this pass's own output: use a feedback input for that.`,
    performance: prose`
      Keeps a full-size RGBA copy of every frame, up to 60 of them. At 720x1280 that is about 3.7 MB
      a frame.`,
    textureUnit: 14,
  },
  {
    name: 'u_frameDelay',
    glslType: 'int',
    attachPoints: ['pre_3d'],
    gateUniform: 'u_hasDelayedFrame',
    requires: 'metadata.temporalEffectsRequired = true',
    gate: 'Written only together with a delayed frame.',
    firstFrame: '0 until the first delayed frame is bound, then the configured value.',
    coordinateSystem: 'frames',
    meaning: prose`
      How many frames back u_previousFrame is. The value comes from metadata.frameDelayCount, clamped
      to 1..60. The default is 15, half a second at 30 frames per second.`,
  },
  {
    name: 'u_hasDelayedFrame',
    glslType: 'int',
    attachPoints: ['pre_3d'],
    requires: 'none',
    gate: 'Written on every path, unlike u_previousFrame and u_frameDelay.',
    firstFrame: '0 until the history holds more than u_frameDelay frames.',
    coordinateSystem: 'unitless',
    meaning: prose`
      1 when u_previousFrame holds a real delayed frame. While it reads 0, show the current frame:
      neither the delayed picture nor the delay is bound yet.`,
  },
  {
    name: 'u_previousSegmentationMask',
    glslType: 'sampler2D',
    attachPoints: ['pre_3d'],
    gateUniform: 'u_hasDelayedSegmentationMask',
    requires: 'temporalEffectsRequired AND backgroundSegmentationRequired',
    gate: prose`
      Bound only inside the delayed-frame branch, so there is no delayed mask without a delayed
      frame.`,
    firstFrame: 'Undefined until u_hasDelayedSegmentationMask is 1.',
    coordinateSystem: "0..1 across the pass output; the texture has the model's own resolution.",
    uvOrigin: 'Sample it at textureCoordinate.',
    meaning: prose`
      The person mask from u_frameDelay frames ago. It belongs to the same moment as u_previousFrame,
      so the two cut a person out of the earlier picture exactly.`,
    performance: 'Adds a copy of the mask to every entry of the frame history.',
    textureUnit: 13,
  },
  {
    name: 'u_hasDelayedSegmentationMask',
    glslType: 'int',
    attachPoints: ['pre_3d'],
    requires: 'none',
    gate: 'Written on every path, 0 while no delayed mask exists.',
    firstFrame: 0,
    coordinateSystem: 'unitless',
    meaning: prose`
      1 when u_previousSegmentationMask holds a real delayed mask. Fall back to the current mask
      while it reads 0.`,
  },
];
