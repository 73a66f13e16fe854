/*
 * Describes the uniforms that carry one tracked hand into a shader. u_hasHand decides whether the
 * rest means anything, and the landmark array names its flag and its count by plain strings, so a
 * renamed uniform has to be changed in those references and in declareAs too. Losing the hand sets
 * the flag, the count and both scores to 0, while the landmarks keep their last pose.
 */
import { prose } from '../../../base/prose';
import type { UniformFacts } from '../uniformEntry';

/**
 * A full landmark buffer is 21 * 3 = 63 floats, and the index fingertip, landmark 8, takes floats
 * 24 to 26 of it. The number 21 stands in maxCount, in declareAs and in the texts, and these have
 * to agree. A loop up to u_handLandmarkCount draws nothing once the hand is lost, because the
 * count is then 0. A shader that reads a fixed landmark has no such protection and must test
 * u_hasHand, or it goes on drawing at the old position.
 */
export const handUniforms: readonly UniformFacts[] = [
  {
    name: 'u_hasHand',
    glslType: 'int',
    requires: 'hand tracking',
    gate: 'Written every frame; 0 while no hand is tracked.',
    firstFrame: 0,
    coordinateSystem: 'unitless',
    meaning: prose`
      1 when a hand is tracked AND the packed landmark buffer holds at least the full 21x3 floats.
      It is the gate of all hand data: test it before reading u_handLandmarks, which keeps its last
      pose.`,
  },
  {
    name: 'u_handLandmarkCount',
    glslType: 'int',
    requires: 'hand tracking',
    gate: 'Written while a hand is tracked and reset to 0 when tracking is lost.',
    firstFrame: 0,
    coordinateSystem: 'unitless',
    meaning: '21 when a hand is tracked, 0 otherwise. It never reads any other value.',
  },
  {
    name: 'u_handLandmarks',
    glslType: 'vec3',
    gateUniform: 'u_hasHand',
    requires: 'hand tracking',
    gate: 'Uploaded only while a hand is tracked. It is not cleared when tracking is lost.',
    firstFrame: 'Every element reads vec3(0.0) until the first tracked hand.',
    coordinateSystem: prose`
      x and y in the image space of u_landmarks2D, 0..1 across the pass output; z a relative depth
      at the scale of x, negative towards the camera.`,
    uvOrigin: 'Top left, as for u_landmarks2D.',
    meaning: prose`
      MediaPipe 21-point hand landmarks. They stand in MediaPipe order: 0 is the wrist and 8 the
      index fingertip. These are the image-space landmarks, not the world landmarks, so x and y can
      be compared with textureCoordinate directly.`,
    performance: '21 uniform vectors.',
    array: {
      maxCount: 21,
      declareAs: 'uniform vec3 u_handLandmarks[21];',
      countUniform: 'u_handLandmarkCount',
      layout: prose`
        21 vec3. The runtime resolves the location as "u_handLandmarks[0]" first and as
        "u_handLandmarks" second, so both spellings name one uniform.`,
    },
  },
  {
    name: 'u_handHandedness',
    glslType: 'float',
    gateUniform: 'u_hasHand',
    requires: 'hand tracking',
    gate: 'Written while a hand is tracked and reset to 0.0 when tracking is lost.',
    firstFrame: '0.0 until the first tracked hand.',
    coordinateSystem: 'unitless',
    meaning: prose`
      The tracker's handedness score, taken straight from the packed result. No threshold between
      left and right is defined for it, so do not build an effect on one.`,
  },
  {
    name: 'u_handConfidence',
    glslType: 'float',
    requires: 'hand tracking',
    gate: 'Written while a hand is tracked and reset to 0.0 when tracking is lost.',
    firstFrame: '0.0 until the first tracked hand.',
    coordinateSystem: 'unitless',
    meaning: prose`
      Detection confidence for the tracked hand. It runs from 0 to 1; use it to fade an effect in
      rather than to gate it, which is the job of u_hasHand.`,
  },
];
