/*
 * Turns the connected images, videos and sequences into samplers and a set of GLSL readers that
 * take an input index. The order of steps matters: types are checked on the full list, then inputs
 * are numbered, samplers and the frame uniform are declared, and only then come the readers that
 * use them. An input whose sampler can't be declared keeps its index, so the numbers of the others
 * don't shift. Readers that can't give a true answer are recorded as omitted with a reason.
 */
import { uniformSummary } from '../../contract/contractLookups';
import { shaderContract } from '../../contract/shaderContract';
import { bindingUnavailability } from '../bindingUnavailability';
import { declaredSampler } from '../glslText';
import type { HeaderBuilder } from '../headerBuilder';
import type { HeaderInput, HeaderRequest } from '../headerRequest';
import { declareInputSampler } from './inputSampler';

/**
 * The index is fixed once, before any further filtering, and travels with the input through all
 * the readers.
 */
interface ReadableInput extends HeaderInput {
  readonly index: number;
  readonly isSequence: boolean;
}

const noSequence = 'No sequence input on this pass.';

/**
 * Reader names with the reason given for each when the pass has no readable input at all.
 */
const withoutInputs: Readonly<Record<string, string>> = {
  sampleInput: 'This pass has no image, video or sequence inputs. Add one and the reader appears.',
  inputSize: 'No inputs on this pass.',
  inputFrame: noSequence,
  inputFrameCount: noSequence,
  inputIsSequence: 'No inputs on this pass.',
};

/** The pictures and sequences that the author connected, read by their place in the list. */
export function writeInputs(header: HeaderBuilder, request: HeaderRequest): void {
  const connected = request.inputs ?? [];
  // Runs on the unfiltered list, so feedback and depth_mask inputs are checked against the attach
  // point too.
  checkTypes(header, connected);
  // Filters before it numbers, so feedback and depth_mask take up no index. For asset, feedback,
  // sequence, the asset gets 0 and the sequence gets 1.
  const inputs = connected
    .filter(({ type }) => type !== 'feedback' && type !== 'depth_mask')
    .map((input, index) => ({ ...input, index, isSequence: input.type === 'sequence' }));
  if (inputs.length === 0) {
    for (const [symbol, detail] of Object.entries(withoutInputs)) {
      header.omit(symbol, 'not-requested', detail);
    }
    return;
  }

  header.section('Your inputs');
  header.comment('Index 0 is the first input in the list, in the order you arranged them.');
  // Declares samplers as a side effect of the filter. What remains are the inputs that
  // sampleInput() may name in its GLSL.
  const readable = inputs.filter((input) => declareSampler(header, input, request.source ?? ''));
  const sequences = inputs.filter(({ isSequence }) => isSequence);
  const frame = declareCurrentFrame(header, sequences);

  header.line('');
  // Covers only inputs with a declared sampler; vec4(0.0) is the fallback for other indices. A
  // sequence is read at layer u_currentFrame, or at layer 0.0 where that uniform isn't available.
  // The frame has to be declared above, since the generated expression names it.
  header.indexed(
    'vec4 sampleInput(int i, vec2 p)',
    readable.map(({ index, uniformName, isSequence }) => [
      index,
      `texture(${uniformName}, ${isSequence ? `vec3(p, ${frame ?? '0.0'})` : 'p'})`,
    ]),
    'vec4(0.0)',
    readable.map(({ uniformName }) => uniformName),
  );
  writeSizes(header, inputs);
  header.line('');
  header.indexed(
    'bool inputIsSequence(int i)',
    sequences.map(({ index }) => [index, 'true']),
    'false',
  );
  writeFrames(header, sequences, frame);
  header.omit(
    'inputReady',
    'not-in-contract',
    'The contract has no per-input readiness uniform at either attach point, so a truthful implementation is impossible: it would have to return true unconditionally, which is exactly the case the caller wants to detect.',
  );
}

function checkTypes(header: HeaderBuilder, inputs: readonly HeaderInput[]): void {
  const { typedInputs } = shaderContract.attachPoints[header.attachPoint];
  for (const { type, uniformName } of inputs) {
    // A type that isn't bound here is reported, but the input is not removed from the list.
    if (typedInputs.includes(type)) continue;
    header.problem(
      'error',
      'input.type.not-at-attach-point',
      `Input "${uniformName}" is of type ${type}, which is not bound at ${header.attachPoint} (bound here: ${typedInputs.join(', ')}). The sampler is still registered, so the shader samples whatever texture happens to be resident on that unit — a silently wrong image, not a black one.`,
    );
  }
}

/**
 * A declaration of the wrong type in the author's source is reported without stopping: the header
 * still declares the sampler, and the result depends only on whether the name can be used.
 */
function declareSampler(header: HeaderBuilder, input: ReadableInput, source: string): boolean {
  const { type, uniformName, index, isSequence } = input;
  const expected = isSequence ? 'sampler2DArray' : 'sampler2D';
  const declared = declaredSampler(source, uniformName);
  if (declared && declared !== expected) {
    header.problem(
      'error',
      'input.sampler.wrong-type',
      `Input "${uniformName}" is a ${type}, so its sampler must be ${expected}; the shader declares ${declared}. Change the declaration or connect a matching asset.`,
    );
  }
  return declareInputSampler(header, input, `input ${index} (${type})`);
}

/** The layer that sequences are read at, or nothing where none can be had. */
function declareCurrentFrame(
  header: HeaderBuilder,
  sequences: readonly ReadableInput[],
): string | undefined {
  if (sequences.length === 0) return undefined;
  // Several sequences are an error but don't end the function. The shared frame uniform is still
  // declared, and sampleInput() uses it for all of them.
  if (sequences.length > 1) {
    header.problem(
      'error',
      'pass.sequence.multiple',
      `This pass declares ${sequences.length} sequence inputs, and the binder has ONE u_currentFrame per pass. They overwrite each other and the last in manifest order wins.`,
    );
  }
  // Without the uniform the caller gets undefined, which makes sampleInput() read layer 0.0 and
  // writeFrames() omit its readers.
  const unavailable = bindingUnavailability('u_currentFrame', header.attachPoint);
  if (unavailable) {
    header.problem(
      'error',
      'pass.sequence.no-frame-uniform',
      `This pass has a sequence input but ${unavailable.detail}`,
    );
    return undefined;
  }
  header.line('');
  header.comment(uniformSummary('u_currentFrame'));
  header.bind('u_currentFrame');
  return 'u_currentFrame';
}

function writeSizes(header: HeaderBuilder, inputs: readonly ReadableInput[]): void {
  // toFixed(1) gives every number a decimal point, as a float literal needs: 1920 by 1080 becomes
  // vec2(1920.0, 1080.0).
  const sizes = inputs.flatMap(({ index, pixelSize }) =>
    pixelSize
      ? [[index, `vec2(${pixelSize.width.toFixed(1)}, ${pixelSize.height.toFixed(1)})`] as const]
      : [],
  );
  // All or nothing: with two inputs and one known size, inputSize() is omitted, so that it never
  // returns vec2(0.0) for an input that does exist.
  if (sizes.length === inputs.length) {
    header.line('');
    header.indexed('vec2 inputSize(int i)', sizes, 'vec2(0.0)');
    return;
  }
  header.omit(
    'inputSize',
    'not-in-contract',
    'The runtime binds no size uniform for an input, and iChannel0Resolution is a copy of iResolution despite the name. Studio can only fold in a size it knows at export, and at least one input here has none.',
  );
}

function writeFrames(
  header: HeaderBuilder,
  sequences: readonly ReadableInput[],
  frame: string | undefined,
): void {
  // Exactly one sequence and an available frame uniform are needed. The detail tells no sequence
  // apart from the other cases by whether a first one exists.
  const [sequence] = sequences;
  if (!sequence || !frame || sequences.length > 1) {
    const detail = sequence
      ? 'With several sequence inputs the one u_currentFrame belongs to the last of them, so a frame number per input would be wrong.'
      : noSequence;
    header.omit('inputFrame', 'not-requested', detail);
    header.omit('inputFrameCount', 'not-requested', detail);
    return;
  }
  header.line('');
  header.indexed('int inputFrame(int i)', [[sequence.index, `int(${frame})`]], '0', [frame]);
  // Compares with undefined, so a recorded count of 0 is still written. Truncation keeps the text
  // an int literal: 24.9 becomes 24.
  if (sequence.frameCount !== undefined) {
    const count = String(Math.trunc(sequence.frameCount));
    header.indexed('int inputFrameCount(int i)', [[sequence.index, count]], '0');
    return;
  }
  header.omit(
    'inputFrameCount',
    'not-in-contract',
    'The runtime binds no frame-count uniform. Studio folds in the count it converted, and this sequence has none recorded.',
  );
}
