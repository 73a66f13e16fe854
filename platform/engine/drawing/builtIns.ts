/*
 * Maps the names that shaders may declare to functions that read the value from the current frame.
 * Nothing is stored here, so a value is as fresh as the frame handed in. Uniforms and samplers are
 * kept in separate maps, and several flags among the uniforms tell whether the texture of a
 * matching sampler exists.
 */
import type { ChainAttachPoint } from '../../../shader/contract/uniformEntry';
import type { Frame } from './frame';
import type { SamplerValue, UniformValue } from './gl/program';

type Bind<Value> = (frame: Frame, attachPoint: ChainAttachPoint) => Value;

const resolution: Bind<UniformValue> = ({ outputSize: { width, height } }) => [width, height];
/**
 * Takes textures as well as booleans: null gives 0 and a texture gives 1, in step with the
 * samplers below.
 */
const toInt = (isOn: unknown) => (isOn ? 1 : 0);
const identity = [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1];

/**
 * What full-frame shaders read without asking for it. Names that no phone feeds are left out, and so
 * read zero here too.
 */
export const builtInUniforms: ReadonlyMap<string, Bind<UniformValue>> = new Map(
  Object.entries<Bind<UniformValue>>({
    iTime: ({ seconds }) => seconds,
    time: ({ seconds }) => seconds,
    iResolution: resolution,
    iChannel0Resolution: resolution,
    iViewport: resolution,
    strength: () => 1,
    u_hasFace: ({ face }) => toInt(face.isTracked),
    u_landmarkCount: ({ face }) => face.pointCount,
    u_landmarks2D: ({ face }) => face.points2D,
    u_faceLandmarks: ({ face }) => face.points2D,
    u_landmarks3D: ({ face }) => face.points3D,
    u_faceSize: ({ face }) => face.size,
    u_faceCenter: ({ face }) => face.centre,
    u_faceTransform: ({ face }) => face.transform,
    u_hasFaceTransform: ({ face }) => toInt(face.isTracked),
    u_viewMatrix: () => identity,
    // Ten centimetres of an assumed face across the picture.
    u_projectionMatrix({ composite: { picture } }) {
      // The last row leaves w at 1, so nothing shrinks with distance. At 720 by 1280 the aspect is
      // 1.78 and the y scale 0.1125, which keeps a centimetre equally long both ways.
      const aspect = picture.height / picture.width;
      return [0.2, 0, 0, 0, 0, 0.2 / aspect, 0, 0, 0, 0, -0.01, 0, 0, 0, 0, 1];
    },
    u_hasHand: ({ hand }) => toInt(hand.isTracked),
    u_handLandmarkCount: ({ hand }) => (hand.isTracked ? 21 : 0),
    u_handLandmarks: ({ hand }) => hand.points,
    u_handHandedness: ({ hand }) => hand.handedness,
    u_handConfidence: ({ hand }) => hand.confidence,
    u_hasSegmentationMask: ({ cutouts }) => toInt(cutouts.person),
    u_hasHairMatte: ({ cutouts }) => toInt(cutouts.hair),
    u_hasDelayedFrame: ({ past }) => toInt(past.picture),
    u_frameDelay: ({ past }) => past.delay,
    // Has a flag of its own because the past picture can be there while its person mask is null.
    u_hasDelayedSegmentationMask: ({ past }) => toInt(past.person),
  }),
);

/**
 * These can be null; shaders are expected to check the flag of the same field first, such as
 * u_hasHairMatte for hairMatte.
 */
export const builtInSamplers: ReadonlyMap<string, Bind<SamplerValue>> = new Map(
  Object.entries<Bind<SamplerValue>>({
    segmentationMask: ({ cutouts }) => cutouts.person,
    hairMatte: ({ cutouts }) => cutouts.hair,
    u_previousFrame: ({ past }) => past.picture,
    u_previousSegmentationMask: ({ past }) => past.person,
  }),
);
