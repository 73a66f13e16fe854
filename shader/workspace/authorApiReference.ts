/** Where the reference lists a name. */
export type ApiSectionId =
  | 'base'
  | 'inputs'
  | 'sequences'
  | 'camera'
  | 'person'
  | 'hair'
  | 'depth'
  | 'face'
  | 'hand'
  | 'historyColour'
  | 'historyMask'
  | 'historyReady'
  | 'feedback'
  | 'helpers';

/**
 * What is known of one built-in apart from its name, which is the key of the map below. Code that
 * passes an entry on without its key loses the name, except as part of the signature.
 */
export interface ApiName {
  readonly section: ApiSectionId;
  /**
   * The place within its section, counted from 0 anew in each one. It is not unique: in 'base', uv
   * and maskUv both have 0, and sampleScene and sampleMask both have 1. In 'inputs', sampleInput
   * and sampleMaskInput share 0 in the same way. A sort by this number alone leaves such pairs in
   * the order they came in.
   */
  readonly order: number;
  /**
   * GLSL text for people to read, with type and parameters. A variable such as 'float time' has no
   * parentheses, a function such as 'bool hasFace()' does. Nothing here compares it with the real
   * declaration, so a change to a built-in has to be repeated by hand.
   */
  readonly signature: string;
  /** Empty where it depends on the shader. */
  readonly note: string;
}

/**
 * Positions carry the meaning. Name, signature and note are all strings, so two of them swapped
 * would still compile and show up only in the finished reference. An empty note is still written
 * out, because the tuple needs its fourth element.
 */
type Row = readonly [name: string, order: number, signature: string, note: string];

/**
 * The source of the map below, grouped by section. The row for time under 'base' becomes the key
 * 'time' with section 'base', order 2, signature 'float time' and its note. Names have to be
 * unique across all the lists, not just within one: the map keeps the last row for a repeated name
 * and drops the earlier one without an error. The type is partial, so a section may be left out;
 * 'helpers' has no list here and therefore adds no entries. A misspelt section key is caught by
 * the compiler.
 */
const sections: Readonly<Partial<Record<ApiSectionId, readonly Row[]>>> = {
  base: [
    [
      'uv',
      0,
      'vec2 uv',
      'Where this pixel is in the frame, 0–1 on both axes. The origin is the top-left corner.',
    ],
    [
      'maskUv',
      0,
      'vec2 maskUv',
      'Where this pixel is on the mask, after the layer’s scale, rotation and offset.',
    ],
    ['sampleScene', 1, 'vec4 sampleScene(vec2 uv)', ''],
    [
      'sampleMask',
      1,
      'vec4 sampleMask(vec2 uv)',
      'The mask texture. Studio picks the still, or the current frame of a sequence/video, for you.',
    ],
    ['time', 2, 'float time', 'Seconds since the filter started. Drive animation with it.'],
    [
      'frameSize',
      3,
      'vec2 frameSize',
      'The frame in pixels. Divide by it when a distance has to be measured in real pixels.',
    ],
    [
      'screenUv',
      4,
      'vec2 screenUv',
      'Where the mesh is on the screen, 0–1. The screen-clip band is measured in it.',
    ],
    [
      'tint',
      5,
      'vec4 tint',
      'The layer’s tint. An alpha below 0.01 means that there is none: use the texture’s colour.',
    ],
    ['opacity', 6, 'float opacity', 'The layer’s opacity. Multiply the final alpha by it.'],
    ['iViewport', 7, 'vec2 iViewport', ''],
    [
      'writeColour',
      8,
      'void writeColour(vec4 c)',
      'Writes the result, in place of assigning out_colour. It expects premultiplied alpha.',
    ],
  ],
  inputs: [
    [
      'sampleInput',
      0,
      'vec4 sampleInput(int i, vec2 uv)',
      'Index 0 is the first input of the list. A video gives the frame that belongs to this moment.',
    ],
    [
      'sampleMaskInput',
      0,
      'vec4 sampleMaskInput(int i, vec2 uv)',
      'An additional image or sequence/video, counted from 0 in the order shown under Inputs.',
    ],
    ['inputSize', 1, 'vec2 inputSize(int i)', 'The size of that input in pixels.'],
    [
      'maskInputCount',
      1,
      'int maskInputCount()',
      'How many additional inputs are connected to the face mask.',
    ],
    ['inputReady', 2, 'bool inputReady(int i)', 'False while a video has no frame to give yet.'],
  ],
  sequences: [
    [
      'inputFrame',
      0,
      'int inputFrame(int i)',
      'The frame that belongs to this moment, from 0. It starts over with the clip.',
    ],
    [
      'maskInputIsSequence',
      0,
      'bool maskInputIsSequence(int i)',
      'True when that input is a sequence/video, false when it is an image.',
    ],
    [
      'inputFrameCount',
      1,
      'int inputFrameCount(int i)',
      'How many frames the converted sequence/video has.',
    ],
    [
      'maskInputFrame',
      1,
      'int maskInputFrame(int i)',
      'The current frame of a sequence/video input. An image always gives 0.',
    ],
    [
      'inputIsSequence',
      2,
      'bool inputIsSequence(int i)',
      'True for a converted video, false for a still. Branch on it where the two differ.',
    ],
  ],
  camera: [
    [
      'sampleCamera',
      0,
      'vec4 sampleCamera(vec2 uv)',
      'The camera frame before anything was drawn on it, in the same coordinates as uv.',
    ],
  ],
  person: [
    [
      'personMask',
      0,
      'float personMask(vec2 uv)',
      '1 on the person and 0 elsewhere. One channel, as large as the frame.',
    ],
    [
      'hasPersonMask',
      1,
      'bool hasPersonMask()',
      'False until segmentation has delivered its first frame.',
    ],
  ],
  hair: [
    [
      'hairMask',
      0,
      'float hairMask(vec2 uv)',
      '1 on hair and 0 elsewhere, with soft edges. It is 0 until the hair was first found, so the scene stays untouched until then.',
    ],
    [
      'hasHairMask',
      1,
      'bool hasHairMask()',
      'False until hair segmentation has delivered its first result.',
    ],
  ],
  depth: [
    [
      'faceDepth',
      0,
      'float faceDepth(vec2 uv)',
      'How far away the head is, from near to far, 0–1. It holds only where a face is tracked.',
    ],
    [
      'hasFaceDepth',
      1,
      'bool hasFaceDepth()',
      'False without a face, and on platforms that supply no depth.',
    ],
  ],
  face: [
    [
      'facePoint',
      0,
      'vec2 facePoint(int i)',
      'A point of the face mesh in 0–1 image coordinates: compare it with uv, never multiply it by frameSize. Prefer literal indices; 152 is the chin and 1 the tip of the nose.',
    ],
    [
      'faceLandmarkCount',
      1,
      'int faceLandmarkCount()',
      'How many points of the face mesh hold in this frame.',
    ],
    ['faceSize', 2, 'vec2 faceSize()', 'The size of the tracked face, as a share of the frame.'],
    [
      'faceCentre',
      3,
      'vec2 faceCentre(vec2 fallback)',
      'The middle of the tracked face, or the fallback without one. Pass vec2(0.5) for the middle of the frame.',
    ],
    ['facePoint3D', 4, 'vec3 facePoint3D(int i)', ''],
    [
      'faceTransform',
      5,
      'mat4 faceTransform()',
      'The pose of the head: its rotation and position in camera space.',
    ],
    [
      'hasFaceTransform',
      6,
      'bool hasFaceTransform()',
      'False while the tracker gives no head pose.',
    ],
    [
      'hasFace',
      7,
      'bool hasFace()',
      'False in every frame without a face. Ask it before you read any point.',
    ],
  ],
  hand: [
    [
      'handPoint',
      0,
      'vec2 handPoint(int i)',
      'One of 21 points of the hand, in the coordinates of the frame. 0 is the wrist, 8 the tip of the index finger.',
    ],
    [
      'handPoint3D',
      1,
      'vec3 handPoint3D(int i)',
      'The same points, with the depth that the tracker gives them relative to the wrist.',
    ],
    ['handConfidence', 2, 'float handConfidence()', 'How sure the tracker is of the hand, 0–1.'],
    ['hasHand', 3, 'bool hasHand()', 'False while no hand is in view.'],
  ],
  historyColour: [['sampleHistory', 0, 'vec4 sampleHistory(vec2 uv)', '']],
  historyMask: [
    [
      'historyMask',
      0,
      'float historyMask(vec2 uv)',
      'The person cut-out of that same earlier moment. One channel, as large as the frame.',
    ],
  ],
  historyReady: [
    ['historyReady', 0, 'bool historyReady()', ''],
    ['historyDelay', 1, 'int historyDelay()', ''],
  ],
  feedback: [
    [
      'sampleFeedback',
      0,
      'vec4 sampleFeedback(vec2 uv)',
      'What this pass itself wrote one frame ago. Transparent black in the first frame.',
    ],
  ],
};

/** Every built-in that authors are told of, with the words that explain it. */
export const AuthorApiReference: ReadonlyMap<string, ApiName> = new Map(
  Object.entries(sections).flatMap(([section, rows]) =>
    rows.map(([name, order, signature, note]) => [
      name,
      { section: section as ApiSectionId, order, signature, note },
    ]),
  ),
);
