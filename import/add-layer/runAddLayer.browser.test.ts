import { beforeEach, expect, test, vi } from 'vitest';
import type { OpenedFile } from '../../bridge/hostRecords';
import type { FilterManifest } from '../../document/filterManifest';
import { getAtPointer } from '../../document/manifest/pointer';
import { buildKelvraPackage } from '../../document/package/buildPackage';
import { validateExport } from '../../document/rules/validateExport';
import { useProjectStore } from '../../document/store/projectStore';
import soundUrl from '../../scripts/fixtures/multitrack_audio/assets/hit.wav?url';
import modelUrl from '../../scripts/fixtures/spring_bones/assets/bone_chain.glb?url';
import gradeUrl from '../../shell/app/starter_grade.cube?url';
import { useShellUi } from '../../workbench/shellUi';
import type { PickedFile } from '../assets/importedFile';
import {
  fetchBytes,
  noticeTitles,
  openProject,
  pngPicture,
  startImporting,
  wavSound,
} from '../testing';
import { addHudTextLayers } from './addHudTextLayers';
import type { LayerKindId } from './layerKinds';
import { runAddLayer } from './runAddLayer';
import { setMediaLayerSource } from './setMediaLayerSource';

let picked: PickedFile[] = [];
/** What happens while the file dialog is open. */
let meanwhile = () => {};
/**
 * `meanwhile` runs before the files are handed over, so its change lands after the caller has
 * noted which project is open and before anything is imported.
 */
const openFiles = async () => {
  meanwhile();
  return picked as OpenedFile[];
};
/**
 * Single and multiple choice draw on the same list; an empty one gives null for a single file.
 */
const host = { openFiles, openFile: async () => (await openFiles())[0] ?? null };

/**
 * Kept as a function, so that each `store()` reads the current state and not a snapshot from
 * before an edit.
 */
const store = useProjectStore.getState;
const selection = () => useShellUi.getState().selection;
/**
 * Merges only the top level: a given `metadata` replaces the whole block, and a key set to
 * undefined hides the earlier value.
 */
const edit = (changes: object) =>
  store().updateManifest({ ...openProject().manifest, ...changes } as FilterManifest);

beforeEach(() => {
  picked = [];
  meanwhile = () => {};
  startImporting(host);
  // With `true` the state is replaced rather than merged, so no selection or open tab of the
  // previous test survives.
  useShellUi.setState(useShellUi.getInitialState(), true);
});

test.each<[LayerKindId, row: string | undefined, notice: string, pointer: string, value: unknown]>([
  [
    'bg-blur',
    'meta:backgroundSegmentation',
    'Added a background blur',
    '/metadata/backgroundSegmentation',
    { enabled: true, mode: 'blur', blurStrength: 15 },
  ],
  ['video-overlay', 'layer:media_media', 'Added a media layer', '/layers/0/source', ''],
  [
    'text-group',
    'group:hud',
    'Added a text layer',
    '/metadata/studioGroups',
    { hud: { kind: 'text', name: 'Text' } },
  ],
  ['text', 'layer:text', 'Added a text layer', '/layers/0/fontAsset', 'InstrumentSans'],
  ['model-layer', 'models', 'Added a 3D model layer', '/metadata/modelLayer', true],
  ['face-mask', 'meta:faceMask', 'Added a face mask', '/metadata/faceMask', { enabled: true }],
  [
    'hand-surface',
    'meta:handSurface',
    'Added a hand surface',
    '/metadata/handSurface',
    { enabled: true, blendMode: 'multiply', opacity: 1 },
  ],
  ['beauty', 'meta:beauty', 'Added Beauty', '/metadata/beauty', { skinSmoothing: 0.4 }],
  ['hair', 'meta:hair', 'Added Hair', '/metadata/hair/intensity', 0.88],
  ['parameter', undefined, 'Added a runtime parameter', '/metadata/parameters/0/name', 'value'],
  ['script', undefined, 'Added a script', '/game/script', 'scripts/main.lua'],
])('"%s" is there, selected and reported', async (kind, row, notice, pointer, value) => {
  // Even `model-layer` gives 'none' here: findPresent looks for a `models` row, and a new project
  // has none until this call adds it.
  expect(await runAddLayer(kind)).toEqual({ next: 'none' });
  expect(noticeTitles()).toEqual([notice]);
  // Parameters and scripts expect no row, so for them nothing may be selected at all.
  expect(selection()?.id).toBe(row);
  expect(getAtPointer(openProject().manifest, pointer)).toEqual(value);
});

test('a layer that a filter has only one of is shown, and keeps its settings', async () => {
  edit({ metadata: { beauty: { skinSmoothing: 0.9 }, hair: { enabled: false, mode: 'color' } } });
  await runAddLayer('beauty');
  expect([openProject().manifest.metadata?.beauty, selection()?.id]).toEqual([
    { skinSmoothing: 0.9 },
    'meta:beauty',
  ]);
  // Hair is present but switched off. showPresent turns it on through setVisibility and leaves
  // `mode` alone, whereas Beauty, already on, is only selected.
  await runAddLayer('hair');
  expect(openProject().manifest.metadata?.hair).toEqual({ enabled: true, mode: 'color' });
  expect(noticeTitles()).toEqual(['“Beauty” is there already', '“Hair” is there already']);
  await runAddLayer('model-layer');
  const added = openProject();
  // The second call finds the `models` row and returns before it touches the store, so the project
  // must equal the one read just before.
  expect(await runAddLayer('model-layer')).toEqual({ next: 'object-step' });
  expect([openProject(), selection()?.id]).toEqual([added, 'models']);
});

test('another background keeps the shader that somebody wrote for it, with its picture', async () => {
  const customShader = 'void main() { /* mine */ }';
  const written = { mode: 'custom', customShader, backgroundImage: 'sky', edgeSoftness: 0.3 };
  edit({ metadata: { backgroundSegmentation: written } });
  // The shader moves into `keptShader` together with its `fullFrame` flag, which reads false
  // because `written` has none.
  const keptShader = { customShader, fullFrame: false };
  const backdrop = () => openProject().manifest.metadata?.backgroundSegmentation;
  await runAddLayer('bg-blur');
  const blur = { enabled: true, mode: 'blur', blurStrength: 15 };
  // Settings of the old mode such as `edgeSoftness` are gone, while the picture stays beside the
  // blur.
  expect(backdrop()).toEqual({ ...blur, backgroundImage: 'sky', keptShader });
  picked = [{ fileName: 'sea.png', data: await pngPicture(4) }];
  await runAddLayer('bg-image');
  // The kept shader outlasts a second change of mode too; `blurStrength` goes, and the new picture
  // takes the place of `sky`.
  expect(backdrop()).toEqual({
    enabled: true,
    mode: 'replace',
    backgroundImage: 'sea',
    keptShader,
  });
});

test('shaders ask for the wizard at their place, and nothing works without a project', async () => {
  // This kind maps to a finished result instead of a function, so runAddLayer hands it back
  // without changing the project.
  expect(await runAddLayer('face-mask-shader')).toEqual({ next: 'shader', attach: 'mask' });
  store().clearProject();
  // The check for an open project comes before the kind is looked up, so even a kind that only
  // leads to the wizard ends here with a notice.
  expect(await runAddLayer('face-mask-shader')).toEqual({ next: 'none' });
  expect(noticeTitles()).toEqual(['No project is open']);
});

test('texts stack up in the selected group, whatever it is called', async () => {
  // Plain objects inherit a property called `constructor`, which is why selectedTextGroup accepts
  // own keys only.
  edit({ metadata: { studioGroups: { constructor: { kind: 'text', name: 'Score' } } } });
  useShellUi.getState().select({
    id: 'group:constructor',
    name: 'Score',
    anchor: 'none',
    technicalName: 'constructor',
  });
  // Each call has to finish before the next, because the id and the free line follow from the
  // texts already there: 0.88, then 0.88 - 0.08 = 0.8, then 0.72.
  for (let count = 0; count < 3; count += 1) await runAddLayer('text');
  expect(openProject().manifest.layers).toMatchObject([
    { id: 'text', position: [0.5, 0.88], studioParent: 'constructor' },
    { id: 'text_2', position: [0.5, 0.8] },
    { id: 'text_3', position: [0.5, 0.72] },
  ]);
  expect(noticeTitles().at(-1)).toBe('Added text to the layer');
  // One on its own covers none of them either.
  useShellUi.getState().select(null);
  // freePlace looks at the texts of every group, so the first three lines count as taken and the
  // fourth is 0.88 - 3 × 0.08 = 0.64.
  await runAddLayer('text');
  expect(openProject().manifest.layers?.at(-1)).toMatchObject({ position: [0.5, 0.64] });
});

test('files are bound by their own keys, though another file has their name', async () => {
  // Only the last extension is dropped, so `my.logo.glb` gets the key `my.logo`.
  const data = await fetchBytes(modelUrl);
  await runAddLayer('model-hand', { fileName: 'my.logo.glb', data });
  expect(openProject().manifest).toMatchObject({
    assets: { 'my.logo': { handAnchor: { enabled: true }, faceOcclusion: false } },
    metadata: { handTrackingRequired: true, requires3DRenderer: true },
  });
  expect(selection()).toMatchObject({ id: 'asset:my.logo', kind: 'object', anchor: 'hand' });

  picked = [{ fileName: 'my.logo.png', data: await pngPicture(20, 10) }];
  await runAddLayer('bg-video');
  const { assets, metadata } = openProject().manifest;
  // The picture cannot have the key `my.logo`, which the model holds, so the test follows the
  // reference from the background to its entry instead of assuming a name.
  const key = metadata?.backgroundSegmentation?.backgroundImage as string;
  expect(assets?.[key]).toMatchObject({ type: 'texture', file: 'assets/my.logo.png' });
  expect(noticeTitles().at(-1)).toBe('Added a background image');

  // The callback still sees the old `picked`, as the assignment comes last; both frames share its
  // picture. Numbered files chosen together become one sequence.
  picked = [1, 2].map((number) => ({ fileName: `run_${number}.png`, data: picked[0]!.data }));
  await runAddLayer('bg-video');
  expect(openProject().manifest.metadata?.backgroundSegmentation).toMatchObject({
    mode: 'replaceSequence',
    backgroundSequence: 'run (2 frames)',
  });
});

test('a clip that plays once repeats where a layer shows it', async () => {
  const gif =
    'R0lGODlhAQABAIAAAAAAAP///yH5BAAKAAAALAAAAAABAAEAAAICRAEAIfkEAAoAAAAsAAAAAAEAAQAAAgJEAQA7';
  // atob yields one character per byte, so the character codes are the bytes of the file.
  const data = Uint8Array.from(atob(gif), (character) => character.charCodeAt(0));
  picked = [{ fileName: 'wave.gif', data }];
  await runAddLayer('bg-video');
  picked = [{ fileName: 'spark.gif', data }];
  await runAddLayer('video-overlay');
  // The layer gets its clip only here. setMediaLayerSource sets `loop` itself for a sequence, by
  // way of withRepeatingClip.
  await setMediaLayerSource('media_media');
  expect(openProject().manifest.assets).toMatchObject({
    'wave (2 frames)': { loop: true },
    'spark (2 frames)': { loop: true },
  });
});

test('a colour table becomes a pass of its size; another one gets an id of its own', async () => {
  const file = { fileName: 'warm look.cube', data: await fetchBytes(gradeUrl) };
  await runAddLayer('lut', file);
  // The same table again makes a second pass rather than changing the first, and its id gets a
  // number.
  await runAddLayer('lut', file);
  picked = [{ fileName: 'atlas.png', data: await pngPicture(128) }];
  await runAddLayer('lut');
  const passes = openProject().manifest.chain?.passes ?? [];
  // The space of the file name becomes an underscore in the id but stays in the pass name and the
  // asset key. The empty object stands for a first input whose content does not matter here.
  expect(passes.slice(-3)).toMatchObject([
    { id: 'lut_warm_look', name: 'warm look', inputs: [{}, { source: 'warm look' }] },
    { id: 'lut_warm_look_2' },
    { id: 'lut_atlas', inputs: [{}, { source: 'atlas', uniformName: 'lutTexture' }] },
  ]);
  expect(selection()?.id).toBe('pass:lut_atlas');
});

test('a sound plays with a filter, and in a game when its script says so', async () => {
  picked = [{ fileName: 'hit.wav', data: wavSound() }];
  await runAddLayer('audio');
  expect(openProject().manifest.audio?.tracks).toMatchObject([{ asset: 'hit', autoplay: true }]);
  // Clears the first track as well as changing the type, so that any track found below could only
  // come from the second sound.
  edit({ type: 'Game', audio: undefined });
  picked = [{ fileName: 'hop.wav', data: wavSound() }];
  await runAddLayer('audio');
  // In a game the sound is only imported, and its asset row is selected in place of a track.
  expect(openProject().manifest.audio).toBeUndefined();
  expect(selection()?.id).toBe('asset:hop');
});

test('nothing reaches another filter that was opened during a dialog', async () => {
  picked = [{ fileName: 'sky.png', data: await pngPicture(4) }];
  meanwhile = () => store().createNewProject('Other');
  await runAddLayer('bg-image');
  // Deliberately not awaited: the call runs up to its first await and has by then noted the
  // current opening, so the next line swaps the project in the middle of it.
  const adding = runAddLayer('text');
  store().createNewProject('Third');
  await adding;
  expect(openProject()).toMatchObject({ assets: [], manifest: { layers: [] } });
  expect(noticeTitles()).toEqual([]);
});

test('a font that fails to load is reported', async () => {
  // Only the next fetch is rejected.
  vi.spyOn(window, 'fetch').mockRejectedValueOnce(new Error('Offline'));
  expect(await runAddLayer('text')).toEqual({ next: 'none' });
  // This is not the title that runAddLayer gives to errors it catches, so the font failure has to
  // be reported before it gets that far.
  expect(noticeTitles()).toEqual(['The bundled font could not be loaded']);
  expect(openProject().manifest.layers).toEqual([]);
});

test('a media layer takes the shape and the name of its picture', async () => {
  await runAddLayer('image-overlay');
  await runAddLayer('image-overlay');
  expect(useShellUi.getState().stageView).toBe('layout');
  const layer = (index: number) => openProject().manifest.layers?.[index];
  // Before it has a picture the layer has a provisional shape, 0.4 wide and 0.16875 high.
  expect(layer(1)).toMatchObject({ id: 'media_media_2', transform: { size: [0.4, 0.16875] } });

  picked = [{ fileName: 'wide.png', data: await pngPicture(192, 108) }];
  expect(await setMediaLayerSource('media_media_2', false)).toBe(true);
  expect(layer(0)).toMatchObject({ source: '', name: 'Media layer' });
  // The sizes agree with fractions of a 9:16 frame: 0.4 × 108/192 × 9/16 = 0.1265625. The name
  // follows the file because the layer still had the one it was created with.
  expect(layer(1)).toMatchObject({
    source: 'wide',
    name: 'wide',
    transform: { size: [0.4, expect.closeTo(0.1265625)] },
  });

  picked = [{ fileName: 'tall.png', data: await pngPicture(10, 100) }];
  await setMediaLayerSource('media_media_2');
  // Here the height is the limit: 0.72 × 10/100 × 16/9 = 0.128. The name stays `wide`, since it no
  // longer counts as a new layer's name.
  expect(layer(1)).toMatchObject({
    source: 'tall',
    name: 'wide',
    transform: { size: [expect.closeTo(0.128), 0.72] },
  });
  // Removes the layer while the dialog is open, so the import finds nothing to connect to and
  // gives false.
  meanwhile = () => edit({ layers: [] });
  expect(await setMediaLayerSource('media_media_2')).toBe(false);
});

test('a game gets one text for each value that its script shows', async () => {
  const slots = ['scoreText', 'livesText'];
  expect(await addHudTextLayers(slots)).toBe(2);
  // A slot whose text exists already is skipped, so a repeated call adds nothing.
  expect(await addHudTextLayers(slots)).toBe(0);
  expect(openProject().manifest).toMatchObject({
    metadata: { studioGroups: { text: { kind: 'text', name: 'Text' } } },
    layers: [
      { id: 'scoreText', position: [0.5, 0.88], studioParent: 'text' },
      { id: 'livesText', position: [0.5, 0.78] },
    ],
  });
});

test('a filter of all kinds passes the export check once its media is there', async () => {
  const picture = { fileName: 'photo.png', data: await pngPicture(16) };
  const kinds: LayerKindId[] = ['bg-image', 'image-overlay', 'text-group', 'text', 'beauty'];
  kinds.push('hair', 'parameter', 'model-layer', 'audio');
  for (const kind of kinds) {
    picked = [
      kind === 'audio' ? { fileName: 'hit.wav', data: await fetchBytes(soundUrl) } : picture,
    ];
    await runAddLayer(kind);
  }
  // The media layer was added without a source, and the check is meant to pass only once it has
  // one.
  picked = [picture];
  await setMediaLayerSource('media_media');
  await runAddLayer('model-face', { fileName: 'chain.glb', data: await fetchBytes(modelUrl) });
  await runAddLayer('lut', { fileName: 'warm.cube', data: await fetchBytes(gradeUrl) });
  const { manifest, assets } = openProject();
  const contents = buildKelvraPackage(manifest, assets);
  // Checks the manifest as packaged, against the paths that the package really holds, and not the
  // project's own records.
  expect(validateExport(contents.manifest, contents.assets.keys()).issues).toEqual([]);
});
