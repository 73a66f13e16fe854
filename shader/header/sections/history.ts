/*
 * Writes the readers for the delayed camera frame, and after them the reader for the person
 * cut-out of the same moment. The mask is a second step that runs only if writeBindingSection
 * returns true for the colour part. It has conditions of its own, so sampleHistory() can be
 * present while historyMask() is omitted.
 */
import { prose } from '../../../base/prose';
import type { HeaderBuilder } from '../headerBuilder';
import type { HeaderRequest } from '../headerRequest';
import { type BindingSection, omitIfUnbound, writeBindingSection } from './bindingSection';

const turnOn =
  'Turn on frame history for this pass. It keeps a full-size RGBA copy of every frame, up to 60 of them.';

const delayedColour: BindingSection = {
  title: 'Delayed colour',
  needs: ['u_previousFrame', 'u_frameDelay', 'u_hasDelayedFrame'],
  isAskedFor: (request) => request.resources?.history === true,
  omits: { sampleHistory: turnOn, historyReady: turnOn, historyDelay: turnOn, historyMask: turnOn },
  write(header) {
    header.comment(prose`
      The camera frame from historyDelay() frames ago. It comes from the shared history buffer, not
      from this pass's own output. sampleHistory() returns the current frame while the ring buffer
      fills; historyReady() tells which of the two it is.`);
    header.bind('u_previousFrame', 'u_frameDelay', 'u_hasDelayedFrame');
    header.accessor('bool historyReady()', 'u_hasDelayedFrame != 0', 'u_hasDelayedFrame');
    header.accessor('int historyDelay()', 'u_frameDelay', 'u_frameDelay');
    // The GLSL falls back to sampleScene(), and GLSL wants a function declared before it is
    // called. The section that writes sampleScene() therefore has to come earlier in the header.
    header.accessor(
      'vec4 sampleHistory(vec2 p)',
      'u_hasDelayedFrame == 0 ? sampleScene(p) : texture(u_previousFrame, p)',
      'u_previousFrame',
      'u_frameDelay',
      'u_hasDelayedFrame',
    );
  },
};

export function writeHistory(header: HeaderBuilder, request: HeaderRequest): void {
  if (writeBindingSection(header, request, delayedColour)) writeDelayedMask(header, request);
}

function writeDelayedMask(header: HeaderBuilder, request: HeaderRequest): void {
  const needs = ['u_previousSegmentationMask', 'u_hasDelayedSegmentationMask'];
  // Checks the bindings before the request, so the advice to turn on the person cut-out is given
  // only where the delayed mask could be bound at all.
  if (omitIfUnbound(header, needs, ['historyMask'])) return;
  if (request.resources?.person !== true) {
    header.omit(
      'historyMask',
      'not-requested',
      'The delayed person cut-out needs the person cut-out turned on as well; the delayed mask is bound inside the delayed-frame branch.',
    );
    return;
  }
  header.line('');
  header.comment(prose`
    The person cut-out from the same moment. It falls back to the current personMask() while the
    history fills.`);
  header.bind(...needs);
  // While u_hasDelayedSegmentationMask is 0 this calls personMask(), which is one more reason for
  // the person check above. Afterwards it takes the red channel of the delayed mask.
  header.accessor(
    'float historyMask(vec2 p)',
    'u_hasDelayedSegmentationMask == 0 ? personMask(p) : texture(u_previousSegmentationMask, p).r',
    ...needs,
  );
}
