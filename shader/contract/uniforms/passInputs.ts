/*
 * Describes the uniforms whose value depends on the inputs that a pass declares. A sequence input
 * brings the layer to sample, and a depth_mask input brings a flag for whether its texture is
 * filled.
 */
import { prose } from '../../../base/prose';
import type { UniformFacts } from '../uniformEntry';

/**
 * The 0.0 of u_currentFrame is both the unwritten value and the valid first layer, so it can't
 * tell a shader whether a sequence is there; the 0 of u_hasDepthMask does mean that no depth can
 * be read. Two sequence inputs share one layer number: if the last one stands at layer 7, a shader
 * that samples the first with u_currentFrame reads layer 7 there too.
 */
export const passInputUniforms: readonly UniformFacts[] = [
  {
    name: 'u_currentFrame',
    glslType: 'float',
    requires: 'an input of type `sequence` on this pass',
    gate: prose`
      Written only when the pass has a sequence input. There is one for each pass: with two sequence
      inputs, the last one in manifest order wins.`,
    firstFrame: '0.0. Unwritten it stays there, which looks like a stuck first frame.',
    coordinateSystem: 'frames',
    meaning: prose`
      Current layer of the sequence's GL_TEXTURE_2D_ARRAY. The runtime advances it from the asset's
      own frame timing, including its loop or clamp mode. Declare the sequence as highp
      sampler2DArray and sample it with a three-component coordinate whose third component is this
      value.`,
    performance: prose`
      The value is free, but a sequence keeps every one of its frames resident in video memory, paid
      at load.`,
  },
  {
    name: 'u_hasDepthMask',
    glslType: 'int',
    attachPoints: ['pre_3d'],
    requires: 'an input of type `depth_mask` on this pass',
    gate: 'Written only for a pass with a depth_mask input; every other pass reads 0.',
    firstFrame: '0 until the depth pass has rendered.',
    coordinateSystem: 'unitless',
    meaning: prose`
      1 when the face/head depth texture bound to this pass's depth_mask input holds real data.
      Declaring a depth_mask input also switches the face occluder on for the whole effect, which
      changes how 3D content composites. metadata.depthMaskMeshType picks the mesh: "head" (675
      vertices, the default) or "face" (468 vertices). Any other text logs a warning and falls back
      to "head".`,
    performance: 'Renders the face or head mesh into a depth target every frame.',
  },
];
