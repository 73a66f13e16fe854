/*
 * Writes the face part of a header: 2D landmarks, 3D landmarks and head pose. Each is a binding
 * section that goes through writeBindingSection(), which first checks the bindings, then the
 * request, and either writes the section or records its symbols as omitted. The GLSL functions
 * hide the raw uniforms, and several are only meaningful while their flag is set, which the
 * comments written into the header tell the author.
 */
import { prose } from '../../../base/prose';
import { findContractUniform } from '../../contract/shaderContract';
import type { HeaderBuilder } from '../headerBuilder';
import type { HeaderRequest } from '../headerRequest';
import { arrayElement } from './arrayElement';
import { type BindingSection, omitIfUnbound, writeBindingSection } from './bindingSection';

/**
 * Shared by the five symbols below, because one switch turns them on together.
 */
const turnOnLandmarks = 'Turn on face landmarks for this pass.';

/**
 * The five bindings stand or fall together: if one can't be had at the attach point, every symbol
 * here is omitted with the reason of the first such binding.
 */
const landmarks: BindingSection = {
  title: 'Face tracking',
  needs: ['u_hasFace', 'u_landmarks2D', 'u_landmarkCount', 'u_faceSize', 'u_faceCenter'],
  isAskedFor: (request) => request.resources?.face === true,
  omits: {
    hasFace: turnOnLandmarks,
    faceLandmarkCount: turnOnLandmarks,
    facePoint: turnOnLandmarks,
    faceSize: turnOnLandmarks,
    faceCentre: turnOnLandmarks,
  },
  write(header) {
    header.bind('u_hasFace', 'u_landmarkCount');
    // The cost is taken from the contract's catalogue, so the text in the header follows it.
    header.comment(prose`
      Always gate on hasFace(): the array keeps the last pose after tracking loss, and before the
      first face it is all vec2(0.0), the top-left corner. Its cost:
      ${findContractUniform('u_landmarks2D')?.performance}`);
    header.bind('u_landmarks2D', 'u_faceCenter', 'u_faceSize');
    header.line('');
    header.accessor('bool hasFace()', 'u_hasFace != 0', 'u_hasFace');
    header.comment(prose`
      Entries are valid only up to faceLandmarkCount(): 478 with the iris-refined model, 468
      without.`);
    header.accessor('int faceLandmarkCount()', 'u_landmarkCount', 'u_landmarkCount');
    header.comment(prose`
      MediaPipe order: 152 is the chin, 1 the nose tip. A literal index folds to a direct fetch, a
      computed one does not.`);
    // The index is clamped to the size of the array, not to the number of valid entries. With room
    // for 478, facePoint(500) reads entry 477 and facePoint(-1) entry 0. With 468 valid entries,
    // 470 passes the clamp unchanged, so the shader has to compare with faceLandmarkCount()
    // itself.
    header.accessor(
      'vec2 facePoint(int i)',
      arrayElement('u_landmarks2D'),
      'u_landmarks2D',
      'u_hasFace',
    );
    header.accessor('vec2 faceSize()', 'u_faceSize', 'u_faceSize');
    header.comment(prose`
      u_faceCenter is never uploaded again after tracking loss, so it is reachable only through this
      wrapper.`);
    // The caller chooses what a missing face means: faceCentre(vec2(0.5)) gives the middle of the
    // picture while u_hasFace is 0.
    header.accessor(
      'vec2 faceCentre(vec2 fallback)',
      'u_hasFace != 0 ? u_faceCenter : fallback',
      'u_faceCenter',
      'u_hasFace',
    );
  },
};

/**
 * Has its own switch, so facePoint3D() can be written without the 2D landmarks and uses none of
 * their uniforms.
 */
const landmarks3D: BindingSection = {
  title: 'Face — 3D landmarks',
  needs: ['u_landmarks3D'],
  isAskedFor: (request) => request.resources?.face3D === true,
  omits: { facePoint3D: 'Turn on facePoint3D for this pass.' },
  write(header) {
    header.comment(prose`
      ${findContractUniform('u_landmarks3D')?.coordinateSystem} There is no count uniform and no reset
      on tracking loss: gate on hasFace() and assume the count of faceLandmarkCount().`);
    header.bind('u_landmarks3D');
    // Clamped like facePoint(), but with the size that the contract gives for this array.
    header.accessor('vec3 facePoint3D(int i)', arrayElement('u_landmarks3D'), 'u_landmarks3D');
  },
};

const headPose: BindingSection = {
  title: 'Face — head pose',
  needs: ['u_faceTransform', 'u_hasFaceTransform'],
  isAskedFor: (request) => request.resources?.faceTransform === true,
  omits: { faceTransform: 'Turn on faceTransform for this pass.' },
  write(header) {
    header.comment(prose`
      ${findContractUniform('u_faceTransform')?.coordinateSystem} It reads as the zero matrix until the
      first transform arrives; hasFaceTransform() is its gate, independent of hasFace().`);
    header.bind('u_faceTransform', 'u_hasFaceTransform');
    header.accessor('bool hasFaceTransform()', 'u_hasFaceTransform != 0', 'u_hasFaceTransform');
    // Returns the matrix as it is, with no fallback. A zero matrix turns any vector into zero, so
    // the caller has to test hasFaceTransform() first.
    header.accessor('mat4 faceTransform()', 'u_faceTransform', 'u_faceTransform');
  },
};

/** The three face sections are asked for one by one; none depends on another. */
export function writeFaceSections(header: HeaderBuilder, request: HeaderRequest): void {
  // The order here is the order in the header. Whether a section was written doesn't matter to the
  // next one, so the result is ignored.
  for (const section of [landmarks, landmarks3D, headPose]) {
    writeBindingSection(header, request, section);
  }
  // No accessor exists for the two camera matrices. They are only listed as omitted, with the
  // reason, where their binding can't be had.
  omitIfUnbound(header, ['u_viewMatrix'], ['viewMatrix']);
  omitIfUnbound(header, ['u_projectionMatrix'], ['projMatrix']);
}
