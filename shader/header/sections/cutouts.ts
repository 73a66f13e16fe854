/*
 * Describes the person, hair and depth masks as binding sections: what each needs, when it is
 * asked for, what is missing without it and what to write. writeBindingSection() acts on them and
 * calls write() only when the bindings exist here and the request asks for the section. Each mask
 * has a flag uniform, and its sampling function returns a fixed value while that flag is 0. Person
 * and hair are constants, but depth is built for each request because its sampler has the author's
 * name.
 */
import { prose } from '../../../base/prose';
import type { HeaderRequest } from '../headerRequest';
import type { BindingSection } from './bindingSection';
import { declareInputSampler } from './inputSampler';

export const personSection: BindingSection = {
  title: 'Cut-outs',
  needs: ['segmentationMask', 'u_hasSegmentationMask'],
  // Missing resources and a missing entry both count as not asked for.
  isAskedFor: (request) => request.resources?.person === true,
  omits: {
    personMask:
      'Turn on the person cut-out for this pass. It runs a segmentation model every frame — the single most expensive opt-in in the contract.',
    hasPersonMask: 'Turn on the person cut-out.',
  },
  write(header) {
    header.comment(prose`
      Single-channel: 1 on the person, 0 on the background, at the model's own resolution and with
      temporal smoothing applied. personMask() returns 1.0 until the first inference lands, so that a
      mix against the scene passes the scene through while the mask warms up; hasPersonMask() tells
      the two apart.`);
    // Both uniforms have to be declared before the functions that read them.
    header.bind('segmentationMask', 'u_hasSegmentationMask');
    header.accessor('bool hasPersonMask()', 'u_hasSegmentationMask != 0', 'u_hasSegmentationMask');
    // While the flag is 0 the answer is 1.0 wherever p lies, and the texture's content doesn't
    // count. mix(scene, effect, 1.0 - mask) then gives the scene unchanged.
    header.accessor(
      'float personMask(vec2 p)',
      'u_hasSegmentationMask == 0 ? 1.0 : texture(segmentationMask, p).r',
      'segmentationMask',
      'u_hasSegmentationMask',
    );
  },
};

export const hairSection: BindingSection = {
  title: 'Hair',
  needs: ['hairMatte', 'u_hasHairMatte'],
  isAskedFor: (request) => request.resources?.hair === true,
  omits: {
    hairMask:
      'Turn on the hair cut-out for this pass. It runs a second segmentation model on top of whatever else is on, so ask for it only if you sample it.',
    hasHairMask: 'Turn on the hair cut-out.',
  },
  write(header) {
    header.comment(prose`
      The matte is 128x224 on the shipped model. hairMask() returns 0.0 until the first inference
      lands, the opposite of personMask(), because hair is mixed in additively.`);
    header.bind('hairMatte', 'u_hasHairMatte');
    header.accessor('bool hasHairMask()', 'u_hasHairMatte != 0', 'u_hasHairMatte');
    // With the flag at 0, scene + tint * mask adds nothing, so the scene stays as it is until a
    // matte arrives.
    header.accessor(
      'float hairMask(vec2 p)',
      'u_hasHairMatte == 0 ? 0.0 : texture(hairMatte, p).r',
      'hairMatte',
      'u_hasHairMatte',
    );
  },
};

/** Reads the first depth input under the name that the author gave it. */
export function depthSection(request: HeaderRequest): BindingSection {
  // Only the first depth input is read by faceDepth(); further ones play no part in this section.
  const input = request.inputs?.find(({ type }) => type === 'depth_mask');
  return {
    title: 'Depth',
    needs: ['u_hasDepthMask'],
    // write() relies on this answer: it uses the input without a check, so it must not be called
    // when this returns false.
    isAskedFor: () => input !== undefined,
    omits: {
      faceDepth:
        'Add a depth_mask input to this pass. Note that doing so also switches on the face occluder for the whole effect, which changes how 3D content composites.',
      hasFaceDepth: 'Add a depth_mask input.',
    },
    write(header) {
      const { uniformName } = input!;
      header.comment(prose`
        Face and head depth, normalised near to far. It is 0.0 until the depth pass has rendered, so
        that a keep-test passes the scene through meanwhile.`);
      // Comes before the accessor, which names the sampler. When the sampler could not be
      // declared, faceDepth() is still written but returns 0.0 throughout, so shaders that call it
      // find the function.
      const isDeclared = declareInputSampler(header, input!);
      header.bind('u_hasDepthMask');
      header.accessor('bool hasFaceDepth()', 'u_hasDepthMask != 0', 'u_hasDepthMask');
      header.accessor(
        'float faceDepth(vec2 p)',
        isDeclared ? `u_hasDepthMask == 0 ? 0.0 : texture(${uniformName}, p).r` : '0.0',
        'u_hasDepthMask',
        uniformName,
      );
    },
  };
}
