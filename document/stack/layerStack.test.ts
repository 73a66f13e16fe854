/*
 * Pins down the rows that buildLayerStack makes from a manifest: their order, ids, titles,
 * subtitles, sources and issues. One large manifest, everything, feeds the order, source and title
 * tests, while smaller literals isolate single cases. stackOf lets loosely shaped objects into the
 * builder, and outline and issuesOf reduce its rows to strings, so a failure reads as a plain text
 * difference. Layer counts, pass sorting and id wording are checked by calling their helpers
 * directly.
 */
import { expect, test } from 'vitest';
import type { FilterManifest } from '../filterManifest';
import { defaultManifest } from '../manifest/defaultManifest';
import type { ProjectAsset } from '../projectRecord';
import { humanizeId } from './humanizeId';
import { layerCountLabel } from './layerCountLabel';
import { buildLayerStack } from './layerStack';
import { sortPassesByOrder } from './sortPassesByOrder';

/** Manifests from elsewhere are not bound to our types. */
function stackOf(manifest: object, assets?: readonly ProjectAsset[]) {
  // The cast checks nothing at run time, so malformed input reaches the builder as it is. Omitted
  // assets arrive as undefined, which makes the builder fall back to its empty list.
  return buildLayerStack(manifest as FilterManifest, assets);
}

/**
 * Keeps the order of the rows, so comparing the result with an array checks the stacking as well
 * as the wording.
 */
function outline(manifest: object) {
  return stackOf(manifest).map(({ id, subtitle }) => `${id} | ${subtitle}`);
}

/**
 * Gives undefined when no row has the id. A mistyped id therefore fails even where the expected
 * issue list is empty.
 */
function issuesOf(manifest: object, id: string) {
  const row = stackOf(manifest).find((candidate) => candidate.id === id);
  return row?.issues.map(({ level, message }) => `${level}: ${message}`);
}

/**
 * Several entries are there for their edge case. Group "later" holds shapes, so the text "lost"
 * inside it gets no row, while "constructor" is no group at all and leaves "free" at the top
 * level. Two passes share the id "hair" but only the first belongs to the hair effect, and the
 * track "gone" has no asset behind it.
 */
const everything = {
  type: 'game',
  game: { script: 'scripts/main.lua' },
  metadata: {
    studioGroups: { 'hud/1': { kind: 'text', name: ' HUD ' }, later: { kind: 'shapes' } },
    studioLayerNames: { 'pass:glow': ' Halo ', camera: '  ' },
    parameters: [{ name: 'score' }],
    liveFacePatches: { mode: 'modelAnchored' },
    handOcclusionRequired: true,
    faceMask: { textureFile: 'assets/tiger_stripes.png' },
    hair: { mode: 'shader', fragmentShader: 'void main() {}' },
    beauty: { enabled: false },
    faceReshape2d: { features: [{ strokes: [{}] }, { strokes: [] }, null] },
    backgroundSegmentation: { mode: 'replace', backgroundImage: 'assets/beach.png' },
  },
  assets: {
    beach: { type: 'texture', file: 'beach.png' },
    warm: { type: 'lut', file: 'assets/warm.png' },
    clip: { type: 'sequence', folder: 'clip' },
    hat: { type: 'model3d', file: 'assets/top_hat.glb', faceAnchor: { preset: 'foreheadLeft' } },
    crown: { type: 'model3d', file: 'assets/crown.glb', renderOrder: 2, enabled: false },
    boom: { type: 'audio', file: 'assets/boom.wav' },
    hiss: { type: 'audio' },
  },
  layers: [
    { id: 'title', type: 'text', text: 'Go', studioParent: 'hud/1' },
    { id: 'points', type: 'text', text: '$PARAM(score)', studioParent: 'hud/1' },
    { id: 'lost', type: 'text', studioParent: 'later' },
    { id: 'free', type: 'text', studioParent: 'constructor' },
    { id: 'frame', type: 'media', source: 'clip' },
    { id: 'sky', type: 'media', source: 'beach', stage: 'before3D', attachment: 'face' },
    { id: 'blush', texture: 'assets/blush.png', blendMode: 'multiply' },
    { id: 'liner', texture: 'liner.png', zOrder: 4 },
  ],
  chain: {
    passes: [
      { id: 'b', order: 1, shader: 's' },
      { id: 'a', order: 1, shader: 's', inputs: [{ type: 'asset', source: 'warm' }] },
      { id: 'hair', shader: 's' },
      { id: 'backdrop', shader: 's', inputs: [{ type: 'asset', source: 'beach' }] },
      { id: 'glow', shaderFile: 'shaders/glow.frag', after3D: true },
      { id: 'hair', shader: 's', after3D: true, inputs: [{ type: 'sequence', source: 'clip' }] },
    ],
  },
  lut: { texture: 'assets/old.png' },
  audio: { loop: true, tracks: ['boom', { asset: 'gone', autoplay: true }], track: 'boom' },
};

test('the stack runs from what is drawn last down to the camera', () => {
  // Within a stage the later drawn comes first. Text "points" follows "title" in the list and so
  // stands above it; passes a and b tie on order 1, a runs first by id, and b lands on top. Crown
  // with renderOrder 2 precedes hat, and liner with zOrder 4 precedes blush, which has none and
  // counts as 0.
  expect(outline(everything)).toEqual([
    'group:hud/1 | 2 text objects',
    'layer:points | Text · score · set by the script',
    'layer:title | Text · “Go”',
    'layer:free | Text · no words yet',
    'block:game | Sprites · main.lua',
    'layer:frame | Animated media · fixed in frame',
    'pass:hair | Video overlay · whole frame',
    'pass:glow | glow.frag · over everything',
    'meta:liveFacePatches | Camera regions · anchored to the model',
    'models | 2 objects',
    'asset:crown | Face-anchored · nose tip',
    'asset:hat | Pinned · forehead (left)',
    'meta:handSurface | Hand surface · depth only',
    'meta:faceMask | Face mask · painted',
    'meta:hair | Hair · shader',
    'layer:liner | Face artwork · liner.png',
    'layer:blush | Face artwork · blush.png · multiply',
    'meta:beauty | Skin, makeup, lenses, reshape',
    'meta:faceReshape2d | Face reshape · 1 feature',
    'layer:sky | Image · follows the face',
    'pass:b | Shader · on the camera picture',
    'pass:a | Colour · warm.png',
    'block:lut | Colour · old.png',
    'meta:backgroundSegmentation | Background · beach.png',
    'asset:boom | Audio · own track · loops',
    'asset:hiss | Audio · not in a track',
    'audio:gone | Audio · own track · autoplay',
    'camera | The picture underneath',
  ]);
});

test('rows say what they stand for', () => {
  // Indexed by id, which works only because ids are unique within one stack.
  const rows = new Map(stackOf(everything).map((row) => [row.id, row]));
  // Paths are JSON pointers, where a slash inside a key is written ~1: the key "hud/1" becomes
  // "hud~11". Members in "also" follow the stack, top first, hence /layers/1 before /layers/0.
  // Passes 2 and 3 appear here because the hair and background rows stand for them instead of rows
  // of their own.
  const sources = {
    'group:hud/1': {
      kind: 'block',
      path: '/metadata/studioGroups/hud~11',
      ref: 'hud/1',
      also: ['/layers/1', '/layers/0'],
    },
    'layer:points': { kind: 'layer', path: '/layers/1', ref: 'points' },
    models: { kind: 'block', path: '/assets', also: ['/assets/crown', '/assets/hat'] },
    'meta:handSurface': { kind: 'metadata', path: '/metadata/handOcclusionRequired' },
    'meta:hair': { kind: 'metadata', path: '/metadata/hair', also: ['/chain/passes/2'] },
    'meta:backgroundSegmentation': {
      kind: 'metadata',
      path: '/metadata/backgroundSegmentation',
      also: ['/chain/passes/3'],
    },
    'asset:boom': { kind: 'asset', path: '/assets/boom', ref: 'boom', also: ['/audio/tracks/0'] },
    'audio:gone': { kind: 'audioTrack', path: '/audio/tracks/1', ref: 'gone' },
  };
  for (const [id, source] of Object.entries(sources)) {
    // The id is passed as the message, so a failure inside the loop names its row. toEqual ignores
    // keys that are undefined, so a source may carry an undefined "also" and still match.
    expect(rows.get(id)?.source, id).toEqual(source);
  }
  // Covers where a title can come from: " HUD " and " Halo " are names from the metadata and get
  // trimmed, a name of blanks leaves the camera its default, and "tiger_stripes.png" is turned
  // into words.
  const titles = ['group:hud/1', 'pass:glow', 'camera', 'meta:handSurface', 'meta:faceMask'];
  expect(titles.map((id) => rows.get(id)?.title)).toEqual([
    'HUD',
    'Halo',
    'Camera',
    'Hand occluder',
    'Tiger stripes',
  ]);
  // Lists the whole set of disabled rows, so a row that is switched off by mistake fails here too.
  // Every row without an explicit enabled: false has to count as enabled.
  expect([...rows.values()].filter(({ enabled }) => !enabled).map(({ id }) => id)).toEqual([
    'asset:crown',
    'meta:beauty',
  ]);
  // The text sits in the group, so it carries the holder's id together with depth 1.
  expect(rows.get('layer:points')).toMatchObject({ parentId: 'group:hud/1', depth: 1 });
});

test('a model is called as the author called its file', () => {
  // Only the fields that the title lookup needs are filled in. originalPath equals the file of the
  // "hat" asset in the manifest, which ties the two together.
  const hat = { originalPath: 'assets/top_hat.glb', name: 'My hat.glb' } as ProjectAsset;
  const titleOf = (assets: readonly ProjectAsset[]) =>
    stackOf(everything, assets).find(({ id }) => id === 'asset:hat')?.title;
  // The name is shown untouched, with its extension. Without a project asset the title is made
  // from the manifest's file: "top_hat.glb" reads "Top hat".
  expect(titleOf([hat])).toBe('My hat.glb');
  expect(titleOf([])).toBe('Top hat');
  // The copy has the same originalPath, so the path alone can't tell the two apart. The
  // manifestKey does: the row of "hat" takes the name of the entry keyed "hat", not that of
  // "hat_2".
  const copy = { ...hat, name: 'My hat (2)', manifestKey: 'hat_2' };
  expect(titleOf([{ ...hat, manifestKey: 'hat' }, copy])).toBe('My hat.glb');
});

// Each case gives a label, a manifest, the id of the row to look at and its issues in the order
// they are reported. "GAME" in capitals still counts as a game and softens the error to a warning.
// "$PARAM(x)" counts as a reference only when it is the whole text. The source "toString" has to
// be reported missing although every plain object inherits a member of that name. A media layer
// without an id is called by its type and index, "media_0".
test.each<[string, object, string, string[]]>([
  [
    'an undeclared parameter',
    { layers: [{ id: 'a', type: 'text', text: '$PARAM(x)' }] },
    'layer:a',
    ['error: No parameter named x'],
  ],
  [
    'an undeclared parameter in a game',
    { type: 'GAME', layers: [{ id: 'a', type: 'text', text: '$PARAM(x)' }] },
    'layer:a',
    ['warning: Set by the script. Declare a parameter named x if your app should set it too.'],
  ],
  [
    'a reference behind other words',
    { layers: [{ id: 'a', type: 'text', text: 'at $PARAM(x)' }] },
    'layer:a',
    [],
  ],
  [
    'a pass without anything it needs',
    {
      chain: {
        passes: [
          {
            id: 'p',
            inputs: [
              { type: 'asset', source: 'toString' },
              { type: 'previous_pass', source: 'q' },
            ],
          },
        ],
      },
    },
    'pass:p',
    [
      'error: Input references a missing asset: toString',
      'error: Input references a missing pass: q',
      'error: No shader source',
    ],
  ],
  [
    'media without a source',
    { layers: [{ type: 'media' }] },
    'layer:media_0',
    ['error: No media source selected'],
  ],
  [
    'media with a lost source',
    { layers: [{ type: 'media', source: 'x' }] },
    'layer:media_0',
    ['error: No asset named x'],
  ],
  [
    'artwork outside a beauty effect',
    { layers: [{ id: 'a' }] },
    'layer:a',
    [
      'warning: Only a beauty_effect package draws an untyped layer; this one is inert.',
      'error: Artwork layer has no texture',
    ],
  ],
  [
    'a backdrop without a picture',
    { metadata: { backgroundSegmentation: { mode: 'replace' } } },
    'meta:backgroundSegmentation',
    ['error: Background mode replace names no asset'],
  ],
  [
    'a backdrop with a lost picture',
    { metadata: { backgroundSegmentation: { mode: 'replace', backgroundImage: 'x.png' } } },
    'meta:backgroundSegmentation',
    ['error: Background references a missing asset: x.png'],
  ],
])('issues of %s', (_, manifest, id, issues) => {
  // The comparison is exact, so an additional issue or another order fails as well.
  expect(issuesOf(manifest, id)).toEqual(issues);
});

test('ids stay unique, also beside a layer that is called like a repeat', () => {
  // Rows run from the last layer to the first. The last "a" keeps "layer:a" and the one before it
  // becomes "layer:a#1". The layer that is really called "a#1" then finds that id taken and
  // becomes "layer:a#1#1".
  const layers = ['a#1', 'a', 'a'].map((id) => ({ id, type: 'text' }));
  // Author names are looked up by the final id, so "Second" goes to the repeated "a" and not to
  // the layer whose own id is "a#1".
  const rows = stackOf({ layers, metadata: { studioLayerNames: { 'layer:a#1': 'Second' } } });
  expect(rows.map(({ id, title }) => [id, title])).toEqual([
    ['layer:a', 'A'],
    ['layer:a#1', 'Second'],
    ['layer:a#1#1', 'A#1'],
    ['camera', 'Camera'],
  ]);
});

test('an older beauty filter is one row over its top-level members', () => {
  // Neither setting needs a metadata block. faceReshape is written first here, yet skinSmoothing
  // leads the words and the path, because the order comes from the list of known settings and not
  // from the manifest. An empty object is enough for a setting to count as present.
  const [beauty] = stackOf({ type: 'beauty_effect', faceReshape: {}, skinSmoothing: 0.4 });
  expect(beauty).toMatchObject({
    id: 'block:beauty',
    subtitle: 'Beauty · skin, reshape',
    source: { kind: 'block', path: '/skinSmoothing', also: ['/faceReshape'] },
  });
});

test('an empty 3D layer shows while the author keeps one', () => {
  // Taking the first row also shows that the holder stands above the camera.
  const [models] = stackOf({ metadata: { modelLayer: true } });
  expect(models).toMatchObject({ subtitle: 'Nothing in this layer yet', childCount: 0 });
});

test('malformed members give rows or none, never a failure', () => {
  // Top-level members that the stack readers may look into. Each of them gets the same junk at
  // once.
  const members = [
    'metadata',
    'assets',
    'layers',
    'chain',
    'audio',
    'game',
    'lut',
    'parameters',
  ] as const;
  // Metadata blocks need a round of their own: when metadata itself is junk, the readers never get
  // as far as the blocks inside it.
  const blocks = ['hair', 'faceMask', 'backgroundSegmentation', 'studioGroups', 'faceReshape2d'];
  // Covers null, each primitive kind, a list with mixed entries and an object whose members are
  // malformed in turn.
  for (const junk of [null, 7, 'text', true, [null, 3, [], {}], { a: null, passes: [null, 'x'] }]) {
    const manifest = Object.fromEntries(members.map((name) => [name, junk]));
    const metadata = Object.fromEntries(blocks.map((name) => [name, junk]));
    // A reader that throws fails the test by itself. Finding the camera at the end shows that the
    // pipeline ran through to its last stage.
    expect(stackOf(manifest).at(-1)?.id).toBe('camera');
    expect(stackOf({ ...manifest, metadata }).at(-1)?.id).toBe('camera');
  }
  // A null entry still counts as an item: it gets a row with default words and an id made from its
  // index, so the numbering of its neighbours stays true.
  expect(outline({ layers: [null], chain: { passes: [null] } })).toEqual([
    'layer:layer_0 | Face artwork · no texture',
    'pass:pass_0 | Shader · on the camera picture',
    'camera | The picture underneath',
  ]);
});

test('a background pass without an id does not draw others into the background row', () => {
  // Matches the background picture, which makes the first pass the one that draws the background.
  const inputs = [{ type: 'asset', source: 'sky' }];
  // Passes are claimed for the background by id. If the missing id of the first pass were
  // remembered as undefined, the second pass, which has no id either, would match it and vanish
  // from the stack.
  const [first, second, background] = stackOf({
    metadata: { backgroundSegmentation: { mode: 'replace', backgroundImage: 'sky' } },
    assets: { sky: { type: 'image', file: 'sky.png' } },
    chain: { passes: [{ shader: 's', inputs }, { shader: 's' }] },
  });
  // Both passes keep rows of their own, the later one on top. The number is the index in the
  // manifest, not the place in the stack.
  expect([first?.id, second?.id]).toEqual(['pass:pass_1', 'pass:pass_0']);
  expect(background?.source.also).toBeUndefined();
});

test('counts read as a label', () => {
  // An empty manifest still counts one layer, in the singular. A category, when given, goes in
  // front of the count.
  expect(layerCountLabel({ manifest: {} })).toBe('1 layer');
  expect(layerCountLabel({ manifest: defaultManifest, categoryLabel: 'Colour' })).toBe(
    'Colour · 2 layers',
  );
});

test('passes run by order, then id, then place', () => {
  // A missing or non-numeric order counts as 0, so only z with -1 runs ahead. The null entry has
  // no id and sorts before "a", the two passes called "a" keep their list order, and b comes last:
  // indexes 3, 4, 1, 2, 0.
  const passes = [{ id: 'b' }, { id: 'a', order: 'x' }, { id: 'a' }, { id: 'z', order: -1 }, null];
  const manifest = { chain: { passes } } as unknown as FilterManifest;
  expect(sortPassesByOrder(manifest).map(({ index }) => index)).toEqual([3, 4, 1, 2, 0]);
});

// Underscores, hyphens and a capital after a small letter split words, and digits stand alone
// after a hyphen. Only the first letter is raised; "Layer" keeps the capital it had. An id with
// nothing but separators comes back unchanged, so a title is never blank.
test.each([
  ['face_maskLayer-2', 'Face mask Layer 2'],
  ['  scoreText__', 'Score Text'],
  ['--', '--'],
])('"%s" reads "%s"', (id, title) => {
  expect(humanizeId(id)).toBe(title);
});

test('a model on a hand says where it is worn', () => {
  // Builds a manifest with a single model, so that only the anchor differs between the two checks.
  const worn = (handAnchor: object) => ({ assets: { ring: { type: 'model3d', handAnchor } } });
  // The landmark pair decides the wording: 13 and 14 name a finger and a joint. An anchor without
  // landmarks falls back to the general words below.
  expect(outline(worn({ startLandmark: 13, endLandmark: 14 }))).toContain(
    'asset:ring | Pinned · ring finger · middle joint',
  );
  expect(outline(worn({}))).toContain('asset:ring | Hand-anchored');
});
