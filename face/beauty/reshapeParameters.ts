/**
 * One table of rows is the source for the slider list, the key type and the key list, so a
 * parameter is added or changed in one place. Each row becomes one of these objects: its position
 * gives the id and its reach gives the two flags. ReshapeTab draws sliders from the result and
 * uses the keys to read and write the reshape values in the beauty state.
 */
export interface ReshapeParameter {
  /** The engine's number for it. */
  readonly id: number;
  /**
   * Names the value in the state's reshape object; two rows with the same key would share one
   * value.
   */
  readonly key: ReshapeKey;
  readonly label: string;
  /** The slider runs from minus to plus this. */
  readonly maxAbs: number;
  /**
   * Tells which way is above zero. ReshapeTab appends its sentence about the warp after a space,
   * so the text should end as a full sentence.
   */
  readonly hint: string;
  /** Has no effect with the classic warp. */
  readonly headMeshOnly: boolean;
  /** Drawn by this editor's preview, not yet by the phone and web SDKs. */
  readonly sdkPreviewOnly: boolean;
}

/**
 * Where a parameter works, from widest to narrowest. "any warp" sets neither flag, "head mesh"
 * sets headMeshOnly, and "preview" sets both, since a preview parameter needs the head mesh too.
 */
type Reach = 'any warp' | 'head mesh' | 'preview';

/** In the order of the engine's numbers. */
const rows = [
  ['lip', 'Lip size', 1, 'any warp', 'Above zero: fuller lips.'],
  ['faceSlim', 'Face slim', 1, 'any warp', 'Above zero: a slimmer face.'],
  ['eye', 'Eye size', 1.3, 'any warp', 'Above zero: bigger eyes.'],
  ['nose', 'Nose size', 0.5, 'any warp', 'Above zero: a smaller nose.'],
  ['chin', 'Chin', 0.85, 'any warp', 'Above zero: a shorter chin.'],
  ['brow', 'Eyebrow position', 1, 'any warp', 'Above zero: brows higher.'],
  ['browThickness', 'Eyebrow thickness', 1, 'any warp', 'Above zero: thicker brows.'],
  ['jaw', 'Jaw width', 1, 'any warp', 'Above zero: a narrower jaw.'],
  ['mouthWidth', 'Mouth width', 0.7, 'any warp', 'Above zero: a wider mouth.'],
  ['forehead', 'Forehead height', 1, 'any warp', 'Above zero: a higher hairline.'],
  ['browArch', 'Brow arch', 1, 'head mesh', 'Above zero: a higher arch.'],
  ['browLength', 'Brow length', 1, 'preview', 'Above zero: longer tails.'],
  ['browSpacing', 'Brow spacing', 1, 'head mesh', 'Above zero: brows further apart.'],
  ['noseWidth', 'Nose width', 1, 'head mesh', 'Above zero: narrower nostril wings.'],
  ['noseLength', 'Nose length', 1, 'head mesh', 'Above zero: shorter, the tip lifts.'],
  ['noseBridge', 'Nose bridge', 1, 'head mesh', 'Above zero: a narrower bridge.'],
  ['noseTip', 'Nose tip', 1, 'head mesh', 'Above zero: a smaller tip.'],
  ['eyeSpacing', 'Eye spacing', 1, 'head mesh', 'Above zero: eyes further apart.'],
  ['eyeSlant', 'Eye tilt', 1, 'head mesh', 'Above zero: outer corners up.'],
  ['cheekbones', 'Cheekbones', 1, 'head mesh', 'Above zero: narrower cheekbones.'],
  ['chinWidth', 'Chin width', 1, 'head mesh', 'Above zero: a narrower chin.'],
  ['browTilt', 'Brow tilt', 1, 'preview', 'Above zero: tails up.'],
  ['foreheadWidth', 'Forehead width', 1, 'preview', 'Above zero: a narrower forehead.'],
  ['mouthPosition', 'Mouth position', 1, 'head mesh', 'Above zero: the mouth sits higher.'],
  [
    'smile',
    'Smile',
    1,
    'head mesh',
    'Above zero: a smile, corners up and cheeks lifted. Below zero: a frown, corners down (Studio preview only for now).',
  ],
  [
    'upperLip',
    'Upper lip',
    1,
    'head mesh',
    'Above zero: a fuller upper lip. Adds to Lip size; together they stop at its range.',
  ],
  [
    'lowerLip',
    'Lower lip',
    1,
    'head mesh',
    'Above zero: a fuller lower lip. Adds to Lip size; together they stop at its range.',
  ],
  [
    'faceLength',
    'Face length',
    1,
    'head mesh',
    'Above zero: a shorter face, the chin and mouth rise. Below zero: longer.',
  ],
  ['eyeHeight', 'Eye height', 1, 'head mesh', 'Above zero: the eyes, with the brows, sit higher.'],
  ['headSize', 'Head size', 1, 'head mesh', 'Above zero: a smaller head. Below zero: bigger.'],
  ['noseTipDepth', 'Nose tip depth', 1, 'preview', 'Above zero: the nose tip comes forward.'],
  ['noseBridgeHeight', 'Nose bridge height', 1, 'preview', 'Above zero: a higher bridge.'],
  [
    'noseGlobalHeight',
    'Nose projection',
    1,
    'preview',
    'Above zero: the whole nose projects more.',
  ],
  ['chinDepth', 'Chin depth', 1, 'preview', 'Above zero: the chin comes forward.'],
  ['midfaceDepth', 'Midface depth', 1, 'preview', 'Above zero: the midface comes forward.'],
  ['mouthDepth', 'Mouth depth', 1, 'preview', 'Above zero: the mouth comes forward.'],
  [
    'eyeLeftDepth',
    'Eye depth (left)',
    1,
    'preview',
    'Above zero: the left eye region comes forward.',
  ],
  [
    'eyeRightDepth',
    'Eye depth (right)',
    1,
    'preview',
    'Above zero: the right eye region comes forward.',
  ],
  ['browsDepth', 'Brow depth', 1, 'preview', 'Above zero: the brow ridge comes forward.'],
  ['eyeLeftSize', 'Eye size (left)', 1.3, 'preview', 'Above zero: a bigger left eye.'],
  ['eyeRightSize', 'Eye size (right)', 1.3, 'preview', 'Above zero: a bigger right eye.'],
  [
    'eyeLeftDistance',
    'Eye position (left)',
    1,
    'preview',
    'Shifts the left eye in/out from the nose.',
  ],
  [
    'eyeRightDistance',
    'Eye position (right)',
    1,
    'preview',
    'Shifts the right eye in/out from the nose.',
  ],
  ['eyeLeftRotation', 'Eye tilt (left)', 1, 'preview', 'Above zero: the left outer corner lifts.'],
  [
    'eyeRightRotation',
    'Eye tilt (right)',
    1,
    'preview',
    'Above zero: the right outer corner lifts.',
  ],
] as const satisfies readonly (readonly [string, string, number, Reach, string])[];

/**
 * The union of the first column. It depends on "as const" above, without which the keys would
 * widen to string and a misspelt key would no longer fail to compile.
 */
export type ReshapeKey = (typeof rows)[number][0];

/**
 * The id is the row's index, counted from 0: "eye" is the third row and gets id 2, with a range
 * from -1.3 to 1.3. Inserting, removing or moving a row therefore renumbers those after it, which
 * breaks the match with the engine's numbers and with the ids that ReshapeTab hides. New rows
 * belong at the end, where the next id is 45.
 */
export const reshapeParameters: readonly ReshapeParameter[] = rows.map(
  ([key, label, maxAbs, reach, hint], id) => ({
    id,
    key,
    label,
    maxAbs,
    hint,
    headMeshOnly: reach !== 'any warp',
    sdkPreviewOnly: reach === 'preview',
  }),
);

/**
 * In row order and with hidden parameters included, which lets ResetSliders check the whole set.
 */
export const reshapeKeys: readonly ReshapeKey[] = rows.map(([key]) => key);
