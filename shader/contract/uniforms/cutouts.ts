/*
 * States the facts about the two cutout textures, the person mask and the hair matte, each paired
 * with an int flag that says whether the texture holds a real result yet. Each sampler names its
 * flag as gateUniform, and a shader has to read the flag before the sampler. completeEntry later
 * fills in what is left out here: stable status, both attach points and a cost of "Free.".
 */
import { prose } from '../../../base/prose';
import type { UniformFacts } from '../uniformEntry';

/**
 * Shared by the two samplers. The flags leave it out and get "n/a", since a number has no origin.
 */
const uvOrigin = 'Sample it at textureCoordinate.';

/**
 * The two fallbacks differ on purpose: 1.0 keeps the whole picture for a missing person mask, 0.0
 * mixes in no hair. The figure of five assets follows from counting units from 8: 8, 9, 10, 11,
 * and the fifth lands on 12, where the matte is. Change the text if either unit moves. The first
 * sentence of each meaning becomes the summary, so it must make sense alone.
 */
export const cutoutUniforms: readonly UniformFacts[] = [
  {
    name: 'segmentationMask',
    glslType: 'sampler2D',
    gateUniform: 'u_hasSegmentationMask',
    requires: 'metadata.backgroundSegmentationRequired = true',
    gate: prose`
      Bound once the first inference has delivered a mask. Until then u_hasSegmentationMask is 0 and
      the sampler points at whatever texture is resident on unit 15.`,
    firstFrame: prose`
      Undefined: some other texture may answer. Pass the scene through unchanged while
      u_hasSegmentationMask is 0.`,
    coordinateSystem: prose`
      0..1 across the pass output. The texture has the model's own resolution, generally smaller
      than iResolution.`,
    uvOrigin,
    meaning: prose`
      Single-channel R8 person/foreground mask. Its .r is 1 on the person and 0 on the background,
      with temporal smoothing already applied. It is sampled with linear filtering and clamped
      edges. Post-3D rebinds the texture that pre-3D uploaded, on the same unit, so passes at both
      attach points see the same frame's mask. While no mask exists, generated code reads 1.0 from
      it, because a person mask is usually a keep-test.`,
    performance: prose`
      Runs a segmentation model every frame: the most expensive opt-in of the contract. Further reads
      cost one texture fetch each.`,
    textureUnit: 15,
  },
  {
    name: 'u_hasSegmentationMask',
    glslType: 'int',
    requires: 'none',
    gate: 'Written on every path at both attach points, 0 while no mask exists.',
    firstFrame: 0,
    coordinateSystem: 'unitless',
    meaning: prose`
      1 once segmentationMask holds a real mask. It is bound whether or not segmentation is on, so a
      shader can always test it.`,
  },
  {
    name: 'hairMatte',
    glslType: 'sampler2D',
    gateUniform: 'u_hasHairMatte',
    requires: 'hair segmentation enabled on the effect',
    gate: prose`
      Bound once the first inference has delivered a matte. Post-3D rebinds the pre-3D texture on
      unit 12, and does so before it assigns units to the author's assets, from 8 upwards: a post-3D
      pass with five or more assets takes unit 12 over.`,
    firstFrame: 'Undefined until u_hasHairMatte is 1. Generated code reads 0.0 meanwhile.',
    coordinateSystem: prose`
      0..1 across the pass output. The texture has the model's resolution, 128x224 on the shipped
      model.`,
    uvOrigin,
    meaning: prose`
      Single-channel hair matte uploaded as GL_LUMINANCE. Its .r is 1 on hair and 0 elsewhere, read
      with linear filtering. While no matte exists, generated code reads 0.0 from it, the opposite
      of the person mask: hair is mixed in where the matte is 1, while a person mask is usually a
      keep-test.`,
    performance: 'Runs a second segmentation model, about 3.5 ms a frame.',
    textureUnit: 12,
  },
  {
    name: 'u_hasHairMatte',
    glslType: 'int',
    requires: 'none',
    gate: 'Written on every path at both attach points, 0 while no matte exists.',
    firstFrame: 0,
    coordinateSystem: 'unitless',
    meaning: prose`
      1 once hairMatte holds a real matte. It is bound whether or not hair segmentation is on, so a
      shader can always test it.`,
  },
];
