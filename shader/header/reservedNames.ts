/*
 * Works out which names an author's value can't take at an attach point. The names come from the
 * contract, from the header's own declarations and from GLSL itself, and are merged into one set
 * for each attach point. The sets are built once when the module loads, and reservedShaderNames()
 * only looks them up.
 */
import { shaderContract } from '../contract/shaderContract';
import { glslFunctions, glslKeywords } from './glslWords';
import type { HeaderAttachPoint } from './headerRequest';

/** What generated headers declare under names of their own. */
const headerNames = `
  uv maskUv screenUv time frameSize out_colour fragColor writeColour sampleScene sampleMask
  sampleInput inputSize inputFrame inputFrameCount inputIsSequence personMask hasPersonMask hairMask
  hasHairMask faceDepth hasFaceDepth facePoint facePoint3D faceTransform hasFaceTransform hasFace
  faceCentre faceSize faceLandmarkCount handPoint handPoint3D hasHand handConfidence sampleHistory
  historyMask historyReady historyDelay sampleFeedback tint opacity kelvra_hash21`
  .trim()
  .split(/\s+/);

/**
 * A face mask has its own uniforms and varyings, while the chain's uniforms say where they apply.
 * A binding name can therefore be reserved at one attach point and free at another.
 */
function namesBoundAt(attachPoint: HeaderAttachPoint): readonly { readonly name: string }[] {
  const { faceMask, uniforms } = shaderContract;
  return attachPoint === 'face_mask'
    ? [...faceMask.uniforms, ...faceMask.varyings]
    : uniforms.filter((entry) => entry.attachPoints.includes(attachPoint));
}

/**
 * The sources may overlap, since the Set keeps each name once. Comparison is exact, including
 * case.
 */
function collect(attachPoint: HeaderAttachPoint): ReadonlySet<string> {
  return new Set([
    ...namesBoundAt(attachPoint).map(({ name }) => name),
    ...Object.values(shaderContract.conventions).map(({ symbol }) => symbol),
    ...shaderContract.nameFamilies.map(({ zeroIndexAlias }) => zeroIndexAlias),
    ...shaderContract.helpers.map(({ name }) => name),
    ...headerNames,
    ...glslKeywords,
    ...glslFunctions,
    'main',
  ]);
}

/**
 * The Record type demands an entry for each attach point, so adding one to HeaderAttachPoint
 * without a set here won't type-check.
 */
const reserved: Readonly<Record<HeaderAttachPoint, ReadonlySet<string>>> = {
  pre_3d: collect('pre_3d'),
  post_3d: collect('post_3d'),
  face_mask: collect('face_mask'),
};

/** The names that a value of the author's can't take at this attach point. */
export function reservedShaderNames(attachPoint: HeaderAttachPoint): ReadonlySet<string> {
  return reserved[attachPoint];
}
