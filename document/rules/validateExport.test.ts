/*
 * Runs validateExport on small manifests and compares what it reports, mostly as short strings of
 * severity, code and pointer. The tables give each case a piece of manifest, the package's paths
 * and the full expected list, so an extra finding or a changed order fails just as a missing one
 * does. Shared basics keep the name rule quiet, which leaves the findings of the member under
 * test. The last test swaps the members of one broad manifest for malformed values and asks only
 * that nothing throws.
 */
import { describe, expect, test } from 'vitest';
import type { ExportIssue } from '../exportIssue';
import type { FilterManifest } from '../filterManifest';
import { defaultManifest } from '../manifest/defaultManifest';
import { joinPointer, setAtPointer } from '../manifest/pointer';
import { buildKelvraPackage } from '../package/buildPackage';
import { validateExport } from './validateExport';

/**
 * Without a name every case would also report manifest.name.missing.
 */
const basics = { schemaVersion: '2.1', name: 'test' };

function issuesOf(manifest: object, paths: readonly string[] = []): readonly ExportIssue[] {
  // The case is spread last, so it can override the basics, as the ordering test does with an
  // empty name. The cast lets members of the wrong type through.
  return validateExport({ ...basics, ...manifest } as FilterManifest, paths).issues;
}

/** Each finding as "code pointer", warnings with a leading "~". */
function findings(manifest: object, paths: readonly string[] = []): string[] {
  // Message texts are left out, so rewording one does not touch the tables. Tests that care about
  // wording read the issues themselves.
  return issuesOf(manifest, paths).map(
    ({ severity, code, locator }) =>
      `${severity === 'warning' ? '~' : ''}${code} ${locator.pointer}`,
  );
}

/**
 * The paths are what the package holds, not what the manifest names. The expected list follows the
 * order of the output: blockers first, then warnings.
 */
type Cases = readonly (readonly [
  name: string,
  manifest: object,
  paths: readonly string[],
  expected: readonly string[],
])[];

/**
 * Both ends are included: 1 to 3 gives three paths, from frame000001.png to frame000003.png.
 * Starting at 0 gives the zero-based naming.
 */
const frames = (folder: string, from: number, to: number) =>
  Array.from(
    { length: to - from + 1 },
    (_, i) => `assets/${folder}/frame${String(from + i).padStart(6, '0')}.png`,
  );

test('a new project, once built, ships without findings', () => {
  // The manifest is checked as the build returns it, together with the paths that the same build
  // produced, so the two must agree with each other.
  const { manifest, assets } = buildKelvraPackage(defaultManifest, []);
  expect(validateExport(manifest, assets.keys())).toEqual({
    ok: true,
    blockers: [],
    warnings: [],
    issues: [],
  });
});

// None of these values is a usable manifest, so the result is a single blocker at the root pointer
// instead of findings for its members.
test.each([null, undefined, 'text', []])('without a manifest there is one blocker: %j', (value) => {
  const result = validateExport(value as unknown as FilterManifest, []);
  expect(result.ok).toBe(false);
  // Equal lists mean that there are no warnings beside the blocker.
  expect(result.issues).toEqual(result.blockers);
  expect(result.issues).toMatchObject([
    { code: 'manifest.name.missing', locator: { target: 'manifest', pointer: '' } },
  ]);
});

test('blockers come first, each group in the order of the rules', () => {
  // The asset listed first is optional, so its missing file is only a warning and must come out
  // last. Its key holds both characters that a JSON pointer has to escape.
  const manifest = {
    name: '',
    chain: { passes: [] },
    assets: {
      'a/b~c': { file: 'gone.png', required: false },
      model: { type: 'MODEL3D', file: 'x.glb', position: [1, 2] },
    },
    game: {},
  };
  // In the pointer "~" becomes "~0" and "/" becomes "~1", so "a/b~c" reads "a~1b~0c". The model's
  // file gives no finding because "x.glb" is found under "assets/"; the empty game is held to the
  // default script.
  expect(findings(manifest, ['assets/x.glb'])).toEqual([
    'manifest.name.missing /name',
    'chain.empty /chain/passes',
    'asset.position.invalid /assets/model/position',
    'ref.file.unresolved /game/script',
    '~ref.file.unresolved /assets/a~1b~0c/file',
  ]);
});

describe('asset entries', () => {
  const file = '/assets/a/file';
  // The scan by file name needs a folder in the path: "a.png" does not find "x/a.png", but
  // "sub/a.png" finds "assets/a.png" and earns a warning. An entry without a type is checked as an
  // image, whereas a null type is reported as unknown and gets no format finding.
  const cases: Cases = [
    ['leading slash', { file: '/assets/a.png' }, ['assets/a.png'], []],
    ['no assets folder', { file: 'a.png' }, ['assets/a.png'], []],
    ['bare name elsewhere', { file: 'a.png' }, ['x/a.png'], [`ref.file.unresolved ${file}`]],
    ['name only', { file: 'sub/a.png' }, ['assets/a.png'], [`~ref.file.basenameOnly ${file}`]],
    [
      'unknown type, file still checked',
      { type: 'video', file: 'a.mp4' },
      [],
      ['asset.type.unknown /assets/a/type', `ref.file.unresolved ${file}`],
    ],
    ['null type', { type: null, file: 'a' }, ['a'], ['asset.type.unknown /assets/a/type']],
    ['untyped webp', { file: 'a.webp' }, ['a.webp'], [`format.image.webp ${file}`]],
    ['no extension', { file: 'a' }, ['a'], [`format.image.unsupported ${file}`]],
    ['cube table', { type: 'lut', file: 'a.cube' }, ['a.cube'], []],
    ['webp table', { type: 'lut', file: 'a.webp' }, ['a.webp'], [`format.image.webp ${file}`]],
    ['woff', { type: 'font', file: 'a.woff' }, ['a.woff'], []],
    ['woff2', { type: 'font', file: 'a.woff2' }, ['a.woff2'], [`format.font.woff2 ${file}`]],
    ['ogg', { type: 'music', file: 'a.ogg' }, ['a.ogg'], [`format.audio.unsupported ${file}`]],
    ['vrm', { type: 'glb', file: 'a.vrm' }, ['a.vrm'], [`~format.model.vrm ${file}`]],
    [
      'gltf',
      { type: 'gltf', file: 'a.gltf' },
      ['a.gltf'],
      [`~format.model.gltfUnverifiable ${file}`],
    ],
    [
      'gltf beside a buffer',
      { type: 'gltf', file: 'a.gltf' },
      ['a.gltf', 'x/y.BIN'],
      [`format.model.externalBuffer ${file}`],
    ],
    ['no file', { type: 'model', position: [] }, [], [`asset.path.missing ${file}`]],
    ['no folder', { type: 'sequence', frameCount: 1 }, [], ['asset.path.missing /assets/a/folder']],
  ];
  // In the gltf rows, a buffer in another folder and with an upper-case extension is enough to
  // turn the warning into a blocker. In the row without a file, the empty position list draws no
  // finding of its own.
  test.each(cases)('%s', (_name, entry, paths, expected) => {
    expect(findings({ assets: { a: entry } }, paths)).toEqual(expected);
  });

  test('the warning of bare names can be switched off', () => {
    const manifest = { ...basics, assets: { a: { file: 'sub/a.png' } } };
    // The file is still found by its name alone; the option silences the warning and does not
    // change the lookup. The call goes to validateExport directly because issuesOf takes no
    // options.
    const options = { reportFragileResolution: false };
    expect(validateExport(manifest, ['assets/a.png'], options).issues).toEqual([]);
  });

  test('the format check names the file that loads', () => {
    // "/pic.xyz" is not a package path. Its slash is stripped, "assets/" is put in front, and that
    // file is the one found.
    const [issue] = issuesOf({ assets: { a: { file: '/pic.xyz' } } }, ['assets/pic.xyz']);
    // Compares the whole message, so any change to its wording has to be made here too.
    expect(issue?.message).toBe(
      'Asset "a" is a .xyz, which stb_image cannot decode, so the texture is NULL and the whole filter fails to load. Use .png or .jpg.',
    );
    // The locator carries the path that was found, not the one written in the manifest.
    expect(issue?.locator.file).toBe('assets/pic.xyz');
  });
});

describe('sequences', () => {
  const count = '/assets/a/frameCount';
  // Files 0 to 2 serve indexes 0, 1 and 2, so zero-based naming is complete for a count of 3.
  // Frames in folder "t" also satisfy a sequence whose own folder is empty. In the last row the
  // .jpg alone causes the warning; the .png in the subfolder does not.
  const cases: Cases = [
    ['complete', { frameCount: 3 }, frames('s', 1, 3), []],
    ['zero-based', { frameCount: 3 }, frames('s', 0, 2), []],
    ['frames in another folder', { frameCount: 3 }, frames('t', 1, 3), []],
    ['too many', { frameCount: 2 }, frames('s', 1, 3), [`~sequence.frame.unused ${count}`]],
    ['last repeats', { frameCount: 4 }, frames('s', 1, 3), [`~sequence.frame.unused ${count}`]],
    ['no count', {}, frames('s', 1, 3), [`sequence.frameCount.invalid ${count}`]],
    [
      'other files',
      { frameCount: 1 },
      [...frames('s', 1, 1), 'assets/s/a.jpg', 'assets/s/deep/frame000002.png'],
      ['~sequence.frame.notPng /assets/a/folder'],
    ],
  ];
  test.each(cases)('%s', (_name, entry, paths, expected) => {
    // The folder ends in a slash here and has none in the next test, so both spellings are
    // covered.
    const assets = { a: { type: 'sequence', folder: 's/', ...entry } };
    expect(findings({ assets }, paths)).toEqual(expected);
  });

  // Each row holds the declared count, the paths, how many indexes are found and the first missing
  // name. Files 1 to 3 serve indexes 0 to 3, hence 4 found and frame 5 missing. Files 1 and 4
  // serve 0, 1, 3 and 4: three lie below the count of 4, and the gap at index 2 is frame 3.
  test.each([
    [5, frames('s', 1, 3), 4, 'frame000005.png'],
    [4, [...frames('s', 1, 1), ...frames('s', 4, 4)], 3, 'frame000003.png'],
    // An absurd count must not be walked frame by frame.
    [1e15, frames('s', 1, 3), 4, 'frame000005.png'],
  ])(
    '%d declared: says how many are there and which is missing',
    (frameCount, paths, present, first) => {
      const assets = { a: { type: 'sequence', folder: 's', frameCount } };
      // The first issue is the one to read because blockers precede warnings.
      expect(issuesOf({ assets }, paths)[0]?.message).toContain(
        `declares ${frameCount} frames but only ${present} are in the package (first missing: ${first} in "s")`,
      );
    },
  );
});

describe('face mask and hand surface', () => {
  // One still picture and one sequence, since the rules below treat the two kinds differently.
  const assets = {
    art: { file: 'mask.png' },
    clip: { type: 'sequence', folder: 'clip', frameCount: 1 },
  };
  const paths = ['assets/mask.png', ...frames('clip', 1, 1)];
  // The source is the file's package path, not the asset's key. The case with too many inputs
  // shows that this form is accepted.
  const input = { type: 'asset', source: 'assets/mask.png' };
  const mask = '/metadata/faceMask';
  const hand = '/metadata/handSurface';
  // A still picture is named by its path and a sequence by its key: "assets/mask.png" and "clip"
  // pass, "art" does not. The face mask's blend mode is checked even while the mask is not
  // enabled, and its spelling is lenient; the hand's is exact. A hand surface counts as on unless
  // it says otherwise, and switching it off silences its checks. Shader paths get no "assets/"
  // prefix, so "m.frag" misses "assets/m.frag".
  const cases: Cases = [
    ['spelling of blend modes', { faceMask: { blendMode: 'Soft_Light' } }, [], []],
    [
      'off, bad mode',
      { faceMask: { blendMode: 'ink' } },
      [],
      [`enum.blendMode.unknown ${mask}/blendMode`],
    ],
    [
      'no artwork',
      { faceMask: { enabled: true } },
      [],
      [`faceMask.texture.missing ${mask}/textureFile`],
    ],
    ['shader mode', { faceMask: { enabled: true, shaderMode: 'shader' } }, [], []],
    ['artwork', { faceMask: { enabled: true, textureFile: 'assets/mask.png' } }, [], []],
    ['animated artwork', { faceMask: { enabled: true, textureFile: 'clip' } }, [], []],
    [
      'undeclared artwork',
      { faceMask: { enabled: true, textureFile: 'art' } },
      [],
      [`ref.asset.unknown ${mask}/textureFile`],
    ],
    [
      'too many inputs, old contract',
      { faceMask: { inputs: [input, input, input, input, { type: 'video' }] } },
      [],
      [
        `faceMask.contract.version ${mask}/contractVersion`,
        `faceMask.input.limit ${mask}/inputs`,
        `pass.input.type.unknown ${mask}/inputs/4/type`,
      ],
    ],
    [
      'inputs of the wrong kind',
      {
        faceMask: {
          contractVersion: 3,
          inputs: [{ type: 'sequence', source: 'mask.png' }, { type: 'asset' }],
        },
      },
      [],
      [`ref.asset.unknown ${mask}/inputs/0/source`, `ref.asset.unknown ${mask}/inputs/1/source`],
    ],
    [
      'shader paths are exact',
      { faceMask: { fragmentShaderFile: 'm.frag' } },
      ['assets/m.frag'],
      [`ref.file.unresolved ${mask}/fragmentShaderFile`],
    ],
    [
      'hand modes are exact',
      { handSurface: { blendMode: 'Multiply' } },
      [],
      [`enum.blendMode.unknown ${hand}/blendMode`],
    ],
    [
      'hand with a sequence',
      { handSurface: { textureFile: 'clip' } },
      [],
      [`ref.asset.unknown ${hand}/textureFile`],
    ],
    ['hand off', { handSurface: { enabled: false, textureFile: 'clip' } }, [], []],
  ];
  test.each(cases)('%s', (_name, metadata, more, expected) => {
    // The artwork and the single clip frame are in the package for each case, so only the case's
    // own member can be at fault.
    expect(findings({ assets, metadata }, [...paths, ...more])).toEqual(expected);
  });
});

describe('chain passes', () => {
  // The uniform "glow" is a float in the manifest that the table's cases share. Whether a pass may
  // use it depends on its place in the chain.
  const trigger = { binding: 'smile', uniform: 'glow' };
  const undeclared = 'trigger.uniform.undeclared /chain/passes';
  // Shader text in the pass, or in the shader block under the pass's id or file name, makes a
  // missing shader file harmless. A trigger bound to "None" is ignored, but an empty one lacks its
  // uniform. For texture units the first input keeps unit 1 and each later one is reported, even
  // if its type is unknown or absent. " Video " passes despite its case and spaces.
  const cases: Cases = [
    ['inline text', { passes: [{ shader: 'x', shaderFile: 'gone.frag' }] }, [], []],
    ['shader block, by name', { passes: [{ shaderFile: 'a/in.frag' }] }, [], []],
    [
      'missing file',
      { passes: [{ shaderFile: 'gone.frag' }] },
      [],
      ['ref.file.unresolved /chain/passes/0/shaderFile'],
    ],
    ['text under the id', { passes: [{ id: 'in.frag', shaderFile: 'gone.frag' }] }, [], []],
    [
      'name only',
      { passes: [{ shaderFile: 'a/b.frag' }] },
      ['shaders/b.frag'],
      ['~ref.file.basenameOnly /chain/passes/0/shaderFile'],
    ],
    [
      'vertex paths are exact',
      { passes: [{ vertexShaderFile: 'b.vert' }] },
      ['assets/b.vert'],
      ['~ref.file.unresolved /chain/passes/0/vertexShaderFile'],
    ],
    [
      'manifest floats serve the first pass only',
      { passes: [{ triggers: [trigger] }, { triggers: [trigger, { binding: 'None' }, {}] }] },
      [],
      [
        `${undeclared}/1/triggers/0/uniform`,
        'trigger.uniform.missing /chain/passes/1/triggers/2/uniform',
      ],
    ],
    [
      'inputs',
      {
        passes: [
          {
            inputs: [
              { type: ' Video ', textureUnit: 1 },
              { type: 'lut', textureUnit: 1 },
              { textureUnit: 1 },
              { textureUnit: 2 },
            ],
          },
        ],
      },
      [],
      [
        'pass.input.type.unknown /chain/passes/0/inputs/1/type',
        'pass.input.unit.collision /chain/passes/0/inputs/1/textureUnit',
        'pass.input.unit.collision /chain/passes/0/inputs/2/textureUnit',
      ],
    ],
    [
      'inputs that read what was deleted',
      {
        passes: [
          {
            id: 'glow',
            inputs: [
              { type: 'asset', source: 'grade' },
              { type: 'asset', source: 'gone' },
              { type: 'sequence', source: 'toString' },
              { type: 'asset', source: '' },
              { type: 'previous_pass', source: 'glow' },
              { type: 'previous_pass', source: 'grade' },
            ],
          },
          { enabled: false, inputs: [{ type: 'asset', source: 'gone' }] },
        ],
      },
      ['grade.cube'],
      [1, 2, 5].map((place) => `~ref.asset.unknown /chain/passes/0/inputs/${place}/source`),
    ],
  ];
  test.each(cases)('%s', (_name, chain, paths, expected) => {
    // The asset "grade" is declared only when the case ships its file. The shader block and the
    // float "glow" are there for all rows.
    const manifest = {
      assets: paths.includes('grade.cube') ? { grade: { type: 'lut', file: 'grade.cube' } } : {},
      chain,
      shaders: { 'in.frag': 'x' },
      uniforms: [{ name: 'glow', type: 'float' }],
    };
    expect(findings(manifest, paths)).toEqual(expected);
  });

  // The first row declares the right name with the wrong type, the second has floats under other
  // names, and the third has nothing to offer. Each must give its own explanation.
  test.each([
    [[{ name: 'glow', type: 'vec2' }], '"glow" is declared, but not as a float — '],
    [
      [
        { name: 'a', type: 'float' },
        { name: 'b', type: 'float' },
      ],
      'Declared floats on this pass: a, b.',
    ],
    [[], 'This pass declares no float uniforms at all.'],
  ])('an undeclared uniform comes with its reason', (uniforms, reason) => {
    // The uniforms are set on the pass and the manifest declares none, so the first pass has
    // nothing further to fall back on.
    const [issue] = issuesOf({ chain: { passes: [{ uniforms, triggers: [trigger] }] } });
    expect(issue?.message).toContain(`never reacts to the gesture. ${reason}`);
    // The pass has no id, so it is labelled by its place in the chain.
    expect(issue?.locator).toMatchObject({ target: 'passTrigger', id: '#0' });
  });
});

test('sounds, face patches and camera skins name assets by key', () => {
  // "constructor" exists on every plain object, so the lookup must ask for own keys to report it.
  // The specular asset is declared and stays silent.
  const skin = { enabled: true, matcapAsset: 'constructor', specularAsset: 'a' };
  // The track "a.png" is the file of asset "a" and not its key, so it is reported. The unknown
  // "asset" beside it draws no finding. In the list, the empty text and the null are passed over.
  const manifest = {
    assets: { a: { file: 'a.png', cameraSkin: skin } },
    audio: { track: 'a.png', asset: 'gone', tracks: ['a', { asset: 'b' }, '', null] },
    metadata: {
      liveFacePatches: {
        enabled: true,
        mode: 'modelAnchored',
        modelAsset: 'x',
        colorLutAsset: 'y',
      },
    },
  };
  // A list entry is located by its place alone, without the member inside it. The missing model
  // blocks, while the missing colour table and skin texture only warn.
  expect(findings(manifest, ['a.png'])).toEqual([
    'ref.asset.unknown /audio/track',
    'ref.asset.unknown /audio/tracks/1',
    'ref.asset.unknown /metadata/liveFacePatches/modelAsset',
    '~ref.asset.unknown /metadata/liveFacePatches/colorLutAsset',
    '~ref.asset.unknown /assets/a/cameraSkin/matcapAsset',
  ]);
});

describe('media layers', () => {
  // A layer without faults. Each case spreads its changes over it, and undefined takes a member
  // away.
  const layer = { type: 'media', source: 'pic', attachment: 'frame' };
  // Both entries point at the same file and differ only in type. Media layers accept "image" but
  // not "png".
  const assets = { pic: { type: 'image', file: 'a.png' }, raw: { type: 'png', file: 'a.png' } };
  const reaction = (kind: string, when = 'smile') => ({ when, do: { kind } });
  const action = 'media.trigger.action.unknown /layers/0/triggers/0/do';
  // An absent transform is fine, but a null one is invalid, and an opacity written as text is no
  // number. The "sequence" action is a fault on a still picture. If the source itself is unknown,
  // only the source is reported, as there is no asset to judge the action by.
  const cases: Cases = [
    ['plain', {}, [], []],
    ['no source', { source: undefined }, [], ['media.source.missing /layers/0/source']],
    ['engine alias', { source: 'raw' }, [], ['ref.asset.unknown /layers/0/source']],
    [
      'unknown words',
      { attachment: undefined, blendMode: 'Screen', stage: 'top' },
      [],
      [
        'media.attachment.unknown /layers/0/attachment',
        'enum.blendMode.unknown /layers/0/blendMode',
        'media.stage.unknown /layers/0/stage',
      ],
    ],
    [
      'bad numbers',
      { transform: { position: [0, 0], size: [0, 1], rotation: 0 }, opacity: '0.5' },
      [],
      ['media.transform.invalid /layers/0/transform', 'media.opacity.invalid /layers/0/opacity'],
    ],
    ['null transform', { transform: null }, [], ['media.transform.invalid /layers/0/transform']],
    ['good reaction', { triggers: [reaction('opacity')] }, [], []],
    [
      'two faults in one reaction',
      { triggers: [reaction('spin', '')] },
      [],
      ['media.trigger.unknown /layers/0/triggers/0/when', action],
    ],
    ['playing a still', { triggers: [reaction('sequence')] }, [], [action]],
    [
      'playing nothing',
      { source: 'gone', triggers: [reaction('sequence')] },
      [],
      ['ref.asset.unknown /layers/0/source'],
    ],
  ];
  test.each(cases)('%s', (_name, changes, _paths, expected) => {
    // The trigger "smile" is declared here, so a reaction's default "when" is valid and an empty
    // one is not.
    const manifest = { assets, triggers: { smile: {} }, layers: [{ ...layer, ...changes }] };
    // The package is the same for each row; the table's paths are not used.
    expect(findings(manifest, ['a.png'])).toEqual(expected);
  });
});

test('text layers report what the engine cannot draw', () => {
  // The font is blank, which is no reference, so these layers can only be reported for their text.
  const text = (id: string, value: string) => ({ type: 'text', id, text: value, fontAsset: '' });
  // The blank id makes the message fall back to the layer's place. The second text has an é inside
  // a parameter binding and must stay silent; the third layer has no text at all.
  const layers = [
    text('', 'éèàü ééééé 😀'),
    text('b', '$PARAM(é)'),
    { type: 'text', fontAsset: 'toString' },
  ];
  const issues = issuesOf({ layers });
  expect(findings({ layers })).toEqual([
    'ref.asset.unknown /layers/2/fontAsset',
    '~text.nonAscii /layers/0/text',
  ]);
  // Four accented letters, five more é and one emoji make 10. The sample keeps the five different
  // ones in order of first appearance. This issue is second because the font blocker precedes it.
  expect(issues[1]?.message).toContain(
    'Text layer "#0" contains 10 non-ASCII character(s) (é è à ü 😀).',
  );
});

describe('beauty effects', () => {
  // The manifest's type must be spelled exactly; with "Beauty_Effect" the empty layer goes
  // unreported. A missing layer picture still has its format judged from the name, whereas a
  // missing table gets only the finding about the file. Blend modes accept "Soft_Light" but not
  // "soft-light". Beauty metadata without a version draws no contract finding.
  const cases: Cases = [
    ['other spelling', { type: 'Beauty_Effect', layers: [{}] }, [], []],
    [
      'missing picture of a format that would not load either',
      { layers: [{ texture: 'a.webp', blendMode: 'soft-light' }, { blendMode: 'Soft_Light' }] },
      [],
      [
        'ref.file.unresolved /layers/0/texture',
        'format.image.webp /layers/0/texture',
        'enum.blendMode.unknown /layers/0/blendMode',
        '~asset.path.missing /layers/1/texture',
      ],
    ],
    ['table off', { lut: { texture: 'a.jpg', enabled: false } }, [], []],
    ['missing table', { lut: { texture: 'a.jpg' } }, [], ['ref.file.unresolved /lut/texture']],
    [
      'table format',
      { lut: { texture: 'a.jpg' } },
      ['assets/a.jpg'],
      ['format.image.unsupported /lut/texture'],
    ],
    [
      'teeth table',
      { teethWhitening: { lutTexture: 'a' } },
      [],
      ['~ref.file.unresolved /teethWhitening/lutTexture'],
    ],
    ['unstamped', { metadata: { beauty: { x: 1 } } }, [], []],
  ];
  test.each(cases)('%s', (_name, manifest, paths, expected) => {
    // The type comes before the spread, so the first row can replace it with its own spelling.
    expect(findings({ type: 'beauty_effect', ...manifest }, paths)).toEqual(expected);
  });

  test('the contract shows its first four reasons', () => {
    // Five controls that are not known give five reasons. The message stops after the fourth, "d",
    // and puts an ellipsis in place of the fifth.
    const beauty = { a: 1, b: 1, c: 1, d: 1, e: 1 };
    const [issue] = issuesOf({
      type: 'beauty_effect',
      beautyEffectVersion: 1,
      metadata: { beauty },
    });
    expect(issue?.code).toBe('beauty.contract');
    expect(issue?.message).toContain('"d" is not a beauty_effect control; …. Export it');
  });
});

// The default script is "scripts/main.lua", and a "main.lua" at the root is still found by its
// file name without a warning. In the last row "assets/d" does not satisfy "d", so the named file
// and the unset one are both reported.
test.each<Cases[number]>([
  ['script by suffix', { game: { script: 'main.lua' } }, ['scripts/main.lua'], []],
  ['default script', { game: {} }, ['main.lua'], []],
  ['script missing', { game: {} }, ['scripts/other.lua'], ['ref.file.unresolved /game/script']],
  [
    'half an environment, missing too',
    { reflection: { environmentDiffuseFile: 'd' } },
    ['assets/d'],
    [
      'reflection.environment.missing /reflection/environmentDiffuseFile',
      'reflection.environment.missing /reflection/environmentSpecularFile',
    ],
  ],
])('%s', (_name, manifest, paths, expected) => {
  expect(findings(manifest, paths)).toEqual(expected);
});

test('no malformed member makes the check throw', () => {
  // Switches on the masks, patches, skins, triggers and tables together, so that the rules get as
  // far as their inner members. Faults such as the blend mode "ink" do not matter, because
  // findings are not compared here.
  const sound = {
    ...basics,
    type: 'beauty_effect',
    beautyEffectVersion: 1,
    assets: {
      a: {
        type: 'glb',
        file: 'x/a.glb',
        position: [0, 0, 0],
        cameraSkin: { enabled: true, matcapAsset: 'a' },
      },
      s: { type: 'sequence', folder: 's', frameCount: 2 },
    },
    metadata: {
      beauty: { skinSmoothing: 1 },
      faceMask: {
        enabled: true,
        blendMode: 'normal',
        textureFile: 'a',
        inputs: [{ type: 'asset', source: 'a' }],
      },
      handSurface: { blendMode: 'ink', textureFile: 'a' },
      liveFacePatches: { enabled: true, mode: 'modelAnchored', modelAsset: 'a' },
    },
    shaders: { a: 'x' },
    uniforms: [{ name: 'a', type: 'float' }],
    chain: {
      passes: [
        {
          id: 'p',
          shaderFile: 'a',
          vertexShaderFile: 'a',
          uniforms: [{ name: 'b', type: 'float' }],
          triggers: [{ binding: 'smile', uniform: 'c' }],
          inputs: [{ type: 'video', textureUnit: 0, uniformName: 'i' }],
        },
      ],
    },
    audio: { track: 'a', tracks: [{ asset: 'a' }] },
    triggers: { smile: {} },
    layers: [
      {
        type: 'media',
        id: 'm',
        source: 'a',
        texture: 'a',
        blendMode: 'normal',
        transform: { position: [0, 0], size: [1, 1], rotation: 0 },
        triggers: [{ when: 'smile', do: { kind: 'opacity' } }],
      },
      { type: 'text', id: 't', fontAsset: 'a', text: 'é' },
    ],
    lut: { texture: 'a' },
    teethWhitening: { lutTexture: 'a' },
    game: { script: 'a' },
    reflection: { environmentDiffuseFile: 'a', environmentSpecularFile: 'a' },
  };
  // The last value hides toString and valueOf behind numbers, so turning it into text with
  // String() or a template throws. The mixed list puts bad items where a rule expects objects.
  const malformed = [null, 42, 'text', true, [null, 7, 'x', [], {}], { toString: 1, valueOf: 1 }];
  // Covers containers as well as single values: a whole list of passes is replaced in one round
  // and a uniform's name in another.
  for (const pointer of pointersIn(sound)) {
    for (const value of malformed) {
      const manifest = setAtPointer(sound, pointer, value) as unknown as FilterManifest;
      // The second argument labels the assertion, so a failure tells which member and which value
      // caused it.
      expect(
        () => validateExport(manifest, ['a.glb']),
        `${pointer} ${JSON.stringify(value)}`,
      ).not.toThrow();
    }
  }
});

/**
 * Lists the pointer of each member at any depth, a parent before its children. The root is not in
 * the list; the test without a manifest covers that.
 */
function pointersIn(value: unknown, base = ''): string[] {
  // A plain value has no members. Its own pointer has already been added by the call for its
  // parent.
  if (typeof value !== 'object' || value === null) return [];
  // Object.entries gives list items their index as key, so { a: [5] } yields "/a" and "/a/0".
  return Object.entries(value).flatMap(([key, member]) => {
    const pointer = joinPointer(base, key);
    return [pointer, ...pointersIn(member, pointer)];
  });
}
