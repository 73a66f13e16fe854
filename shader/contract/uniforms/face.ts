/*
 * States the facts about the uniforms that describe the tracked face: whether there is one, its
 * landmarks, and the box around them. What matters most is how each behaves once tracking is lost.
 * The flag, the count and the size go back to zero, whereas the landmark arrays and the centre
 * keep their last values, so a shader has to test u_hasFace before it trusts them. completeEntry
 * turns these facts into full catalogue entries, and their order here is their order in the
 * listings.
 */
import { prose } from '../../../base/prose';
import type { UniformFacts } from '../uniformEntry';

/**
 * Shared by the landmarks, the size and the centre, so that they can be combined without
 * conversion: a point minus the centre, divided by the size, is a place within the face box.
 */
const imageSpace = prose`
  Normalised image space, 0..1 on both axes across the pass output, the same space as the pass's
  textureCoordinate.`;
/**
 * Only positions take this text. u_faceSize leaves it out and reads "n/a", because a width and
 * height have no origin.
 */
const topLeft = prose`
  Top left, as for textureCoordinate. Android camera feeds are mirrored in X; the mirrorInputX
  uniform tells a shader so.`;

/**
 * Each vec2 element takes a whole uniform vector, so 478 elements exceed both guaranteed limits,
 * 256 and 224, before the shader declares anything else.
 */
const landmarkCost = prose`
  478 uniform vectors. GL ES 3.0 guarantees only 256 for a vertex and 224 for a fragment shader, so
  the full array can fail to link on weak drivers. Read it with literal indices wherever possible:
  a computed index defeats constant folding.`;

/**
 * 468 mesh points and 10 iris points make 478, so the arrays are declared at the larger size and
 * u_landmarkCount tells which part is valid. An upload of 956 floats is 478 pairs, and a shader
 * with both arrays needs 956 vectors. For landmarks between 0.3 and 0.7 in X the box is 0.4 wide
 * and its centre is at 0.5. The alias flag keeps u_faceLandmarks from being marked as advertised,
 * while its stable status leaves it valid to declare. u_faceCenter is stale, which does not
 * withhold it, so its rule for generated code is spelled out.
 */
export const faceUniforms: readonly UniformFacts[] = [
  {
    name: 'u_hasFace',
    glslType: 'int',
    requires: 'face tracking (on by default)',
    gate: 'Written at both attach points. Set to 0 when tracking is lost.',
    firstFrame: '0 until the first tracked frame.',
    coordinateSystem: 'unitless',
    meaning: prose`
      1 while a face is tracked, 0 otherwise. Test it before reading any face value: several of them
      are not reset when tracking is lost and would freeze the effect on the last pose.`,
  },
  {
    name: 'u_landmarkCount',
    glslType: 'int',
    requires: 'face tracking',
    gate: 'Written while a face is tracked and reset to 0 when tracking is lost.',
    firstFrame: 0,
    coordinateSystem: 'unitless',
    meaning: prose`
      Number of VALID entries in u_landmarks2D / u_faceLandmarks. It reads 478 with the iris-refined
      face model, 468 without it, and 0 while no face is tracked. The iris points, indices above
      467, exist only while it reads 478.`,
  },
  {
    name: 'u_landmarks2D',
    glslType: 'vec2',
    gateUniform: 'u_hasFace',
    requires: 'face tracking',
    gate: prose`
      Uploaded only while a face is tracked. It is not cleared when tracking is lost, so it keeps the
      last pose until u_hasFace is tested.`,
    firstFrame: prose`
      Every element reads vec2(0.0) before the first tracked face. That is the top-left corner of
      the picture, not its centre.`,
    coordinateSystem: imageSpace,
    uvOrigin: topLeft,
    meaning: prose`
      MediaPipe face-mesh landmarks in image space. They stand in MediaPipe order: 152 is the chin
      and 1 the nose tip. Compare them with textureCoordinate directly. Only the first
      u_landmarkCount elements are valid.`,
    performance: landmarkCost,
    array: {
      maxCount: 478,
      declareAs: 'uniform vec2 u_landmarks2D[478];',
      countUniform: 'u_landmarkCount',
      layout: prose`
        A flat list of x, y pairs uploaded as a vec2 array, count = floats / 2. Elements past
        u_landmarkCount hold whatever an earlier frame left there.`,
    },
  },
  {
    name: 'u_faceLandmarks',
    alias: true,
    glslType: 'vec2',
    requires: 'face tracking',
    gate: prose`
      Uploaded together with u_landmarks2D, only while a face is tracked, and not cleared when
      tracking is lost.`,
    firstFrame:
      'Every element reads vec2(0.0), the top-left corner, before the first tracked face.',
    coordinateSystem: imageSpace,
    uvOrigin: topLeft,
    meaning: prose`
      Alias of u_landmarks2D - the binder uploads the same data to both names. Declare only one of
      them: a shader with both arrays pays twice.`,
    performance: prose`
      Another 478 uniform vectors on top of u_landmarks2D when a shader declares both, far beyond
      what GL ES 3.0 guarantees.`,
    array: {
      maxCount: 478,
      declareAs: 'uniform vec2 u_faceLandmarks[478];',
      countUniform: 'u_landmarkCount',
      layout: prose`
        The same upload from the same source as u_landmarks2D: a flat list of x, y pairs, count =
        floats / 2.`,
    },
  },
  {
    name: 'u_faceSize',
    glslType: 'vec2',
    requires: 'face tracking',
    gate: prose`
      Written while a face is tracked and reset to vec2(0.0) when tracking is lost. At post-3D it is
      written twice a frame, with the same value.`,
    firstFrame: 'vec2(0.0) until the first tracked face.',
    coordinateSystem: imageSpace,
    meaning: prose`
      Axis-aligned bounding-box size of the tracked landmarks (maxX-minX, maxY-minY), cached once
      per tracker update. It is a size in the picture, not a head size in metres, and it ignores
      roll: a tilted head gets a wider box.`,
  },
  {
    name: 'u_faceCenter',
    glslType: 'vec2',
    status: 'stale',
    gateUniform: 'u_hasFace',
    requires: 'face tracking',
    gate: prose`
      Uploaded only while a face is tracked and not uploaded again on tracking loss, so it keeps the
      last centre indefinitely.`,
    firstFrame: 'vec2(0.0), the top-left corner, until the first tracked face.',
    coordinateSystem: imageSpace,
    uvOrigin: topLeft,
    meaning: prose`
      Centre of the landmark bounding box, (minX+maxX)*0.5, (minY+maxY)*0.5. Since nothing resets it,
      an effect that reads it without testing u_hasFace stays where the face was last seen.`,
    generatedCodeRule: prose`
      Generated code never exposes u_faceCenter directly. It is reachable only through a wrapper
      that returns a fallback of the caller's choice while u_hasFace is 0.`,
  },
];
