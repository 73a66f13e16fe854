/*
 * Runs the tools that make things against the real store in a browser and checks what they leave
 * behind: pixels, manifest entries, diagnostics and undo steps. Each test starts from a fresh
 * import and editing setup, calls tools by name, and reads the project back. The colour tests go
 * the whole way, from the tool through the built package to a drawn picture.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { readModelReflection } from '../../document/manifest/reflection';
import { startScale } from '../../document/manifest/startScale';
import { buildKelvraPackage } from '../../document/package/buildPackage';
import { useProjectStore } from '../../document/store/projectStore';
import { fetchBytes, openProject, startImporting } from '../../import/testing';
import { TestStage } from '../../platform/engine/drawing/testing/drawFilter';
import { readAiNotes } from './aiNotes';
import { currentFilterSummary } from './reading/currentFilterSummary';
import { call, file, openManifest, startEditing } from './testing';

beforeEach(() => {
  startImporting();
  startEditing();
});

/** The colour that the filter makes of a plain picture, at a place in fractions of it. */
async function drawn(colour: readonly [number, number, number], x = 0.5, y = 0.5) {
  const { manifest, assets } = openProject();
  // The stage gets the built package, not the project, so a file that the package lacks would be
  // lacking in the drawing too.
  const contents = buildKelvraPackage(manifest, assets);
  const stage = new TestStage();
  await stage.open(contents.manifest, Object.fromEntries(contents.assets));
  stage.draw({ colour });
  return stage.at(x, y);
}

function expectColour(found: readonly number[], expected: readonly number[]): void {
  // The channel that is furthest off decides. For an expected 61, a found 63 still passes and 64
  // fails.
  const distance = Math.max(...found.map((value, channel) => Math.abs(value - expected[channel]!)));
  expect(distance, `${found} for ${expected}`).toBeLessThanOrEqual(2);
}

// Exposure 100 doubles a channel, so 60 becomes 120; at amount 50 the result lies halfway between
// the two, at 90. One row gives the exposure as a string, which has to count like the number.
test.each([
  ['a neutral grade', {}, [200, 90, 30], [200, 90, 30]],
  // Contrast 1.3 around the middle, then luma.
  ['noir', { look: 'noir' }, [255, 0, 0], [61, 61, 61]],
  ['twice the light', { exposure: '100' }, [60, 40, 100], [120, 80, 200]],
  ['half of it', { exposure: 100, amount: 50 }, [60, 40, 100], [90, 60, 150]],
] as const)('%s comes out of the filter as it should', async (_, args, colour, expected) => {
  expect((await call('make_lut', args)).error).toBeUndefined();
  expectColour(await drawn(colour), expected);
});

test('the built-in shader warms the picture and darkens its corners', async () => {
  expect(await call('add_face_shader')).toMatchObject({ usedDefault: true, compiled: true });
  // The middle shows the warming alone: red gains 6, blue loses 6 and green stays.
  expectColour(await drawn([100, 100, 100]), [106, 100, 94]);
  // Near the corner the warmed colour is multiplied by about 0.68, which turns 106 into 72, 100
  // into 68 and 94 into 64.
  expectColour(await drawn([100, 100, 100], 0.001, 0.001), [72, 68, 64]);
});

test('a colour table is bound by its own key, whatever else has its name', async () => {
  // With the clock held at 0, the texture can take in advance the name that the colour table would
  // get.
  vi.spyOn(Date, 'now').mockReturnValue(0);
  await call('make_texture', { name: 'ai_lut_warm_0' });
  const made = await call('make_lut', { look: 'Warm', saturation: 0 });
  vi.restoreAllMocks();
  const { inputs } = openManifest().chain!.passes!.at(-1)!;
  // The second input of the last pass holds the key of its table. If it led to the texture of the
  // same name, the type would not be lut.
  const table = openManifest().assets![inputs![1]!.source!];
  expect(table).toMatchObject({ type: 'lut' });
  expect(made).toMatchObject({ ok: true, look: 'Warm', intensity: 1 });
});

test('textures are drawn, and get names of their own', async () => {
  // The mark is dropped from the id, and the size of 5 is raised: the picture is 16 pixels wide
  // below.
  const ball = await call('make_texture', { name: 'Ball!', color: '#ff0000', size: 5 });
  expect(ball).toMatchObject({ added: 'ball.png', textureId: 'ball', shape: 'circle' });
  // The id "ball" is taken by now, so the second texture gets a number.
  expect(await call('make_texture', { name: 'ball', shape: 'hexagon' })).toMatchObject({
    textureId: 'ball_2',
    shape: 'hexagon',
  });
  const [file] = openProject().assets;
  const picture = await createImageBitmap(new Blob([file!.data as BlobPart]));
  const context = new OffscreenCanvas(16, 16).getContext('2d')!;
  context.drawImage(picture, 0, 0);
  expect([picture.width, ...context.getImageData(8, 8, 1, 1).data]).toEqual([16, 255, 0, 0, 255]);
  // A transparent corner beside the opaque red middle shows that a circle was drawn and not a full
  // square.
  expect(context.getImageData(0, 0, 1, 1).data[3]).toBe(0);
});

const frame = (body: string) => `#version 300 es
precision highp float;
uniform sampler2D inputImageTexture;
in vec2 textureCoordinate;
out vec4 fragColor;
void main() {
  ${body}
}`;

test('shaders run last, unless the compiler refuses them', async () => {
  await call('make_lut', { look: 'warm' });
  await call('add_face_shader', { name: 'Glow' });
  const before = openManifest();
  const glsl = frame('fragColor = glow;');
  expect(await call('add_face_shader', { glsl })).toMatchObject({
    error: 'The shader did not compile — fix it and call add_face_shader again.',
    diagnostics: expect.arrayContaining([expect.stringMatching(/^line 7: .*glow/)]),
  });
  expect((await call('set_background_shader', { glsl })).diagnostics).not.toEqual([]);
  // The check is for the same object, so a refused shader may not even write an equal manifest.
  expect(openManifest()).toBe(before);
  const orders = before.chain!.passes!.map(({ order = 0 }) => order);
  expect(orders).toEqual(orders.toSorted((a, b) => a - b));
  // A sorted list could still hold ties, so this asks for three different orders.
  expect(new Set(orders).size).toBe(3);
});

test('a shader with the generated header can be read and put back', async () => {
  const glsl =
    '#include "kelvra_generated.glsl"\n\nvoid main() {\n  fragColor = vec4(uv, 0.0, 1.0);\n}\n';
  const made = await call('add_face_shader', { glsl });
  expect(made).toMatchObject({ ok: true, compiled: true });
  const { passes } = await call('read_code');
  expect(passes).toContainEqual(expect.objectContaining({ id: made.id, source: glsl }));
  // Only the first "uv" is replaced, and it stands on the fourth line of the text as given. The
  // reported line must therefore count in that text, not in one where the include has been
  // expanded.
  const broken = await call('add_face_shader', { glsl: glsl.replace('uv', 'vu') });
  expect(broken.diagnostics![0]).toMatch(/^line 4: .*vu/);
});

test('a shader that looks back in time has the runtime keep earlier frames', async () => {
  // The sampler is declared just before the first input, since the frame helper declares only the
  // picture's own.
  const glsl = frame('fragColor = texture(u_previousFrame, textureCoordinate);').replace(
    'in vec2',
    'uniform sampler2D u_previousFrame;\nin vec2',
  );
  await call('set_background_shader', { glsl });
  expect(openManifest().metadata?.temporalEffectsRequired).toBe(true);
  expect(openManifest().chain!.passes![0]!.id).toBe('background_segmentation');
});

test('the face mask takes one include, and no picture that is not there', async () => {
  const include = '#include "kelvra_mask.glsl"\n';
  const body =
    '// sampleMask() is for others\nvoid main() { out_colour = vec4(maskUv, 0.0, 0.5); }\n';
  // The text begins with a Windows line break and has the include at both ends. It has to come
  // back with one include at the top, a blank line and the body.
  const made = await call('set_face_mask_shader', { glsl: `\r\n${include}${body}${include}` });
  expect(made).toMatchObject({ ok: true, usedDefault: false });
  // The body names sampleMask() in a comment only, which must not raise a warning; the real call
  // further down is refused.
  expect(made.warnings).toBeUndefined();
  expect((await call('read_code')).faceMaskShader).toMatchObject({
    source: `${include}\n${body}`,
  });
  const refused = await call('set_face_mask_shader', { glsl: 'void main() { sampleMask(uv); }' });
  expect(refused.error).toContain('it would render invisibly');
  await call('set_face_mask_shader');
  const { assets } = useProjectStore.getState().project!;
  // The second shader has replaced the first, so a single shader file is left.
  expect(assets.filter(({ type }) => type === 'shader')).toHaveLength(1);
  await call('set_face_mask_shader', { enabled: false });
  // Switching the mask off keeps its mode, so only the enabled flag tells that it is off.
  expect(openManifest().metadata?.faceMask).toMatchObject({ enabled: false, shaderMode: 'shader' });
});

test('every sample comes in at its size, pinned where it grows', async () => {
  const beard = await call('add_model', { source: 'sample-beard', attachTo: 'chin' });
  expect(beard).toMatchObject({ ok: true, attachedTo: 'chin', modelId: 'beard' });
  const glasses = { source: 'sample-glasses', attachTo: 'noseBridge' };
  await call('add_model', glasses);
  // Without a source the helmet comes in. As "nose" is not an anchor preset, the model is left
  // unpinned and no error is given.
  const helmet = await call('add_model', { attachTo: 'nose' });
  expect(helmet).toMatchObject({ modelId: 'loki_helmet', attachedTo: null });
  expect(helmet.verify).toMatch(/^NOT VERIFIED/);
  expect(openManifest().assets).toMatchObject({
    beard: { scale: 1, faceAnchor: { preset: 'chin', glue: true, glueLift: 0.6, glueHug: 0 } },
    sunglasses: { scale: 2.5, rotation: [0, 180, 0], faceAnchor: { preset: 'noseBridge' } },
    loki_helmet: { position: [-0.1, 13, -5.3], rotation: [18, 0, 0], scale: 36.02 },
  });
  // The glasses are pinned but are not one of the soft samples, so they get no glue unless asked
  // for.
  expect(openManifest().assets!.sunglasses!.faceAnchor).not.toHaveProperty('glue');
  // That is also what a reset gives them.
  expect(openProject().assets.map(startScale)).toEqual([1, 2.5, 36.02]);
});

test.each([
  ['add_model', { source: 'sample-glasses', attachTo: 'noseBridge' }],
  ['make_lut', { look: 'warm' }],
  ['write_game', {}],
] as const)('%s is one step for undo, however slow the machine', async (name, args) => {
  let now = Date.now();
  vi.spyOn(Date, 'now').mockImplementation(() => now);
  const before = openProject();
  // As when the editor draws each change.
  const unsubscribe = useProjectStore.subscribe(() => {
    queueMicrotask(() => {
      now += 1000;
    });
  });
  expect((await call(name, args)).ok).toBe(true);
  unsubscribe();
  vi.restoreAllMocks();
  useProjectStore.getState().undo();
  // Undo must bring back the very same project object. Comparing first keeps a failure from
  // printing two whole projects.
  expect(openProject() === before).toBe(true);
});

test('the model is told of its parts for as long as they are there', async () => {
  // The sound has to be in the project beforehand, because no tool can make one for set_audio.
  startEditing({ assets: { pop: { type: 'audio', file: 'pop.wav' } } }, [
    file('assets/pop.wav', 'audio'),
  ]);
  const glsl = frame('fragColor = texture(inputImageTexture, textureCoordinate);');
  const summary = 'Mine.';
  const calls = [
    ['add_face_shader', { name: 'Glow (soft)', summary }],
    ['set_background_shader', { glsl, summary }],
    ['set_face_mask_shader', { name: 'Fangs' }],
    ['make_lut', { look: 'teal-orange' }],
    ['make_texture', { name: 'Ball' }],
    ['set_audio', { trigger: 'wink' }],
    ['set_audio', { loop: true }],
    ['write_game', { summary }],
  ] as const;
  for (const [name, args] of calls) expect((await call(name, args)).ok, name).toBe(true);
  // Takes the text between each bullet and the first colon with a space after it, which is the
  // label of a part. No match gives an empty list.
  const told = () => currentFilterSummary().match(/(?<=• ).*?(?=: )/g) ?? [];
  const labels = Object.keys(readAiNotes());
  // Each of the eight calls must leave a label of its own, both set_audio calls included.
  expect(labels).toHaveLength(calls.length);
  const { undo, redo } = useProjectStore.getState();
  // Each undo takes away one call, so the summary has to lose exactly the last label: eight at
  // first, then seven, down to none.
  for (let made = calls.length; made > 0; made -= 1) {
    expect(told()).toEqual(labels.slice(0, made));
    undo();
  }
  expect(told()).toEqual([]);
  for (const _ of calls) redo();
  expect(told()).toEqual(labels);
});

test('a file that is no model is an error', async () => {
  // Every path gives the same three bytes, so the first file is refused for its ending and the
  // second for its content.
  window.hostApi = { readFile: async () => Uint8Array.of(1, 2, 3) } as never;
  expect((await call('add_model', { filePath: '/a/hat.png' })).error).toContain('.glb/.gltf');
  const refused = await call('add_model', { filePath: '/a/hat.glb' });
  expect(refused.error).toMatch(/^hat.glb is no 3D model that can be read/);
  expect(openProject().assets).toEqual([]);
});

test('a turn keeps the place that was set by hand', async () => {
  await call('add_model', { source: 'sample-beard' });
  const { updateManifest } = useProjectStore.getState();
  const { assets } = openManifest();
  // Only the manifest entry is moved, as when the place is set by hand, while the asset keeps its
  // own transform. The turn has to start from the entry.
  const beard = { ...assets!.beard, position: [1, 2, 3] as const, faceAnchor: 'canonical' };
  updateManifest({ ...openManifest(), assets: { beard } });
  // A fourth number in the rotation is dropped, while the position with two numbers further down
  // doesn't count as given.
  const turned = await call('set_model_transform', { modelId: 'beard', rotation: [0, 9, 0, 1] });
  expect(turned.transform).toEqual({ position: [1, 2, 3], rotation: [0, 9, 0], scale: [1, 1, 1] });
  await call('set_model_transform', { modelId: 'beard', attachTo: 'chin', glueToSkin: true });
  expect(openManifest().assets!.beard!.faceAnchor).toEqual({
    preset: 'chin',
    glue: true,
    glueLift: 0.6,
    glueHug: 0,
  });
  const { error } = await call('set_model_transform', { modelId: 'beard', position: [1, 2] });
  expect(error).toMatch(/^Pass at least one/);
  expect((await call('set_model_transform', { modelId: 'hat' })).error).toBe(
    'No model "hat". Models: beard.',
  );
});

test('light changes what the models get, and says which of them have their own', async () => {
  await call('add_model', { source: 'sample-beard' });
  await call('set_reflection', { modelId: 'beard', iblIntensity: 99 });
  // The 99 asked for is cut down to 8.
  expect(readModelReflection(openManifest(), '/assets/beard').iblIntensity).toBe(8);
  const { note, reflection } = await call('set_reflection', { matcapStrength: 1 });
  expect(reflection).toMatchObject({ matcapStrength: 1 });
  // Without a modelId the change is meant for all models, but the beard has values of its own by
  // now and the note has to name it.
  expect(note).toContain('stay as they are: beard.');

  const lights = [{ id: 'a', intensity: 0.3 }];
  useProjectStore.getState().updateManifest({ ...openManifest(), lighting: { lights } });
  const lit = await call('set_lighting', {
    keyIntensity: 5,
    fillIntensity: 2,
    ambientIntensity: 9,
  });
  // The key light of 5 is accepted, while the ambient 9 is cut down to 4.
  expect(lit.lighting).toMatchObject({ keyIntensity: 5, fillIntensity: 2, ambientIntensity: 4 });
  // The one light from before takes the key intensity, and a second is added for the fill.
  expect(openManifest().lighting?.lights).toMatchObject([{ intensity: 5 }, { intensity: 2 }]);
});

test('the sample models are served beside the page', async () => {
  const file = await fetchBytes('/models/samples/mustache.glb');
  // A binary glTF file starts with these four letters, so an HTML page sent in place of a missing
  // file would fail here.
  expect(new TextDecoder().decode(file.subarray(0, 4))).toBe('glTF');
});
