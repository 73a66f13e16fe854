/*
 * Describes the uniforms for the head's pose in space and for the matrices around it, and marks
 * which of them carry usable data. The rigid transform and the 3D landmarks are live, but they
 * stand in different spaces and depend on different flags. Other entries have the status dead,
 * because nothing writes them, or degenerate, because they are bound but say nothing about the
 * real camera. The dead ones share one set of facts and point to a working replacement.
 */
import { prose } from '../../../base/prose';
import type { UniformFacts } from '../uniformEntry';

/**
 * The facts that the five dead entries below have in common. Each spreads this object first and
 * then adds its own name, type and replacement, so a field written after the spread would win over
 * the shared one. The const assertion keeps 'dead' and 'pre_3d' as literal types; without it they
 * would widen to string. A change here reaches all five entries, so a uniform that starts to
 * receive data needs its own gate, status and requires instead of this spread.
 */
const neverFed = {
  attachPoints: ['pre_3d'],
  status: 'dead',
  requires: '3D pose estimation - NOT PRESENT',
  gate: 'Never written: the pose estimation that would feed it is absent from the runtime.',
  performance: 'n/a',
} as const;

/**
 * u_hasFace and u_hasFaceTransform can differ in the same frame, so test the flag that the entry
 * names. The 3D landmarks keep old values after tracking is lost, and their valid count comes from
 * u_landmarkCount: a buffer of 1404 floats gives 1404 / 3 = 468 elements, and anything above 478
 * is cut off. Declaring both landmark arrays takes 478 + 478 = 956 uniform vectors, far above the
 * guaranteed 224. In u_projectionMatrix the half-width of 5 cm makes the x scale 1 / 5 = 0.2, so
 * 2.5 cm from the centre lands at 0.5 in device coordinates.
 */
export const headPoseUniforms: readonly UniformFacts[] = [
  {
    name: 'u_faceTransform',
    glslType: 'mat4',
    attachPoints: ['pre_3d'],
    gateUniform: 'u_hasFaceTransform',
    requires: 'face tracking with the transform-matrix output',
    gate: prose`
      Written when the tracker delivers a fresh matrix. Its gate is u_hasFaceTransform, which is
      independent of the 2D landmarks and of u_hasFace.`,
    firstFrame: 'The zero matrix until the first transform arrives.',
    coordinateSystem: prose`
      From canonical-face model space to a metric camera space. It is not premultiplied by a
      projection.`,
    meaning: prose`
      Rigid pose (rotation + translation + scale) of the tracked head. Use it for directions and
      distances relative to the head. It cannot be composed with u_projectionMatrix into a
      screen-space transform, since that projection belongs to another space.`,
    performance: '4 uniform vectors.',
  },
  {
    name: 'u_hasFaceTransform',
    glslType: 'int',
    attachPoints: ['pre_3d'],
    requires: 'none',
    gate: 'Written for every pre-3D pass, 0 while there is no fresh matrix.',
    firstFrame: 0,
    coordinateSystem: 'unitless',
    meaning: prose`
      1 when u_faceTransform holds a fresh matrix. It reads 0 otherwise, also while u_hasFace reads
      1: the 2D landmarks can be there before the pose is.`,
  },
  {
    name: 'u_landmarks3D',
    glslType: 'vec3',
    attachPoints: ['pre_3d'],
    gateUniform: 'u_hasFace',
    requires: 'face tracking with 3D landmark output',
    gate: 'Bound while 3D landmarks exist. It is not reset when tracking is lost.',
    firstFrame: 'Every element reads vec3(0.0) until the first 3D landmarks arrive.',
    coordinateSystem: prose`
      The tracker's own space: x and y broadly along the image axes, z a relative depth at the scale
      of x. It is neither metric nor the space of u_faceTransform.`,
    uvOrigin: 'n/a: a tracker space, not texture coordinates.',
    meaning: prose`
      Per-vertex 3D face-mesh landmarks, for billboard-style placement. They stand in the order of
      u_landmarks2D. There is no count uniform of their own; take the number of valid elements from
      u_landmarkCount.`,
    performance: prose`
      478 more uniform vectors, on top of the 478 of u_landmarks2D. GL ES 3.0 guarantees 224 for a
      fragment shader, so ask for it only where depth is needed.`,
    array: {
      maxCount: 478,
      declareAs: 'uniform vec3 u_landmarks3D[478];',
      countUniform: null,
      layout: prose`
        A flat list of x, y, z triples uploaded as a vec3 array, count = the smaller of floats / 3
        and 478. Without a count uniform, the valid count is that of u_landmarkCount.`,
    },
  },
  {
    ...neverFed,
    name: 'u_faceRotation',
    glslType: 'float',
    firstFrame: '0.0, and so forever.',
    coordinateSystem: 'radians',
    meaning: 'Intended head roll angle.',
    replacement: prose`
      Derive roll from u_landmarks2D: atan of the vector between the outer eye corners (indices 33
      and 263). Or use u_faceTransform when it is available.`,
  },
  {
    ...neverFed,
    name: 'u_leftEyePos',
    glslType: 'vec2',
    firstFrame: 'vec2(0.0), and so forever.',
    coordinateSystem: 'normalised image space',
    meaning: 'Intended left-eye centre. No data ever reaches it.',
    replacement: 'u_landmarks2D[33] / u_landmarks2D[133], or the iris point [468].',
  },
  {
    ...neverFed,
    name: 'u_rightEyePos',
    glslType: 'vec2',
    firstFrame: 'vec2(0.0), and so forever.',
    coordinateSystem: 'normalised image space',
    meaning: 'Intended right-eye centre. No data ever reaches it.',
    replacement: 'u_landmarks2D[263] / u_landmarks2D[362], or the iris point [473].',
  },
  {
    ...neverFed,
    name: 'u_faceCenter3D',
    glslType: 'vec3',
    firstFrame: 'vec3(0.0), and so forever.',
    coordinateSystem: 'image space with a relative depth',
    meaning: 'Intended face centre with depth. No data ever reaches it.',
    replacement: 'u_faceCenter for x/y; u_landmarks3D for depth.',
  },
  {
    ...neverFed,
    name: 'u_nosePos3D',
    glslType: 'vec3',
    firstFrame: 'vec3(0.0), and so forever.',
    coordinateSystem: 'image space with a relative depth',
    meaning: 'Intended nose-tip position with depth. No data ever reaches it.',
    replacement: 'u_landmarks2D[1] for x/y; u_landmarks3D[1] for depth.',
  },
  {
    name: 'u_viewMatrix',
    glslType: 'mat4',
    attachPoints: ['pre_3d'],
    status: 'degenerate',
    requires: 'none',
    gate: 'Always bound.',
    firstFrame: 'The identity matrix.',
    meaning: prose`
      ALWAYS THE IDENTITY MATRIX. It says nothing about the camera; multiplying by it changes
      nothing.`,
    performance: '4 uniform vectors.',
  },
  {
    name: 'u_projectionMatrix',
    glslType: 'mat4',
    attachPoints: ['pre_3d'],
    status: 'degenerate',
    requires: 'none',
    gate: 'Always bound.',
    firstFrame: 'The same synthetic projection as in every later frame.',
    coordinateSystem:
      'From an assumed face space, in centimetres, to normalised device coordinates.',
    meaning: prose`
      Maps an assumed ~10 cm face-space extent to NDC. It is a synthetic orthographic projection: its
      half-width is fixed at 5 cm, its half-height follows the aspect of the GL viewport, and its z
      scale is -0.01. It is neither the camera's projection nor the one that the overlay stage
      renders 3D content with, so nothing placed with it lines up with either.`,
    performance: '4 uniform vectors.',
  },
];
