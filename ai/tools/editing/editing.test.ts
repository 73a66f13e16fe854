/*
 * Runs the editing tools by name through `call` on a project that `startEditing` opens, then
 * checks the tool's answer and the manifest or store that it leaves. Calls within a test build on
 * one another, so their order matters. Some tests call `startEditing` again midway to go on with
 * another project.
 */
import { expect, test } from 'vitest';
import type { JsonObject } from '../../../base/json';
import { useProjectStore } from '../../../document/store/projectStore';
import { listShownModels } from '../../../scene/viewport/models/shownModels';
import { useShellUi } from '../../../workbench/shellUi';
import { call, file, openManifest, startEditing } from '../testing';

test('skin values are clamped, and nonsense counts as 0', async () => {
  startEditing();
  const { applied } = await call('set_beauty', {
    smoothing: 1.7,
    teeth: 'a lot',
    foundation: 0.5,
    foundationColour: '#AABBCC',
  });
  // 1.7 is cut to 1 and the words for teeth become 0. Freckles were never sent, yet the answer
  // reports them, as it covers more than the axes in the call.
  expect(applied).toMatchObject({ smoothing: 1, teeth: 0, foundation: 0.5, freckles: 0 });
  await call('set_beauty', { foundationColour: 'red' });
  // The bytes of #AABBCC are 170, 187 and 204, which divided by 255 give 2/3, 11/15 and 0.8. They
  // are still there because "red" is not a hex colour and leaves the old one in place.
  expect(openManifest().metadata?.beauty?.foundation).toMatchObject({ rgb: [2 / 3, 11 / 15, 0.8] });
});

test('makeup takes a colour, an intensity or both, and 0 removes it', async () => {
  startEditing();
  expect(await call('set_makeup', { lipstick: '#cc0044', eyeColor: '#00ff00' })).toEqual({
    ok: true,
    makeup: ['lipstick'],
    eyeColor: '#00ff00',
  });
  // No intensity was sent, so this is the usual one for lipstick.
  expect(openManifest().metadata?.beauty?.lipstick).toMatchObject({ intensity: 0.85 });
  const removed = await call('set_makeup', { lipstickIntensity: 0, eyeColorIntensity: 0 });
  expect(removed).toEqual({ ok: true, makeup: [], eyeColor: null });
  // Once nothing is switched on, the whole block leaves the manifest, not just its values.
  expect(openManifest().metadata).not.toHaveProperty('beauty');
});

// Up to 1 the strength is a share of the range, so 0.5 gives 2 + 0.5 × 38 = 21. Above 1 it is
// already in pixels, which is why 1.2 is raised to the minimum of 2 while 1 means the full 40.
// Negative and missing values fall back to 15.
test.each([
  [0.5, 21],
  [1, 40],
  [1.2, 2],
  [100, 40],
  [-3, 15],
  [undefined, 15],
])('a blur of %s is %i px', async (strength, pixels) => {
  startEditing();
  expect(await call('set_background_blur', { enabled: true, strength })).toMatchObject({
    strength: pixels,
  });
  expect(openManifest().metadata?.backgroundSegmentation?.blurStrength).toBe(pixels);
});

test('each call is an undo step of its own, and shows the author its layer', async () => {
  startEditing();
  await call('set_beauty', { smoothing: 0.5 });
  await call('add_layer', { kind: 'bg-blur' });
  // The new layer is selected in the shell by the id of its row, so the author sees what was
  // added.
  expect(useShellUi.getState().selection?.id).toBe('meta:backgroundSegmentation');
  useProjectStore.getState().undo();
  // The first undo takes back the blur alone. Had the two calls shared one step, beauty would be
  // gone here as well.
  expect(openManifest().metadata).toHaveProperty('beauty');
  expect(openManifest().metadata).not.toHaveProperty('backgroundSegmentation');
  useProjectStore.getState().undo();
  expect(openManifest().metadata).not.toHaveProperty('beauty');
});

/**
 * The same two layers serve as a game and as a filter below. The score is bound to a parameter,
 * which is what makes the two cases differ.
 */
const texts = {
  layers: [
    { id: 'title', type: 'text' as const, text: 'Old' },
    { id: 'score', type: 'text' as const, text: '$PARAM(scoreText)' },
  ],
};

test('words go into texts, but never over a game’s score or into a picture', async () => {
  const picture = file('assets/cat.png', 'texture', 'pixels');
  // Hand-written manifests hold such passes.
  const chain = { passes: [null as never] };
  // The null pass must not break the search for layers, which goes through the chain too.
  startEditing({ ...texts, chain, type: 'game' }, [picture]);
  expect(await call('set_text', { assetId: 'title', text: 'New' })).toMatchObject({ ok: true });
  expect(openManifest().layers![0]).toMatchObject({ text: 'New' });
  const refused = await call('set_text', { assetId: 'score', text: '1' });
  expect(refused.error).toContain('driven by the game script (slot "scoreText")');
  // The picture's id does name a file, but only scripts and shaders take text, so the call ends in
  // the list of text layers.
  expect(await call('set_text', { assetId: picture.id, text: 'meow' })).toEqual({
    error: `No text layer with id "${picture.id}". Text layers: title, score.`,
  });
  // Without the game type no script owns the score, so the same call now replaces the binding and
  // says so in a note.
  startEditing(texts);
  const { note } = await call('set_text', { assetId: 'score', text: 'Fixed' });
  expect(note).toBe('It was bound to the parameter "scoreText"; it now shows fixed words.');
});

const input = (type: 'video' | 'asset', source?: string) => ({ type, uniformName: type, source });

test('hiding an asset hides what draws it, and nothing that only sounds alike', async () => {
  // The asset's key is "video", and so is the type of an input that both passes have. Only the
  // second pass has an asset input with that source, so only it may be hidden.
  const passes = [
    { id: 'camera', shader: 'x', inputs: [input('video')] },
    { id: 'sky', shader: 'x', inputs: [input('video'), input('asset', 'video')] },
  ];
  startEditing({ chain: { passes }, assets: { video: { type: 'texture', file: 'video.png' } } }, [
    file('assets/video.png', 'texture'),
  ]);
  const { changed } = await call('set_visibility', { assetId: 'video', visible: false });
  expect(changed).toEqual(['/chain/passes/1']);
  // Undefined shows that the first pass was not written to at all, rather than set to true.
  expect(openManifest().chain!.passes!.map(({ enabled }) => enabled)).toEqual([undefined, false]);
});

test('a hidden model comes back with its group, in the 3D view too', async () => {
  startEditing({ assets: { hat: { type: 'model3d', file: 'hat.glb' } } }, [
    file('assets/hat.glb', 'model'),
  ]);
  // Reads the state anew on each use, since the test compares the model before and after a change.
  const hat = async () => ((await call('read_state')).assets as JsonObject[])[0];
  await call('set_visibility', { assetId: 'hat', visible: false });
  expect(await hat()).toMatchObject({ visible: false });
  // The model was hidden by its own id and is shown again through its group, so the group has to
  // reach the state of the single asset.
  await call('set_visibility', { assetId: 'models', visible: true });
  expect(await hat()).toMatchObject({ visible: true });
  // The viewport keeps its own list of models to draw, which has to agree with what `read_state`
  // says.
  expect(listShownModels(useProjectStore.getState().project!)).toHaveLength(1);
});

test('layers without an id go by the name that the model reads, and by their pass', async () => {
  startEditing({ metadata: { faceMask: { enabled: true, textureFile: 'fangs.png' } } });
  await call('set_beauty', { smoothing: 0.5 });
  await call('set_background_blur', { enabled: true });
  await call('set_hair', { enabled: true, mode: 'shader' });
  // The order here is the order of the names in the calls below, so each flag lines up with its
  // layer.
  const shown = () => {
    const { beauty, faceMask, hair, backgroundSegmentation } = openManifest().metadata!;
    return [beauty, faceMask, hair, backgroundSegmentation].map((block) => block?.enabled);
  };
  const setAll = async (visible: boolean, names: readonly string[]) => {
    for (const assetId of names) {
      expect(await call('set_visibility', { assetId, visible })).toMatchObject({ ok: true });
    }
  };
  // These are the names that `findNamedLayer` maps to metadata blocks, "background_segmentation"
  // aside, which is not in its map.
  await setAll(false, ['beauty', 'faceMask', 'hair', 'background_segmentation']);
  expect(shown()).toEqual([false, false, false, false]);
  // The hair has a pass in the chain besides its metadata block, and both must be switched off
  // together.
  expect(openManifest().chain!.passes!.map(({ id, enabled }) => [id, enabled])).toContainEqual([
    'hair',
    false,
  ]);
  // Other names for the same layers, such as "hairShader" for "hair", must reach the same blocks.
  await setAll(true, ['beauty', 'faceMaskShader', 'hairShader', 'background']);
  expect(shown()).toEqual([true, true, true, true]);
  expect((await call('remove_layer', { assetId: 'faceMask' })).removed).toBe('faceMask');
  expect(openManifest().metadata).not.toHaveProperty('faceMask');
});

test('a removed pass takes its own shader along, and leaves one that is still in use', async () => {
  // One file name ends in the other, and the longer one comes first among the files. A search by
  // ending alone would delete neon_glow.frag along with pass "one".
  const passes = [
    { id: 'one', shaderFile: 'shaders/glow.frag' },
    { id: 'two', shaderFile: 'shaders/neon_glow.frag' },
    { id: 'three', shaderFile: 'shaders/neon_glow.frag' },
  ];
  startEditing({ chain: { passes } }, [
    file('shaders/neon_glow.frag', 'shader'),
    file('shaders/glow.frag', 'shader'),
  ]);
  const names = () => useProjectStore.getState().project!.assets.map(({ name }) => name);
  expect(await call('remove_layer', { assetId: 'one' })).toMatchObject({
    passes: ['two', 'three'],
  });
  expect(names()).toEqual(['neon_glow.frag']);
  await call('remove_layer', { assetId: 'two' });
  // Pass "three" still runs this shader, so the file stays until that pass goes too.
  expect(names()).toEqual(['neon_glow.frag']);
  // Removing the last pass does not leave the chain empty: a passthrough pass takes its place.
  expect(await call('remove_layer', { assetId: 'three' })).toMatchObject({
    passes: ['passthrough'],
  });
  expect(names()).toEqual([]);
  // Removing what is already gone succeeds as a no-op, so a repeated call is no error.
  const gone = await call('remove_layer', { assetId: 'three' });
  expect(gone).toMatchObject({ ok: true, noop: true, passes: ['passthrough'] });
});

test('a removed file takes along what is nothing without it', async () => {
  const files = [
    file('shaders/glow.frag', 'shader'),
    file('assets/warm.png', 'lut'),
    file('assets/cat.png', 'texture'),
    file('assets/inter.ttf', 'font'),
  ];
  // The title depends on the font but can exist without it, unlike the layers that are nothing
  // without their file.
  const title = { id: 'title', type: 'text' as const, fontAsset: 'inter' };
  const passes = [
    { id: 'glow', shaderFile: 'shaders/glow.frag', inputs: [input('video')] },
    { id: 'grade', shader: 'x', inputs: [input('video'), input('asset', 'warm')] },
    { id: 'rest', shader: 'x', inputs: [input('video')] },
  ];
  // The picture is used twice, by this backdrop and by the sticker layer, and its removal has to
  // take both along.
  const backdrop = { enabled: true, mode: 'replace' as const, backgroundImage: 'cat' };
  startEditing(
    {
      assets: {
        warm: { type: 'lut', file: 'warm.png' },
        cat: { type: 'texture', file: 'cat.png' },
        inter: { type: 'font', file: 'inter.ttf' },
      },
      metadata: { backgroundSegmentation: backdrop },
      layers: [{ id: 'sticker', type: 'media', source: 'cat' }, title],
      chain: { passes },
    },
    files,
  );
  const withoutShader = await call('remove_layer', { assetId: files[0]!.id });
  // Only the pass that ran the deleted shader goes; the colour table is still there, so "grade"
  // stays.
  expect(withoutShader.passes).toEqual(['grade', 'rest']);
  expect((await call('remove_layer', { assetId: 'warm' })).passes).toEqual(['rest']);
  await call('remove_layer', { assetId: 'cat' });
  expect(openManifest().layers).toEqual([title]);
  expect(openManifest().metadata).not.toHaveProperty('backgroundSegmentation');
  // A font in use is refused with the name of the text that needs it, so the font is the one file
  // left at the end.
  expect((await call('remove_layer', { assetId: 'inter' })).error).toContain('title');
  expect(useProjectStore.getState().project!.assets.map(({ id }) => id)).toEqual([
    files.at(-1)!.id,
  ]);
});

test('a file and a shader pass of one name are told apart before either goes', async () => {
  const picture = file('assets/glow.png', 'texture');
  const passes = [
    { id: 'glow', shader: 'x' },
    { id: 'rest', shader: 'x' },
  ];
  // "glow" is both the key of an asset and the id of a pass, so the bare name can mean either.
  const manifest = { chain: { passes }, assets: { glow: { type: 'texture', file: 'glow.png' } } };
  startEditing(manifest, [picture]);
  for (const tool of ['remove_layer', 'set_visibility'] as const) {
    const { error } = await call(tool, { assetId: 'glow' });
    expect(error).toContain(`"${picture.id}" for the file or "pass:glow"`);
  }
  // Both refusals must come before any edit, so the manifest still matches the one it started
  // from.
  expect(openManifest()).toMatchObject(manifest);
  await call('set_visibility', { assetId: 'pass:glow', visible: false });
  expect(openManifest().chain!.passes![0]).toMatchObject({ enabled: false });
  await call('set_visibility', { assetId: picture.id, visible: true });
  // Showing the file by its id must not reach the pass that shares its name, so the pass stays
  // hidden.
  expect(openManifest().chain!.passes![0]).toMatchObject({ enabled: false });
  expect((await call('remove_layer', { assetId: 'pass:glow' })).passes).toEqual(['rest']);
  expect(openManifest().assets).toHaveProperty('glow');
  // With the pass gone the name has one meaning left, and the bare "glow" works again.
  expect((await call('remove_layer', { assetId: 'glow' })).removed).toBe(picture.id);
});

test('the backdrop’s pass can’t go without the backdrop', async () => {
  startEditing();
  await call('set_background_blur', { enabled: true });
  await call('remove_layer', { assetId: 'background_segmentation' });
  expect(openManifest().metadata).not.toHaveProperty('backgroundSegmentation');
  // There is no hair layer in this project, so the call is a no-op.
  expect((await call('remove_layer', { assetId: 'hair' })).noop).toBe(true);
  // An opened package may have brought a pass of its own for it.
  startEditing({
    assets: { sky: { type: 'texture', file: 'sky.png' } },
    metadata: {
      backgroundSegmentation: { enabled: true, mode: 'replace', backgroundImage: 'sky' },
    },
    chain: { passes: [{ id: 'behind', shader: 'x', inputs: [input('asset', 'sky')] }] },
  });
  // The pass draws the backdrop's picture but has an id of its own, so it can be removed by that
  // id.
  expect((await call('remove_layer', { assetId: 'behind' })).passes).toEqual(['passthrough']);
});

test('sounds play along or on a gesture, which a game does itself', async () => {
  startEditing();
  expect((await call('set_audio')).error).toContain('ask the user to import one');
  const assets = { pop: { type: 'audio', file: 'pop.wav' } };
  startEditing({ assets }, [file('assets/pop.wav', 'audio')]);
  // No asset is named, and the only sound is picked. Being disabled changes the first half of the
  // note alone.
  expect(await call('set_audio', { enabled: false, masterVolume: 3 })).toMatchObject({
    asset: 'pop',
    playing: false,
    note: '"pop" will stay silent until started. It plays in the preview and is included in exports.',
  });
  // The master volume of 3 is stored as 1.
  expect(openManifest().audio?.masterVolume).toBe(1);
  expect(await call('set_audio', { trigger: 'Jaw Open' })).toMatchObject({ trigger: 'Jaw Open' });
  expect((await call('set_audio', { trigger: 'nod' })).error).toContain('Use one of: wink, blink');
  expect((await call('set_audio', { asset: 'bang' })).error).toBe(
    'No audio asset "bang". Available: pop.',
  );
  // "wink" is a valid gesture, so the refusal here can only come from the project being a game.
  startEditing({ type: 'game', assets });
  expect((await call('set_audio', { trigger: 'wink' })).error).toMatch(/^This is a game/);
});
