/*
 * Checks the shader workspace's logic without its interface: reading values and inputs, wiring
 * edits, the check for undeclared functions, packaging, the API reference and the AI brief. Most
 * tests build a shader with edited, which places one file in a small project, and compare plain
 * results. Those that change the project run their edits through after, which feeds the manifest
 * of one edit to the next.
 */
import { expect, test } from 'vitest';
import type { ChainPass, FilterManifest, PassInput } from '../../document/filterManifest';
import { buildKelvraPackage } from '../../document/package/buildPackage';
import type { ProjectAsset } from '../../document/projectRecord';
import type { ShaderValue } from '../draft/shaderDraft';
import { STARTER_SHADERS } from '../starters/starterShaders';
import { aiBriefStartMarker, buildAiShaderBrief, placeAiBrief } from './aiBrief';
import { apiReferenceComment, buildApiReference } from './buildApiReference';
import { declaredSymbolCheck } from './checkShader';
import { type EditedShader, findEditedShader, shippedShader } from './editedShader';
import { connectedFiles, passInputRows } from './fileInputs';
import { applyResourceFix } from './headerGatedFunctions';
import { matchStarterId } from './matchStarterId';
import { storedValues } from './shaderValues';
import {
  addInput,
  addMaskInput,
  addValue,
  connectInput,
  moveInput,
  removeMaskInput,
  type WiringEdit,
} from './wiring';

/**
 * The name doubles as the id, which is why the shader can be looked up as glow.frag.
 */
const file = (name: string, type: ProjectAsset['type'] = 'texture'): ProjectAsset => ({
  id: name,
  type,
  name,
  originalPath: `${type === 'shader' ? 'shaders' : 'assets'}/${name}`,
  metadata: {},
});
const included = '#include "kelvra_generated.glsl"\n';
const body = `${included}void main() { out_colour = vec4(1.0); }`;
/**
 * Only the first picture carries a manifest key of its own, so tests can tell a source taken from
 * that key from one taken from the name.
 */
const pictures = [
  { ...file('art.png'), manifestKey: 'picture' },
  file('art.glb', 'model'),
  file('clip', 'sequence'),
];

function edited(
  pass: Partial<ChainPass> | null,
  metadata: FilterManifest['metadata'] = {},
  text = body,
): EditedShader {
  // Null gives a chain without passes, as for a file that only the face mask runs. Given fields
  // are spread last, so a test can replace even the id.
  const passes = pass ? [{ id: 'glow', shaderFile: 'shaders/glow.frag', ...pass }] : [];
  const assets = [file('glow.frag', 'shader'), ...pictures];
  const entries = { model: { file: 'assets/art.glb' }, picture: { file: 'assets/art.png' } };
  const manifest = { metadata, chain: { passes }, assets: entries };
  return findEditedShader({ manifest, assets }, 'glow.frag', text)!;
}
/** The file after edits of the project, one upon the other. */
function after(shader: EditedShader, ...edits: readonly WiringEdit[]): EditedShader {
  let current = shader;
  for (const edit of edits) {
    const project = { assets: shader.assets, manifest: edit(current) };
    // The shader is found again after each edit because patchPass matches the pass by identity;
    // the old entry would point at a pass that the new manifest no longer holds.
    current = findEditedShader(project, shader.entry.asset.id, shader.text)!;
  }
  return current;
}
const input = (type: PassInput['type'], uniformName: string, source = 'x'): PassInput => ({
  type,
  uniformName,
  source,
});
/**
 * Gives undefined, not an empty list, when no pass runs the file or the pass has no inputs.
 */
const inputsOf = ({ entry }: EditedShader) =>
  entry.pass?.inputs?.map(({ uniformName, source }) => `${uniformName}=${source}`);

test('values are read whatever the manifest holds', () => {
  // Most entries are damaged on purpose: a word for a colour, an unknown type, a vector that is
  // too short, and null.
  const uniforms = [
    { name: 'mirrorInputX', type: 'int' },
    { name: 'glow', type: 'vec4', value: [1, 0.5, 0, 1] },
    { name: 'tone', type: 'color', default: 'red' },
    { name: 'size', type: 'wat', default: 'big', min: 'low', max: 3, displayName: 'Size' },
    { name: 'on', type: 'bool', value: 1 },
    { name: 'at', type: 'vec2', default: [0.2] },
    null,
  ] as unknown as ChainPass['uniforms'];
  const shader = edited({ uniforms });
  // Seven entries give five values, as mirrorInputX and null are left out. For glow, 0.5 of 255
  // rounds to 128, or 80 in hex, and the alpha is dropped. An unreadable colour takes the default
  // blue, an unknown type becomes float, words for numbers become 0, and [0.2] is filled up to two
  // components.
  expect(storedValues(shader)).toMatchObject([
    { symbol: 'glow', kind: 'colour', default: '#FF8000', glslType: 'vec4', appPublic: true },
    { symbol: 'tone', default: '#4CC2FF', glslType: 'vec3' },
    { name: 'Size', kind: 'float', default: 0, min: 0, max: 3 },
    { kind: 'bool', default: true },
    { kind: 'vec2', default: [0.2, 0] },
  ]);
  // Two shaders built apart from the same uniforms must read alike, so reading may not bring in
  // anything random.
  expect(storedValues(shader)).toEqual(storedValues(edited({ uniforms })));
});

test('a starter is known again by its code, else by the helpers that it calls', () => {
  for (const { id, code } of STARTER_SHADERS) {
    // The added comment line shows that a starter is still known after its user has written above
    // it.
    const text = ['/* mine */', ...code].join('\n');
    // Starters may share all their code but the first line, and then the text can't tell them
    // apart. Either the starter itself or the first one with the same remainder counts as right.
    const twin = STARTER_SHADERS.find(
      (other) => other.code.slice(1).join() === code.slice(1).join(),
    );
    expect([id, twin?.id]).toContain(matchStarterId(text, 'camera'));
  }
  // The space before the parenthesis is deliberate: it is still a call of the helper.
  expect(matchStarterId('void main() { noise (uv); }', 'post')).toBe('t7');
  // With no helper to go by, the answer falls back to the first starter of the group.
  expect(matchStarterId('void main() {}', 'post')).toBe(
    STARTER_SHADERS.find(({ group }) => group === 'post')?.id,
  );
});

test('files connect by their own key, and move past inputs of other kinds', () => {
  // The two files stand on either side of an earlier pass, so a move has something to step over.
  const shader = edited({
    inputs: [
      input('video', 'inputImageTexture'),
      input('asset', 'u_input1'),
      input('previous_pass', 'u_before'),
      input('sequence', 'u_input3'),
    ],
  });
  const [picture] = pictures;
  const added = after(shader, addInput(picture!));
  // u_input3 is taken, so the new file becomes u_input4, and its source is the manifest key, not
  // the file name.
  expect(inputsOf(added)?.at(-1)).toBe('u_input4=picture');
  // The header counts the earlier pass between them.
  expect(connectedFiles(added).map(({ index }) => index)).toEqual([0, 2, 3]);
  // The first move swaps the two files around the earlier pass. The second finds no file further
  // on and changes nothing.
  expect(inputsOf(after(shader, moveInput('u_input1', 1), moveInput('u_input1', 1)))).toEqual([
    'inputImageTexture=x',
    'u_input3=x',
    'u_before=x',
    'u_input1=x',
  ]);
  // Connecting under a name in use replaces the source and keeps the input second in the list.
  expect(inputsOf(after(shader, connectInput('u_input1', picture!)))?.[1]).toBe('u_input1=picture');
});

test('a sampler of the author’s asks for a file, one that the runtime binds does not', () => {
  // The text holds a sampler in a comment, one with a precision word, and two in a single
  // declaration, so a plain search for one form would miss some or find too many.
  const text = `// uniform sampler2D u_old;
    uniform highp sampler2D u_glow; uniform sampler2D u_feedback, u_trail;`;
  const inputs = [input('feedback', 'u_trail'), input('asset', 'u_input1')];
  // u_glow is declared but has no file yet, and u_input1 has a file though the text doesn't
  // declare it; both get a row. u_old is only a comment, and the two feedback samplers ask for
  // nothing.
  expect(passInputRows(edited({ inputs }, {}, text))).toEqual(['u_glow', 'u_input1']);
});

const value: ShaderValue = {
  id: 'val_1',
  name: 'Tone',
  symbol: 'tone',
  appPublic: true,
  reactionDrivable: false,
  origin: 'added',
  kind: 'colour',
  default: '#FF0000',
};

test('hair is wired in its block and in its pass', () => {
  const hair = { enabled: true, mode: 'shader', fragmentShaderFile: 'shaders/glow.frag' };
  const shader = edited({ id: 'hair' }, { hair });
  const { entry, manifest } = after(shader, addInput(pictures[0]!), addValue(value));
  // The block and the pass must agree, as the pass is made again from the block. Inputs get there
  // through patchPass and uniforms through addValue, so both are checked in both places.
  for (const { inputs, uniforms } of [entry.pass!, manifest.metadata!.hair as ChainPass]) {
    expect(inputs).toMatchObject([{ uniformName: 'u_input1', source: 'picture' }]);
    expect(uniforms).toMatchObject([{ name: 'tone', type: 'vec3', stableId: 'val_1' }]);
  }
});

test('the face mask takes four more files, and asks for the contract that they need', () => {
  const faceMask = { enabled: true, fragmentShaderFile: 'shaders/glow.frag' };
  const shader = edited(null, { faceMask });
  const maskOf = ({ manifest }: EditedShader) => manifest.metadata?.faceMask;
  // A value alone asks for contract 2; it is the inputs that need 3.
  expect(maskOf(after(shader, addValue(value)))).toMatchObject({
    contractVersion: 2,
    values: [{ symbol: 'tone', type: 'color' }],
  });
  // The fifth file meets the limit and is dropped without an error.
  const full = after(shader, ...Array.from({ length: 5 }, () => addMaskInput(pictures[2]!)));
  expect(maskOf(full)?.inputs).toHaveLength(4);
  expect(maskOf(full)?.inputs?.[0]).toMatchObject({ type: 'sequence', source: 'clip' });
  // Adding a value after the last input has gone brings the contract back to 2, though adding the
  // input had raised it to 3.
  const bare = after(shader, addMaskInput(pictures[0]!), removeMaskInput(0), addValue(value));
  expect(maskOf(bare)).toMatchObject({ inputs: [], contractVersion: 2 });
});

test('without a compiler, calls that the header leaves out are found', () => {
  const text = `${included}// hairMask(uv)
    facePoint(1); facePoint(2); hasFace();
    hairMask (uv); historyMask(uv); sampleFeedback(uv);`;
  const found = (shader: EditedShader) =>
    declaredSymbolCheck(shader).map(({ line, resource }) => [line, resource]);
  // The findings don't follow the order of the text. A resource names what can be turned on to get
  // the function; hairMask has none to offer in this pass.
  expect(found(edited({}, {}, text))).toEqual([
    [4, undefined],
    [3, 'face'],
    [3, 'face'],
    [4, 'fb'],
    [4, 'histMask'],
  ]);
  // After the 3D stage neither can be had.
  expect(found(edited({ after3D: true }, {}, text)).slice(3)).toEqual([
    [4, undefined],
    [4, undefined],
  ]);
  // Feedback is both enabled and connected here, yet after the 3D stage its function is still
  // reported, with a message that gives the reason.
  const trails = { after3D: true, enableFeedback: true, inputs: [input('feedback', 'u_feedback')] };
  expect(
    declaredSymbolCheck(edited(trails, {}, `${included}sampleFeedback(uv);sampleCamera(uv);`)),
  ).toMatchObject([
    { message: expect.stringMatching(/^‘sampleFeedback’ .* not bound at post_3d/) },
    { message: expect.stringMatching(/^‘sampleCamera’ .* raw camera frame at post-3D/) },
  ]);
  // A text that doesn't include the generated header gets no findings, even for a call that is
  // reported above.
  expect(declaredSymbolCheck(edited({}, {}, 'hairMask(uv)'))).toEqual([]);
});

test('a resource that is turned on brings its function, and once is enough', () => {
  const shader = edited(
    { enableFeedback: true },
    {},
    `${included}sampleFeedback(uv);historyMask(uv);`,
  );
  // A fix has the same shape as a wiring edit, a shader in and a manifest out, so after can run
  // both in turn.
  const on = after(
    shader,
    (now) => applyResourceFix(now, 'fb'),
    (now) => applyResourceFix(now, 'histMask'),
  );
  expect(declaredSymbolCheck(on)).toEqual([]);
  // toBe asks for the same object: a fix that is already in place must not produce a new manifest.
  expect(applyResourceFix(on, 'fb')).toBe(on.manifest);
  expect(applyResourceFix(on, 'histMask')).toBe(on.manifest);
  // Without a pass there is nowhere to turn a resource on, and none is created.
  expect(applyResourceFix(edited(null), 'fb').chain?.passes).toEqual([]);
});

test('the package holds the very text that is checked', () => {
  const data = new TextEncoder().encode(`${included}void main() { writeColour(vec4(tone, 1.0)); }`);
  const glow = { ...file('glow.frag', 'shader'), data };
  const fragmentShaderFile = 'shaders/glow.frag';
  const inputs = [input('previous_pass', 'u_before'), input('asset', 'u_input1')];
  const uniforms = [
    { name: 'tone', type: 'vec3' },
    { name: 'mirrorInputX', type: 'int' },
  ];
  const values = [{ symbol: 'tone', type: 'vec4' }];
  const metadata = { temporalEffectsRequired: true };
  // The same file is run once by a chain pass and once by the face mask, since the two declare
  // their values and inputs in different places.
  for (const manifest of [
    {
      metadata,
      chain: { passes: [{ id: 'a', shaderFile: fragmentShaderFile, inputs, uniforms }] },
    },
    { metadata: { faceMask: { fragmentShaderFile, values, inputs } } },
  ] as readonly FilterManifest[]) {
    // No text is passed, so the shader is read from the asset's data, just as the package is.
    const shader = findEditedShader({ manifest, assets: [glow] }, glow.id)!;
    const packaged = buildKelvraPackage(manifest, [glow]).assets.get(fragmentShaderFile);
    // If the two texts differed, a shader could pass the check and then fail to compile in the
    // package.
    expect(new TextDecoder().decode(packaged)).toBe(shippedShader(shader).source);
  }
});

const titles = (shader: EditedShader) => buildApiReference(shader).sections.map(({ id }) => id);

test('the reference lists what the header declares here', () => {
  // The flags sit in the metadata, not in the pass, and still decide which sections the pass gets.
  const flags = { faceTrackingRequired: true, temporalEffectsRequired: true, frameDelayCount: 9 };
  const before3D = buildApiReference(edited({}, flags));
  expect(before3D.sections.map(({ id }) => id)).toEqual([
    'base',
    'face',
    'historyColour',
    'historyReady',
    'values',
  ]);
  const comment = apiReferenceComment(before3D);
  expect(comment).toContain('// DELAYED COLOUR — 9 frames back');
  expect(comment).toContain('Currently 9.');
  // The pattern matches the start of a line that doesn't open with two slashes, blank lines
  // included, so the whole reference can be pasted into a shader.
  expect(comment).not.toMatch(/^(?!\/\/)/m);
  expect(comment).not.toMatch(/\[Newer SDK\]/);

  const afterThe3D = apiReferenceComment(buildApiReference(edited({ after3D: true }, flags)));
  // The badge appears with the function for 3D points, which is why the reference before the 3D
  // stage must not show it.
  expect(afterThe3D).toContain('vec3 facePoint3D(int i)  [Newer SDK]');
  expect(titles(edited({ triggers: [{ uniform: 'pulse' }] }))).toContain('reactions');

  const faceMask = {
    fragmentShaderFile: 'shaders/glow.frag',
    values: [{ symbol: 'a', type: 'vec4' }],
  };
  const mask = buildApiReference(edited(null, { faceMask }));
  expect(mask.sections[0]?.entries.map(({ id }) => id)).toEqual(
    expect.arrayContaining(['maskUv', 'sampleMask', 'time', 'frameSize', 'screenUv', 'tint']),
  );
  // The mask's own values come last, and their badge gives the contract that they need.
  expect(mask.sections.at(-1)).toMatchObject({
    title: 'Its values',
    entries: [{ signature: 'vec4 a', badge: 'Contract v2' }],
  });
});

test('a brief stays one block of comments on top, whatever a file is called', () => {
  // The file name holds a line break followed by code. Copied as it is, the part after the break
  // would leave the comment and be compiled.
  const inputs = [input('asset', 'u_input1', 'assets/a\nb();.png')];
  const shader = edited({ inputs }, {}, `\n\n${body}`);
  const brief = buildAiShaderBrief(shader);
  expect(brief).toContain('u_input1 -> a b();.png (image)');
  expect(brief.split('\n').every((line) => line.startsWith('//'))).toBe(true);
  const once = placeAiBrief(shader.text, brief);
  // The blank lines that opened the file are dropped, leaving one empty line under the brief.
  expect(once).toBe(`${brief}\n\n${body}`);
  // A brief found further down is taken out and placed on top; only the line break before it stays
  // behind.
  expect(placeAiBrief(`${body}\n${brief}`, brief)).toBe(`${brief}\n\n${body}\n`);
  expect(placeAiBrief(once, brief)).toBe(once);

  // The last line of a brief is its end marker. With the markers in the wrong order there is no
  // block to replace, so the file's text is kept whole under the new brief.
  const end = brief.split('\n').at(-1)!;
  const swapped = `${end}\n${aiBriefStartMarker}\n${body}`;
  expect(placeAiBrief(swapped, brief)).toBe(`${brief}\n\n${swapped}`);
  // Anywhere but on the first line, the compiler refuses it.
  expect(placeAiBrief('#version 300 es\nvoid main() {}', brief)).toBe(
    `#version 300 es\n${brief}\n\nvoid main() {}`,
  );
});
