/**
 * Holds the reference for writing a full-frame pass: the names the shader can use, with text ready
 * to copy, and named sets of face landmarks. The compact rows are turned once, at load, into
 * entries that carry a declaration, and each entry's group ties it to one of the titled groups.
 * `landmarkArray` makes a similar snippet from a landmark set. The feedback sampler's name is
 * shared with the editor's state, so the copied declaration and the editor's fallback name agree.
 */
type UniformGroup = 'core' | 'face' | 'segmentation' | 'feedback';

export interface BuiltinUniform {
  readonly group: UniformGroup;
  readonly name: string;
  readonly type: string;
  readonly note: string;
  /** What is copied for it. */
  readonly declaration: string;
}

/** In the order shown. */
export const uniformGroups: readonly { readonly id: UniformGroup; readonly title: string }[] = [
  { id: 'core', title: 'Always available' },
  { id: 'face', title: 'Face tracking' },
  { id: 'segmentation', title: 'Background mask' },
  { id: 'feedback', title: 'Previous frame' },
];

/**
 * A tuple, so the position decides the meaning: swapping name and type would still compile, as
 * both are strings.
 */
type Row = readonly [group: UniformGroup, name: string, type: string, note: string];

/**
 * The type column goes into the declaration as it stands, so it must be valid GLSL. A type
 * starting with "in " marks an input of the shader instead of a uniform.
 */
const rows: readonly Row[] = [
  [
    'core',
    'inputImageTexture',
    'sampler2D',
    'Output of the previous stage (camera if this is the first pass).',
  ],
  [
    'core',
    'textureCoordinate',
    'in vec2',
    "This fragment's UV, 0..1. Declare as `in`, not uniform.",
  ],
  ['core', 'iTime', 'float', 'Seconds since the shader started. Drives all animation.'],
  ['core', 'iResolution', 'vec2', 'Output size in pixels. Use for aspect correction.'],
  [
    'face',
    'u_landmarks2D',
    'vec2[478]',
    'Face landmarks, normalized 0..1 image space. Also bound as u_faceLandmarks.',
  ],
  [
    'face',
    'u_hasFace',
    'int',
    '1 while a face is tracked. ALWAYS check this — the array is stale otherwise.',
  ],
  ['face', 'u_landmarkCount', 'int', '478 when tracking, 0 when not.'],
  ['face', 'u_faceCenter', 'vec2', 'Face bounding-box centre, normalized.'],
  [
    'face',
    'u_faceSize',
    'vec2',
    'Face bounding-box size, normalized. Scale effects by this so they hold at any distance.',
  ],
  ['face', 'u_faceTransform', 'mat4', 'MediaPipe rigid pose matrix. u_hasFaceTransform gates it.'],
  [
    'segmentation',
    'segmentationMask',
    'sampler2D',
    'r = 1 person, 0 background. Requires backgroundSegmentationRequired.',
  ],
  [
    'segmentation',
    'u_hasSegmentationMask',
    'int',
    '1 once the mask is ready. Pass the camera through until then.',
  ],
  [
    'feedback',
    '<your feedback sampler>',
    'sampler2D',
    'Last frame of THIS pass. Only bound when Feedback is enabled.',
  ],
  [
    'feedback',
    'u_previousFrame',
    'sampler2D',
    'Delayed CAMERA frame (distinct from feedback). u_hasDelayedFrame gates it.',
  ],
];

/** The sampler under which the editor binds a pass's own last frame. */
export const feedbackUniform = 'u_feedback';

/** What the runtime binds into a full-frame pass by itself. */
export const builtinUniformReference: readonly BuiltinUniform[] = rows.map(
  ([group, name, type, note]) => {
    // A name in angle brackets is a placeholder for the reader and no GLSL identifier, so the
    // declaration takes the editor's own sampler name: "uniform sampler2D u_feedback;".
    const declared = name.startsWith('<') ? feedbackUniform : name;
    // "in vec2" gives "in vec2 textureCoordinate;", while "float" gives "uniform float iTime;".
    const declaration = type.startsWith('in ')
      ? `${type} ${declared};`
      : `uniform ${type} ${declared};`;
    // The name stays as written in the row, so a placeholder is still shown as one.
    return { group, name, type, note, declaration };
  },
);

export interface LandmarkGroup {
  /**
   * Shown to the user, and tells the left side from the right where both exist.
   */
  readonly label: string;
  /** Into the face mesh of 478 points. */
  readonly indices: readonly number[];
}

/**
 * The order of the indices becomes the order of the array in the shader, so a line should be
 * listed from end to end. The jaw line runs this way: 152, the chin tip, is the 11th of its 21
 * points. Indices must stay within 0 to 477.
 */
export const landmarkIndexGroups: readonly LandmarkGroup[] = [
  {
    label: 'Jaw line (ear → chin → ear)',
    indices: [
      234, 93, 132, 58, 172, 136, 150, 149, 176, 148, 152, 377, 400, 378, 379, 365, 397, 288, 361,
      323, 454,
    ],
  },
  { label: 'Upper lip / moustache line', indices: [61, 40, 37, 0, 267, 270, 291] },
  { label: 'Lower lip', indices: [61, 146, 91, 181, 84, 17, 314, 405, 321, 291] },
  { label: 'Chin tip', indices: [152] },
  { label: 'Nose tip', indices: [1] },
  { label: 'Mouth corners (L, R)', indices: [61, 291] },
  { label: 'Left eye ring', indices: [33, 246, 161, 160, 159, 158, 157, 173, 133] },
  { label: 'Right eye ring', indices: [263, 466, 388, 387, 386, 385, 384, 398, 362] },
  { label: 'Left eye — outer, inner, upper lid, lower lid', indices: [33, 133, 159, 145] },
  { label: 'Right eye — outer, inner, upper lid, lower lid', indices: [263, 362, 386, 374] },
  { label: 'Iris centres (L, R) — 478-point data only', indices: [468, 473] },
  { label: 'Forehead centre', indices: [10] },
];

/**
 * The points themselves, read one by one: some phones crash on a shader that looks up the landmarks
 * through an array of indices.
 */
export function landmarkArray({ indices }: LandmarkGroup): string {
  // The mouth corners, 61 and 291, give "vec2 kPts[2] = vec2[2](u_landmarks2D[61],
  // u_landmarks2D[291]);". Both sizes come from the same list, as GLSL wants them equal, and the
  // list must not be empty, since GLSL has no arrays of length zero.
  const reads = indices.map((index) => `u_landmarks2D[${index}]`).join(', ');
  return `vec2 kPts[${indices.length}] = vec2[${indices.length}](${reads});`;
}
