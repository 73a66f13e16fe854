/*
 * Writes sampleFeedback(), or records why it is missing. The attach point is checked first and the
 * request second, and only then are the sampler and the function over it written.
 */
import { shaderContract } from '../../contract/shaderContract';
import type { HeaderBuilder } from '../headerBuilder';
import type { HeaderRequest } from '../headerRequest';
import { declareInputSampler } from './inputSampler';

/** The pass's own last frame, under the name that the author gave the feedback input. */
export function writeFeedback(header: HeaderBuilder, request: HeaderRequest): void {
  const { typedInputs } = shaderContract.attachPoints[header.attachPoint];
  // Tested before the request, so a feedback input that is listed at the wrong attach point gets
  // this reason and is not declared.
  if (!typedInputs.includes('feedback')) {
    header.omit(
      'sampleFeedback',
      'not-at-this-attach-point',
      `Feedback inputs are not bound at ${header.attachPoint}; only ${typedInputs.join(', ')} are. The ping-pong also swaps before a post-3D pass has rendered, so the current structure cannot produce correct post-3D feedback at all.`,
    );
    return;
  }
  // Only the first feedback input is used.
  const input = request.inputs?.find(({ type }) => type === 'feedback');
  if (!input) {
    header.omit(
      'sampleFeedback',
      'not-requested',
      "Turn on this pass's own last frame (a feedback input).",
    );
    return;
  }
  header.section('Feedback');
  header.comment(
    'What this pass wrote last frame. It is transparent black on the first frame, because the buffer is cleared.',
  );
  // Without a sampler of its own the function returns vec4(0.0), the same as a cleared buffer, so
  // calls to it still compile.
  const isDeclared = declareInputSampler(header, input);
  header.accessor(
    'vec4 sampleFeedback(vec2 p)',
    isDeclared ? `texture(${input.uniformName}, p)` : 'vec4(0.0)',
    input.uniformName,
  );
}
