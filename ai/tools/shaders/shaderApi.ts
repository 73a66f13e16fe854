/*
 * Holds the guide to shader writing that a model gets when it asks for it, as plain data with no
 * look at the open project. Declarations are grouped by what they depend on, and the surfaces tell
 * which tool takes which kind of shader. The texts name uniforms and tools that other code acts
 * on: withFrameHistory looks for u_previousFrame, and set_hair is a key of toolTable. These are
 * bare strings, so the type checker won't notice when a rename leaves them behind.
 */
import type { AiToolResult } from '../../../bridge/aiRecords';

/**
 * The glsl text may hold more than one declaration, as for the mask and its flag, so that a
 * sampler and the uniform that guards it are copied together.
 */
const entry = (glsl: string, desc: string) => ({ glsl, desc });

/** What the model may build upon in a shader. Every declaration stands as it is to be copied. */
const shaderApiBrief = {
  howToDeclare:
    'Declare each uniform that you use after the #version and precision lines. The input and output are always "in vec2 textureCoordinate;" and "out vec4 fragColor;". Sample textures at textureCoordinate.',
  always: [
    entry(
      'uniform sampler2D inputImageTexture;',
      'The input picture: the camera for a face or background shader, the finished composite for a pass after 3D.',
    ),
    entry(
      'in vec2 textureCoordinate;',
      'UV of the fragment, 0..1, with its origin at the top left.',
    ),
    entry(
      'uniform float iTime;  // and: uniform float time;',
      'Seconds since the start. Use it to animate: shaders do animate.',
    ),
    entry('uniform vec2 iResolution;', 'Size of the frame in pixels.'),
  ],
  face: [
    entry(
      'uniform int u_hasFace;',
      '1 while a face is tracked, else 0. Put all face code behind it.',
    ),
    entry(
      'uniform int u_landmarkCount;  uniform vec2 u_landmarks2D[478];',
      'Points of the face mesh, 0..1 with y down. 10 is the forehead, 152 the chin, 234 the left cheek, 454 the right cheek, 1 the nose.',
    ),
    entry(
      'uniform vec2 u_faceCenter;  uniform vec2 u_faceSize;',
      'Centre and extent of the face, 0..1.',
    ),
  ],
  segmentation: [
    entry(
      'uniform sampler2D segmentationMask;  uniform int u_hasSegmentationMask;',
      'Cutout of the person: red is about 1 on the person. Needs body segmentation, so call set_background_shader or set_background_blur first, and test the flag.',
    ),
    entry(
      'uniform sampler2D hairMatte;  uniform int u_hasHairMatte;',
      'Cutout of the hair: red is about 1 on hair. Call set_hair first, and test the flag.',
    ),
  ],
  feedback: [
    entry(
      'uniform sampler2D u_previousFrame;  uniform int u_hasDelayedFrame;',
      'The camera picture of some frames ago (not your own last output), for echoes and trails. Installing a shader that reads it switches it on. Show the current frame while the flag is 0.',
    ),
  ],
  crossPlatform: [
    entry(
      'uniform int mirrorInputX;',
      '1 on Android, where the camera picture is mirrored, 0 on iOS and desktop. Bound for passes of add_face_shader. An effect that is not the same left and right flips x when it is 1.',
    ),
  ],
  surfaces: {
    add_face_shader: 'A full-frame pass over the picture. It gets everything above.',
    set_background_shader:
      'The compositor behind the person. It gets the cutout, the camera, the time and the face values.',
    set_face_mask_shader:
      'Another contract, on the face mesh: start with #include "kelvra_mask.glsl" and write out_colour. Paint from maskUv and time, with alpha 0 where the face should show. Declare no uniforms of your own, and do not call sampleMask().',
    set_hair: 'Switches the hair matte on, and can tint or remove hair.',
  },
  notes:
    'Never tell the user that a shader cannot animate, or cannot use the cutout of the person or the hair: switch the cutout on first, then sample it.',
};

/**
 * The copy is shallow: members set on one result stay out of the next, but the lists and the
 * surfaces inside are shared by all results and must not be changed in place. It takes no
 * arguments and still fits the Tool type, since a function may ignore what it is passed.
 */
export const getShaderApi = (): AiToolResult => ({ ...shaderApiBrief });
