/*
 * Puts generated headers through a real WebGL2 compiler, since only a driver can tell whether the
 * GLSL holds together. Requests are built in bulk or written by hand, turned into source by
 * generateShaderHeader or spliceGeneratedHeader, and compiled as fragment shaders. A failure shows
 * up as the driver's log followed by the source it refused, compared with an empty list. One test
 * goes on to link a program, which finds faults that compiling a single shader can't. The tests
 * share one context but keep no shaders in it between them on purpose.
 */
import { expect, test } from 'vitest';
import { shaderContract } from '../contract/shaderContract';
import { generateShaderHeader } from './generate';
import type {
  HeaderAttachPoint,
  HeaderInput,
  HeaderRequest,
  HeaderResource,
} from './headerRequest';
import { spliceGeneratedHeader } from './splice';

/**
 * One context serves the whole module. The canvas is a single pixel because nothing is ever drawn,
 * only compiled and linked. Without WebGL2 getContext gives null, and the first compile throws.
 */
const gl = new OffscreenCanvas(1, 1).getContext('webgl2')!;

/**
 * Doesn't look at the result: a shader that failed to compile comes back like any other, and the
 * caller has to ask for its status.
 */
function compile(type: number, source: string): WebGLShader {
  const shader = gl.createShader(type)!;
  gl.shaderSource(shader, source);
  gl.compileShader(shader);
  return shader;
}

/** What the driver has against these sources. All are handed over before the first answer is read. */
function complaints(sources: readonly string[]): string[] {
  // Asking for COMPILE_STATUS waits for that shader to be done. With the compile calls all issued
  // first, a driver that compiles in parallel can work on the rest during the wait.
  const shaders = sources.map((source) => compile(gl.FRAGMENT_SHADER, source));
  return shaders.flatMap((shader, index) => {
    const compiled = gl.getShaderParameter(shader, gl.COMPILE_STATUS);
    // A shader that compiled adds an empty array, which flatMap drops, so an empty result means
    // that every source was accepted.
    const log = compiled ? [] : [`${gl.getShaderInfoLog(shader)}\n${sources[index]}`];
    // The log has to be read before this, as a deleted shader has none to give. Deleting keeps the
    // many shaders of one test from piling up in the shared context.
    gl.deleteShader(shader);
    return log;
  });
}

/**
 * Nothing, each thing alone, every pair, and all together: a section that needs another one fails
 * alone, and two that don't go together fail as a pair.
 */
function telling<T>(items: readonly T[]): T[][] {
  // The slice starts at the item itself, so each item is also paired with itself, and the Set
  // below shrinks that pair to a single. Three items a, b and c give a, ab, ac, b, bc and c; with
  // the empty and the full list that makes 8.
  const pairs = items.flatMap((item, index) => items.slice(index).map((other) => [item, other]));
  return [[], ...pairs.map((pair) => [...new Set(pair)]), [...items]];
}

/**
 * The on and off switches to combine. A resource missing from this list is never turned on by the
 * chain requests.
 */
const resources: readonly HeaderResource[] = [
  'face',
  'face3D',
  'faceTransform',
  'hand',
  'person',
  'hair',
  'history',
];

/**
 * Treats typed inputs and resources as one list of things to combine, so that pairs of an input
 * and a resource are tried too.
 */
function chainRequests(attachPoint: HeaderAttachPoint): HeaderRequest[] {
  const types = shaderContract.attachPoints[attachPoint].typedInputs.filter(
    (type) => type !== 'video',
  );
  // Each combination mixes both kinds and is split again here. The inputs keep the contract's
  // order, and the index counts after the filter: a type that is connected alone is u_input0
  // wherever it stands in the contract. Resources outside the combination are passed as false, not
  // left out.
  return telling([...types, ...resources]).map((on) => ({
    attachPoint,
    inputs: types
      .filter((type) => on.includes(type))
      .map((type, index) => ({
        type,
        uniformName: `u_input${index}`,
        pixelSize: { width: 640, height: 480 },
        frameCount: 12,
      })),
    resources: Object.fromEntries(resources.map((resource) => [resource, on.includes(resource)])),
    helpers: ['noise', 'blurScene'],
  }));
}

/**
 * Builds every ordered list of asset and sequence inputs from none up to the contract's limit.
 * Order matters because each position has its own uniform name. A limit of 2 would give 1 + 2 + 4
 * = 7 lists.
 */
function maskRequests(): HeaderRequest[] {
  let lists: HeaderInput['type'][][] = [[]];
  const all = [...lists];
  for (let count = 0; count < shaderContract.faceMask.shaderInputLimit; count++) {
    // Holds only the lists of the current length; each is replaced by two that are one longer. The
    // shorter ones are already kept in `all`.
    lists = lists.flatMap((list) => [
      [...list, 'asset'],
      [...list, 'sequence'],
    ]);
    all.push(...lists);
  }
  return all.map((types) => ({
    attachPoint: 'face_mask',
    inputs: types.map((type, index) => ({ type, uniformName: `u_maskInput${index}` })),
    helpers: ['noise'],
  }));
}

test.each([
  ['pre_3d', () => chainRequests('pre_3d')],
  ['post_3d', () => chainRequests('post_3d')],
  ['face_mask', maskRequests],
] as const)('headers for %s compile', (_, requests) => {
  const headers = requests().map(generateShaderHeader);
  // Checked before compiling, so that a problem which the generator itself reports fails the test
  // in its own words.
  expect(headers.flatMap(({ problems }) => problems)).toEqual([]);
  // The header ends in a line break, so main can follow directly. It uses one output and one input
  // name that the header must supply at each of these attach points.
  const sources = headers.map(({ source }) => `${source}void main() { out_colour = vec4(time); }`);
  expect(complaints(sources)).toEqual([]);
});

// Compiling judges the fragment shader alone. Linking also matches its inputs with the vertex
// outputs and applies the limits on a whole program.
test('a pass that uses everything at once links', () => {
  // The last request is the one with everything on, because telling() puts the full list at the
  // end.
  const { source } = generateShaderHeader(chainRequests('pre_3d').at(-1)!);
  const program = gl.createProgram();
  // The version directive has to be the very first thing in the source, so the template starts
  // with it, without a line break. The output must have the name and type of the header's varying,
  // or the link fails.
  const vertex = `#version 300 es
out vec2 textureCoordinate;
void main() { textureCoordinate = vec2(0.0); gl_Position = vec4(0.0); }`;
  gl.attachShader(program, compile(gl.VERTEX_SHADER, vertex));
  gl.attachShader(
    program,
    compile(
      gl.FRAGMENT_SHADER,
      `${source}void main() {
        vec4 c = sampleInput(0, uv) + sampleInput(1, uv) + sampleFeedback(uv) + sampleHistory(uv);
        c.r += personMask(uv) * hairMask(uv) * faceDepth(uv) * historyMask(uv) * noise(uv);
        c.xyz += facePoint3D(4) + vec3(facePoint(int(time)), handPoint3D(8).z);
        writeColour(c * faceTransform() + blurScene(faceCentre(uv), 0.01));
      }`,
    ),
  );
  gl.linkProgram(program);
  // An empty log is asked for as well as a good status, so a warning from a link that succeeds
  // also fails the test.
  expect(gl.getProgramInfoLog(program)).toBe('');
  expect(gl.getProgramParameter(program, gl.LINK_STATUS)).toBe(true);
});

// Each case is a title, an author's whole shader and the request for its header. In the first,
// `own` shares a declaration with `pic` but is unknown to the request, so it must still be
// declared after the splice.
test.each<[string, string, HeaderRequest]>([
  [
    'samplers that the author declares too',
    `#include "kelvra_generated.glsl"
uniform sampler2D pic, own;
uniform highp sampler2DArray clip; uniform sampler2D u_feedback;
uniform mediump sampler2D u_depthMask; // mine
uniform sampler2D segmentationMask;
uniform float glow;
void main() { out_colour = sampleInput(0, uv) + texture(own, uv) * glow + texture(clip, vec3(0)); }`,
    {
      attachPoint: 'pre_3d',
      inputs: [
        { type: 'asset', uniformName: 'pic' },
        { type: 'sequence', uniformName: 'clip' },
        { type: 'previous_pass', uniformName: 'inputImageTexture' },
        { type: 'feedback', uniformName: 'u_feedback' },
        { type: 'depth_mask', uniformName: 'u_depthMask' },
      ],
      values: [
        { name: 'Glow', kind: 'num' },
        { name: 'Pic', kind: 'tex' },
      ],
      resources: { person: true },
    },
  ],
  [
    "the author's own noise function beside the helper",
    `#include "kelvra_generated.glsl"
float noise(in highp vec2 q) { return q.x; }
void main() { out_colour = blurScene(uv, noise(uv)); }`,
    { attachPoint: 'post_3d' },
  ],
  [
    'a value name with line breaks',
    '#include "kelvra_mask.glsl"\nvoid main() { out_colour = vec4(glow); }',
    {
      attachPoint: 'face_mask',
      values: [{ name: 'Glow\r\nnow\u2028!', symbol: 'glow', kind: 'num' }],
    },
  ],
])('a full shader compiles with %s', (_, source, request) => {
  // The spliced source already holds the author's main, so it is compiled as it stands.
  const spliced = spliceGeneratedHeader(source, request);
  expect(spliced.header.problems).toEqual([]);
  expect(complaints([spliced.source])).toEqual([]);
});

const inputTypes = ['asset', 'sequence', 'feedback', 'depth_mask'] as const;

// Covers names the header uses itself, GLSL words that differ only in case, reserved prefixes and
// double underscores.
test('whatever name a value or an input has, the header compiles', () => {
  const names =
    `i p time strength segmentationMask inputImageTexture u_currentFrame noise Smooth Filter Input Output Sample Length Distance Sampler2D Not Common Main Cast
    Glow uv gl_Position webgl_x __VERSION__ GL_ES a__b u_maskInput0 sampleMaskInput maskInputFrame
    defined __x u_maskInput0Frame`.split(/\s+/);
  // Makes five requests from each name. The face mask one uses it for two values, as written and
  // in lower case: Smooth also gives the keyword smooth, while time gives the same name twice. The
  // other four use it for two inputs at once, so a clash between inputs is tried with each type.
  const requests = names.flatMap((symbol): HeaderRequest[] => [
    {
      attachPoint: 'face_mask',
      inputs: [{ type: 'sequence', uniformName: 'u_maskInput0' }],
      values: [symbol, symbol.toLowerCase()].map((name) => ({ name, symbol: name, kind: 'num' })),
    },
    ...inputTypes.map(
      (type): HeaderRequest => ({
        attachPoint: 'pre_3d',
        inputs: [
          { type, uniformName: symbol },
          { type: 'asset', uniformName: symbol },
        ],
        resources: { person: true },
        helpers: ['noise'],
      }),
    ),
  ]);
  const sources = requests.map(
    (request) => `${generateShaderHeader(request).source}void main() { out_colour = vec4(1.0); }`,
  );
  // Only the compile result counts here. The problems that these headers report are not looked at.
  expect(complaints(sources)).toEqual([]);
});
