/*
 * Writes the header for a face-mask shader, which draws in mesh space and shares little with the
 * full-frame passes. It declares coordinates, clock and artwork first, then up to a contract limit
 * of extra inputs with readers by index. At the end, names known from the full-frame passes are
 * recorded as unavailable, with the contract's own explanation. In each part the uniforms come
 * before the functions that read them, because GLSL needs that order.
 */
import { prose } from '../../../base/prose';
import { shaderContract } from '../../contract/shaderContract';
import type { HeaderBuilder } from '../headerBuilder';
import type { HeaderInput, HeaderRequest } from '../headerRequest';

/** Readers of full-frame passes that authors look for on the mask in vain. */
const chainOnly = `
  uv sampleScene sampleInput inputSize inputReady inputFrame inputFrameCount inputIsSequence
  sampleCamera personMask hasPersonMask hairMask faceDepth hasFaceDepth facePoint facePoint3D
  faceTransform hasFace handPoint hasHand sampleHistory historyMask historyReady historyDelay
  sampleFeedback`
  .trim()
  .split(/\s+/);

export function writeMaskSurface(header: HeaderBuilder, request: HeaderRequest): void {
  const { version, notAvailable } = shaderContract.faceMask;
  header.section('The mask surface');
  header.comment(prose`
    Face Mask contract ${version}. This is mesh space. It shares nothing with a chain pass except the
    names iTime and iResolution: there is no scene, landmark array, person mask, frame history or
    feedback here.`);
  writeCoordinates(header);
  writeClock(header);
  writeArtwork(header);
  writeInputs(header, request.inputs ?? []);
  // Runs for every request, whatever is connected: these names are never written on the mask, even
  // where inputs with similar readers such as sampleMaskInput() exist.
  for (const name of chainOnly) {
    header.omit(
      name,
      'not-at-this-attach-point',
      `${name} belongs to the full-frame chain-pass contract. ${notAvailable}`,
    );
  }
}

function writeCoordinates(header: HeaderBuilder): void {
  const { varyings } = shaderContract.faceMask;
  // Looks the varyings up by name in the contract. One that the contract doesn't list is skipped
  // together with its macro, so no macro points at an undeclared name.
  const maskUv = varyings.find(({ name }) => name === 'v_uv');
  const screenUv = varyings.find(({ name }) => name === 'v_screenUV');
  header.line('');
  if (maskUv) {
    header.comment(maskUv.meaning);
    header.line(`${maskUv.glslType} ${maskUv.name};`);
    // Gives the varying a readable name as a macro; the declaration above keeps the name the
    // contract uses.
    header.macro('maskUv', 'vec2', maskUv.name);
  }
  if (screenUv) {
    header.line(`${screenUv.glslType} ${screenUv.name};`);
    header.macro('screenUv', 'vec2', screenUv.name);
  }
}

function writeClock(header: HeaderBuilder): void {
  header.line('');
  header.comment(prose`
    These two names resolve on the mask program only because this shader declares them. iTime here is
    a per-renderer clock, started when the custom shader is set up, not the chain pass's clock.`);
  // Each uniform is declared before the macro that stands for it, so time and frameSize have
  // something to resolve to wherever the author uses them.
  header.uniform('float', 'iTime');
  header.macro('time', 'float', 'iTime');
  header.uniform('vec2', 'iResolution');
  header.macro('frameSize', 'vec2', 'iResolution');
}

function writeArtwork(header: HeaderBuilder): void {
  header.line('');
  header.comment(prose`
    The mask texture that Studio builds, with the layer's tint and opacity. sampleMask() picks the
    still or the current sequence frame. The tint's alpha carries a mode: below 0.01 means no tint,
    use the texture colour.`);
  header.uniform('sampler2D', 'u_texture');
  // Still and sequence each have a sampler, since GLSL can't switch one sampler between 2D and 2D
  // array. u_isSequence picks between them at run time.
  header.uniform('highp sampler2DArray', 'u_textureArray');
  header.uniform('bool', 'u_isSequence');
  header.uniform('float', 'u_currentFrame');
  header.uniform('vec4', 'u_tintColor');
  header.uniform('float', 'u_opacity');
  header.macro('tint', 'vec4', 'u_tintColor');
  header.macro('opacity', 'float', 'u_opacity');
  header.line('');
  // The early return keeps the two texture kinds apart. u_currentFrame is a float because it goes
  // straight into the vec3 coordinate as the layer.
  header.function(
    'vec4 sampleMask(vec2 p)',
    [
      'if (u_isSequence) return texture(u_textureArray, vec3(p, u_currentFrame));',
      'return texture(u_texture, p);',
    ],
    ['u_texture', 'u_textureArray'],
  );
}

function writeInputs(header: HeaderBuilder, connected: readonly HeaderInput[]): void {
  const { version, shaderInputLimit: limit } = shaderContract.faceMask;
  // Too many inputs are reported, but writing goes on with the first ones up to the limit. With a
  // limit of 4 and 6 connected, the last two get no sampler and don't count in maskInputCount().
  if (connected.length > limit) {
    header.problem(
      'error',
      'face_mask.shader_inputs.limit',
      `Face Mask contract ${version} supports at most ${limit} additional inputs; ${connected.length} were connected.`,
    );
  }
  // The runtime names these samplers by their place, whatever the request calls them.
  const inputs = connected.slice(0, limit).map(({ type }, index) => ({
    index,
    sampler: `u_maskInput${index}`,
    frame: type === 'sequence' ? `u_maskInput${index}Frame` : undefined,
  }));
  // With nothing connected, none of the maskInput readers is written, not even a count of 0.
  if (inputs.length === 0) return;

  header.line('');
  header.comment(prose`
    Ordered Face Mask shader inputs of contract ${version}. An image is a sampler2D; a sequence or
    video becomes a sampler2DArray whose current frame the runtime supplies. Use the helpers below:
    they treat both alike.`);
  for (const { sampler, frame } of inputs) {
    // The presence of a frame name decides both the sampler type and whether a frame uniform
    // follows. An image, then a sequence, give u_maskInput0 as sampler2D, u_maskInput1 as
    // sampler2DArray, and u_maskInput1Frame.
    header.uniform(frame ? 'highp sampler2DArray' : 'sampler2D', sampler);
    if (frame) header.uniform('float', frame);
  }
  const sequences = inputs.filter(({ frame }) => frame);
  header.accessor('int maskInputCount()', String(inputs.length));
  header.indexed(
    'bool maskInputIsSequence(int i)',
    sequences.map(({ index }) => [index, 'true']),
    'false',
  );
  // Lists sequences only, so an image falls back to 0. The frame uniform is a float and needs the
  // int() conversion here.
  header.indexed(
    'int maskInputFrame(int i)',
    sequences.map(({ index, frame }) => [index, `int(${frame})`]),
    '0',
  );
  // An index without an input falls back to vec4(0.0). Images are read at p, sequences at p plus
  // the frame as layer, so callers needn't know the kind.
  header.indexed(
    'vec4 sampleMaskInput(int i, vec2 p)',
    inputs.map(({ index, sampler, frame }) => [
      index,
      `texture(${sampler}, ${frame ? `vec3(p, ${frame})` : 'p'})`,
    ]),
    'vec4(0.0)',
    inputs.map(({ sampler }) => sampler),
  );
}
