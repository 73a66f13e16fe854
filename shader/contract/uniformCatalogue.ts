import { completeEntry, type UniformContractEntry } from './uniformEntry';
import { cutoutUniforms } from './uniforms/cutouts';
import { faceUniforms } from './uniforms/face';
import { frameHistoryUniforms } from './uniforms/frameHistory';
import { handUniforms } from './uniforms/hand';
import { headPoseUniforms } from './uniforms/headPose';
import { passInputUniforms } from './uniforms/passInputs';
import { timeAndSizeUniforms } from './uniforms/timeAndSize';

/** Every listing that authors see follows this order. */
export const uniformCatalogue: readonly UniformContractEntry[] = [
  ...timeAndSizeUniforms,
  ...faceUniforms,
  ...headPoseUniforms,
  ...handUniforms,
  ...cutoutUniforms,
  ...frameHistoryUniforms,
  ...passInputUniforms,
].map(completeEntry);
