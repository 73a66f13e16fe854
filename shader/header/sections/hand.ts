/*
 * Describes the hand-tracking readers of the generated GLSL header as one BindingSection object.
 * writeHand passes that object to writeBindingSection together with the header and the request.
 * The write callback binds the four uniforms first and then adds accessors whose GLSL expressions
 * read them.
 */
import { prose } from '../../../base/prose';
import type { HeaderBuilder } from '../headerBuilder';
import type { HeaderRequest } from '../headerRequest';
import { arrayElement } from './arrayElement';
import { type BindingSection, writeBindingSection } from './bindingSection';

const turnOn = 'Turn on hand landmarks for this pass.';

const handSection: BindingSection = {
  title: 'Hand tracking',
  needs: ['u_hasHand', 'u_handLandmarks', 'u_handLandmarkCount', 'u_handConfidence'],
  // Compares with true, so a request without resources, or with hand left undefined, counts as not
  // asking for the section.
  isAskedFor: (request) => request.resources?.hand === true,
  omits: { hasHand: turnOn, handPoint: turnOn, handPoint3D: turnOn, handConfidence: turnOn },
  write(header) {
    const point = arrayElement('u_handLandmarks');
    header.comment(prose`
      MediaPipe 21-point hand landmarks: 0 is the wrist, 8 the index tip. x and y are in the image
      space of facePoint(), z is a relative depth on the scale of x, negative towards the camera.
      They are not cleared on tracking loss: gate on hasHand(), which is written every frame.`);
    header.bind('u_hasHand', 'u_handLandmarkCount', 'u_handLandmarks', 'u_handConfidence');
    header.line('');
    header.accessor('bool hasHand()', 'u_hasHand != 0', 'u_hasHand');
    // Both landmark readers share the expression in point; this one cuts it to x and y. They also
    // name u_hasHand as backing, although the GLSL doesn't test it: the shader's author has to
    // call hasHand() first.
    header.accessor('vec2 handPoint(int i)', `${point}.xy`, 'u_handLandmarks', 'u_hasHand');
    header.accessor('vec3 handPoint3D(int i)', point, 'u_handLandmarks', 'u_hasHand');
    header.accessor('float handConfidence()', 'u_handConfidence', 'u_handConfidence');
    header.omit(
      'handHandedness',
      'not-in-contract',
      "u_handHandedness is bound, but its encoding is the tracker's and is not pinned down. Studio will not put a left/right threshold in a generated header until a platform test settles it.",
    );
  },
};

export function writeHand(header: HeaderBuilder, request: HeaderRequest): void {
  writeBindingSection(header, request, handSection);
}
