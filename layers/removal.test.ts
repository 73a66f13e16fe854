/*
 * Checks removal from the row to the finished manifest, with the real stack, plan and clean-up
 * rather than mocks. Most tests go through one helper that finds a row by id, plans its removal,
 * applies the plan and builds the stack anew, so they can also see which rows are left. They share
 * a manifest in which several things name the same file. Others bring a small manifest of their
 * own, and the cut-out test runs through the project store.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../document/filterManifest';
import { layerBlockList } from '../document/manifest/layerBlocks';
import { deleteAtPointer, getAtPointer, setAtPointer } from '../document/manifest/pointer';
import { detectPackageType } from '../document/package/packageType';
import type { ProjectAsset, ProjectAssetType, ProjectRecord } from '../document/projectRecord';
import { buildLayerStack } from '../document/stack/layerStack';
import { useProjectStore } from '../document/store/projectStore';
import { planLayerRemoval } from './planLayerRemoval';
import { sortPointersForDeletion } from './removalPointers';
import { setVisibility } from './visibility';
import { withoutLayer } from './withoutLayer';

/**
 * The id is the path, so the expected file ids below read as paths.
 */
function file(path: string, type: ProjectAssetType, manifestKey?: string): ProjectAsset {
  const name = path.slice(path.lastIndexOf('/') + 1);
  return { id: path, type, name, originalPath: path, manifestKey, metadata: {} };
}

/**
 * The tables, the shaders and the hat carry no manifest key and have to be found by path. The
 * others can be found by their key.
 */
const assets = [
  file('assets/glow.png', 'texture', 'glow'),
  file('shaders/glow.frag', 'shader'),
  file('shaders/shared.frag', 'shader'),
  file('shaders/hair.frag', 'shader'),
  file('assets/warm.png', 'lut'),
  file('assets/cold.png', 'lut'),
  file('assets/hat.glb', 'model'),
  file('assets/crown.glb', 'model', 'crown'),
  file('assets/boom.wav', 'audio', 'boom'),
];

const lutInput = (source: string) => ({ type: 'asset', uniformName: 'table', source });

/**
 * Built around shared use: hat and tallHat lead to one model, passes one and two to one shader,
 * and the cold table serves both a pass and the background. The hair shader is named by its full
 * path twice and by its bare name once.
 */
const manifest = {
  type: 'effect',
  metadata: {
    modelLayer: true,
    handTrackingRequired: true,
    handUVRequired: true,
    handSurface: { enabled: true },
    hair: { mode: 'shader', fragmentShaderFile: 'shaders/hair.frag' },
    hairSegmentationRequired: true,
    backgroundSegmentation: { mode: 'custom', customShader: 'x', lutAsset: 'assets/cold.png' },
    backgroundSegmentationRequired: true,
    studioGroups: { hud: { kind: 'text', name: 'HUD' } },
    studioLayerNames: { 'layer:text_2': 'Old title', 'pass:glow': 'Halo' },
  },
  assets: {
    glow: { type: 'texture', file: 'assets/glow.png' },
    warm: { type: 'lut', file: 'assets/warm.png' },
    cold: { type: 'lut', file: 'assets/cold.png' },
    hat: { type: 'model3d', file: 'assets/hat.glb' },
    tallHat: { type: 'model3d', file: 'assets/hat.glb' },
    crown: { type: 'model3d', file: 'assets/crown.glb' },
    boom: { type: 'audio', file: 'assets/boom.wav' },
  },
  layers: [
    { id: 'text_1', type: 'text', studioParent: 'hud' },
    { id: 'free', type: 'text' },
    { id: 'text_2', type: 'text', studioParent: 'hud' },
  ],
  chain: {
    passes: [
      { id: 'background_segmentation', shader: 's' },
      { id: 'hair', shaderFile: 'shaders/hair.frag' },
      {
        id: 'glow',
        shaderFile: 'shaders/glow.frag',
        inputs: [lutInput('warm'), lutInput('cold')],
      },
      { id: 'one', shaderFile: 'shaders/shared.frag' },
      { id: 'two', shaderFile: 'shaders/shared.frag' },
      { id: 'tinted', shaderFile: 'hair.frag', after3D: true },
    ],
  },
  audio: {
    tracks: ['other', { asset: 'boom' }, 'boom'],
    triggers: [{ asset: 'boom' }, { asset: 'other' }],
    track: 'boom',
  },
} as unknown as FilterManifest;

/**
 * The files are always the shared list, even for a manifest that names none of them. An id without
 * a row makes the test fail with an error in the planning.
 */
function remove(id: string, from = manifest) {
  const row = buildLayerStack(from, assets).find((candidate) => candidate.id === id)!;
  const plan = planLayerRemoval(row, from, assets);
  const after = withoutLayer({ manifest: from, assets }, plan);
  // The rows come from the manifest and files after removal, so a leftover flag or pass that still
  // makes a row shows up here.
  return {
    lines: plan.alsoRemoves,
    files: plan.assetIds,
    manifest: after.manifest,
    rows: buildLayerStack(after.manifest, after.assets).map((left) => left.id),
  };
}

test('a pass takes the files along that nothing else uses', () => {
  const glow = remove('pass:glow');
  expect(glow.lines).toEqual(['glow.frag', 'warm (its colour table)']);
  expect(glow.files).toEqual(['shaders/glow.frag', 'assets/warm.png']);
  // The cold table stays because the background names it by its path. The glow texture stays too:
  // it shares only its name with the pass.
  expect(Object.keys(glow.manifest.assets!)).toEqual(
    Object.keys(manifest.assets!).filter((key) => key !== 'warm'),
  );
  // The name given to the removed pass goes, and the one for a text layer is kept.
  expect(glow.manifest.metadata?.studioLayerNames).toEqual({ 'layer:text_2': 'Old title' });
  // The shader of the first is also used by pass two. The second names the hair shader, which the
  // hair block and its pass still need.
  for (const id of ['pass:one', 'pass:tinted']) {
    expect(remove(id)).toMatchObject({ lines: [], files: [] });
  }
});

test('the 3D model layer takes its models only', () => {
  const { lines, files, manifest: left, rows } = remove('models');
  expect(lines).toEqual(['3 files: hat, tallHat, crown']);
  // Three entries but two files, since hat and tallHat share one.
  expect(files).toEqual(['assets/hat.glb', 'assets/crown.glb']);
  expect(Object.keys(left.assets!)).toEqual(['glow', 'warm', 'cold', 'boom']);
  expect(rows).not.toContain('models');
});

test('a file stays while another entry names it', () => {
  const { files, manifest: left } = remove('asset:hat');
  expect(files).toEqual([]);
  expect(left.assets).toHaveProperty('tallHat');
  // Starts from the result of the first removal, where tallHat is the last entry to name the file.
  expect(remove('asset:tallHat', left).files).toEqual(['assets/hat.glb']);
});

test('a model goes with its file, though a picture in use bears its name', () => {
  const party = {
    metadata: { backgroundSegmentation: { mode: 'replace', backgroundImage: 'party' } },
    assets: {
      party: { type: 'texture', file: 'assets/party.png' },
      party_2: { type: 'model3d', file: 'party.glb' },
    },
  } as unknown as FilterManifest;
  // The background's “party” fits the names of both files. It must count as a use of the picture
  // and not of the model.
  const files = [
    file('assets/party.png', 'texture', 'party'),
    file('assets/party.glb', 'model', 'party_2'),
  ];
  const removed = (from: FilterManifest) => {
    const row = buildLayerStack(from, files).find(({ id }) => id === 'asset:party_2')!;
    return planLayerRemoval(row, from, files).assetIds;
  };
  expect(removed(party)).toEqual(['assets/party.glb']);
  // The picture itself may be gone.
  expect(removed(deleteAtPointer(party, '/assets/party'))).toEqual(['assets/party.glb']);
});

test('a sound goes from all that plays it', () => {
  const { files, manifest: left, rows } = remove('asset:boom');
  expect(files).toEqual(['assets/boom.wav']);
  // A sound can be named as a plain text, in an object or as the single track. All three forms of
  // “boom” go, and the entries for the other sound stay. The two tracks sit at indices 1 and 2, so
  // the order of deletion matters too.
  expect(left.audio).toEqual({ tracks: ['other'], triggers: [{ asset: 'other' }] });
  // A sound that is played has a row even without an entry among the assets.
  expect(rows).toContain('audio:other');
});

test('blocks go with their flags and passes, so that the row is gone', () => {
  const hair = remove('meta:hair');
  expect(hair.lines).toEqual(['1 generated shader pass']);
  // Switched off rather than absent, unlike the background's flag further down.
  expect(hair.manifest.metadata).toMatchObject({ hairSegmentationRequired: false });
  expect(hair.rows).not.toContain('pass:hair');
  expect(remove('meta:handSurface').rows).not.toContain('meta:handSurface');
  // The block names its shader in another field than a pass does, and the file has to be found all
  // the same.
  const shaded = { metadata: { faceMask: { fragmentShaderFile: 'shaders/glow.frag' } } };
  expect(remove('meta:faceMask', shaded).files).toEqual(['shaders/glow.frag']);
  // This block has content in two places, one of them outside the metadata. A row other than the
  // camera would mean that one was left behind.
  const beauty = { metadata: { beauty: {} }, skinSmoothing: {} } as unknown as FilterManifest;
  expect(remove('meta:beauty', beauty).rows).toEqual(['camera']);
  const backdrop = remove('meta:backgroundSegmentation');
  expect(backdrop.lines).toEqual(['1 generated shader pass']);
  expect(backdrop.manifest.metadata).not.toHaveProperty('backgroundSegmentationRequired');
});

// Runs over the list itself, so a block added there is covered without a new test.
test.each(layerBlockList)('$title has a row, and goes with all that asks for it', (block) => {
  const content = { features: [{ strokes: [{}] }] };
  // Starts from an empty manifest and sets the block's content and each of its flags, so that
  // nothing else can account for the row.
  const filter = [block.pointer, ...block.flags].reduce<FilterManifest>(
    (made, place) => setAtPointer(made, place, place === block.pointer ? content : true),
    {},
  );
  expect(buildLayerStack(filter).map(({ id }) => id)).toEqual([block.row, 'camera']);
  const left = remove(block.row, filter);
  expect(left.rows).toEqual(['camera']);
  // The type is overwritten so that a leftover one can't decide the answer. What remains in the
  // manifest has to pass for a plain filter.
  expect(detectPackageType({ ...left.manifest, type: 'filter' })).toBe('filter');
});

test('a face mask takes its paint and the texture built from it along, but no imported artwork', () => {
  const built = file('assets/facemask_composite.png', 'texture');
  const masked = {
    metadata: { faceMask: { textureFile: built.originalPath } },
    assets: { facemask_composite: { type: 'texture', file: built.originalPath } },
  } as unknown as FilterManifest;
  const project = { manifest: masked, assets: [...assets, built], faceMaskDoc: { layers: [] } };
  const removeRow = (id: string, from = project) => {
    const row = buildLayerStack(from.manifest, from.assets).find((found) => found.id === id)!;
    return withoutLayer(from, planLayerRemoval(row, from.manifest, from.assets));
  };
  const left = removeRow('meta:faceMask');
  // The files are back to the shared list, so only the built texture went. The paint document goes
  // with it.
  expect(left).toMatchObject({ manifest: { assets: {} }, assets, faceMaskDoc: undefined });

  // A second block shows the same texture. Removing that block must leave the paint untouched, and
  // removing the mask must leave the texture's file.
  const handSurface = { textureFile: built.originalPath };
  const shared = setAtPointer(masked, '/metadata/handSurface', handSurface);
  const both = { ...project, manifest: shared };
  expect(removeRow('meta:handSurface', both).faceMaskDoc).toBe(project.faceMaskDoc);
  expect(removeRow('meta:faceMask', both).assets).toContain(built);
});

test('a game that is removed leaves no type that would still run its script', () => {
  const game = { type: 'game', game: {} } as unknown as FilterManifest;
  // Taking out the game block alone would leave the type “game” in place, so the type has to
  // change along with it.
  expect(remove('block:game', game).manifest).toEqual({ type: 'effect', metadata: {} });
});

test.each([
  ['meta:backgroundSegmentation', 'backgroundSegmentationRequired', 'personMask'],
  ['meta:hair', 'hairSegmentationRequired', 'hairMatte'],
] as const)('%s leaves its cut-out to the shaders that read it', (id, flag, name) => {
  const { setState, getState } = useProjectStore;
  const reader = file('shaders/glow.frag', 'shader');
  // The shader needs real bytes here, because its text is what tells that the cut-out is still
  // read.
  const data = new TextEncoder().encode(`void main() { ${name}(p); }`);
  const project = { manifest, assets: [{ ...reader, data }] } as unknown as ProjectRecord;
  // Looks the row up in the store each time, since every step replaces the manifest.
  const rowOf = (row: string) =>
    buildLayerStack(getState().project!.manifest).find((candidate) => candidate.id === row)!;
  const removeRow = (row: string) => {
    const { manifest: from, assets: files } = getState().project!;
    const plan = planLayerRemoval(rowOf(row), from, files);
    getState().updateContents(withoutLayer({ manifest: from, assets: files }, plan));
  };
  const isCutOut = () => getState().project!.manifest.metadata?.[flag];

  setState({ project });
  // Hiding comes first, then removal. Neither may switch the cut-out off while the glow shader
  // reads it.
  getState().updateContents(setVisibility(rowOf(id), project, false));
  expect(isCutOut()).toBe(true);
  removeRow(id);
  expect(isCutOut()).toBe(true);
  // With the pass goes the last shader that reads the cut-out, and only now may the flag turn
  // false.
  removeRow('pass:glow');
  expect(isCutOut()).toBe(false);
});

test('a text group goes with its texts and their names', () => {
  const { lines, manifest: left } = remove('group:hud');
  expect(lines).toEqual(['2 text layers: text_1, text_2']);
  // The group's texts sit at indices 0 and 2 with a free one between them. Deleting index 0 first
  // would move the free text to 0 and the second one to 1, and index 2 would then miss.
  expect(left.layers).toEqual([{ id: 'free', type: 'text' }]);
  expect(left.metadata?.studioLayerNames).toEqual({ 'pass:glow': 'Halo' });
});

test('the last pass leaves a chain that passes the picture through', () => {
  const single = { chain: { passes: [{ id: 'only', shader: 's' }] } } as FilterManifest;
  const left = remove('pass:only', single).manifest;
  // The chain is refilled rather than left empty, and the pass put there is the one that the plan
  // then refuses to remove.
  expect(left.chain?.passes).toMatchObject([{ id: 'passthrough' }]);
  const row = buildLayerStack(left).find(({ id }) => id === 'pass:passthrough')!;
  expect(planLayerRemoval(row, left, []).blocked).toContain('at least one pass');
});

test('the camera stays', () => {
  // The camera is the last row of the stack.
  const camera = buildLayerStack(manifest).at(-1)!;
  expect(planLayerRemoval(camera, manifest, assets)).toMatchObject({
    blocked: expect.stringContaining('nothing to remove'),
    pointers: [],
  });
});

test('no deletion shifts the target of a later one', () => {
  // Has a duplicate, a place inside another one, and indices that sort differently as text: “9”
  // comes after “10” there, but 10 has to go before 9.
  const pointers = ['/a/2', '/a/10', '/a/2/b', '/a/9', '/a/10', '/c'];
  expect(sortPointersForDeletion(pointers)).toEqual(['/c', '/a/10', '/a/9', '/a/2/b', '/a/2']);
  // Each value equals its index, so the result shows directly which places were hit: 2, 9 and 10
  // are missing and 11 is still there.
  const list = { a: Array.from({ length: 12 }, (_, index) => index), c: 1 };
  const left = sortPointersForDeletion(['/a/2', '/a/10', '/a/9']).reduce(deleteAtPointer, list);
  expect(getAtPointer(left, '/a')).toEqual([0, 1, 3, 4, 5, 6, 7, 8, 11]);
});

test('what is left keeps its name, though ids count the layers before it', () => {
  const unnamed = {
    metadata: { studioLayerNames: { 'layer:layer_0': 'First', 'layer:layer_2': 'Third' } },
    layers: ['a', 'b', 'c'].map((text) => ({ type: 'text', text })),
  } as unknown as FilterManifest;
  // The layers have no ids and are known by position. Once the first is gone, the third moves from
  // 2 to 1, and its name has to move with it.
  const { studioLayerNames } = remove('layer:layer_0', unnamed).manifest.metadata!;
  expect(studioLayerNames).toEqual({ 'layer:layer_1': 'Third' });
});

test('the triggers of a removed layer go, unless something else reacts to them', () => {
  const layer = (id: string, ...names: string[]) => ({
    id,
    type: 'media',
    triggers: names.map((when) => ({ when })),
  });
  const reacting = {
    triggers: { wink: {}, smile: {}, forTheScript: {} },
    layers: [layer('one', 'wink', 'smile'), layer('two', 'smile')],
  } as unknown as FilterManifest;
  const left = remove('layer:one', reacting).manifest;
  // Only the removed layer reacted to the wink, so that goes. The smile still has the second
  // layer, and the last trigger was never the removed layer's, so it is no leftover of this
  // removal.
  expect(left.triggers).toEqual({ smile: {}, forTheScript: {} });
});
