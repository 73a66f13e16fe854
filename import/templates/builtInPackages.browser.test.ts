/*
 * Runs each built-in package through the same steps as a user's project: its files are loaded,
 * imported, built again and validated for export. Its shaders are compiled in WebGL, and the
 * models, sounds and pictures of some packages are decoded to check what they hold. The list of
 * known packages adds exact layer rows and files for those named in it; other packages get the
 * general checks alone. It needs a browser, for WebGL, audio decoding and an offscreen canvas.
 */
import { AnimationMixer, Mesh, type SkinnedMesh, Vector3 } from 'three';
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js';
import { expect, test } from 'vitest';
import type { ChainPass } from '../../document/filterManifest';
import { buildKelvraPackage } from '../../document/package/buildPackage';
import { importKelvraPackage } from '../../document/package/importPackage';
import { validateExport } from '../../document/rules/validateExport';
import { buildLayerStack } from '../../document/stack/layerStack';
import { attachPoints } from '../../shader/contract/attachPoints';
import { adrenoPrecheck } from '../../shader/header/adrenoPrecheck';
import { loadTemplateFiles } from './loadTemplateFiles';
import { listTemplates } from './templateCatalogue';

/** What some are known to hold: rows of the layer stack, then the files, with their sizes if they last. */
const packages: readonly [name: string, rows: string, files: Record<string, number | undefined>][] =
  [
    [
      'BlinkFlyer',
      'Text > Countdown Text > Lives Text > Score Text > Status Text, Game, Passthrough, Camera',
      {
        'assets/bird.png': undefined,
        'assets/hud_font.ttf': undefined,
        'assets/pipe.png': 2812,
        'scripts/main.lua': undefined,
      },
    ],
    [
      'Cat Ears',
      'Cat ears, Face sparkles, Beauty, Passthrough, Camera',
      {
        'assets/cat_ears/frame000001.png': undefined,
        'assets/cat_ears/frame000002.png': undefined,
        'assets/cat_ears/frame000003.png': undefined,
        'assets/cat_ears/frame000004.png': undefined,
        'assets/cat_ears/frame000005.png': undefined,
        'shaders/face_sparkles.frag': undefined,
      },
    ],
    [
      'Feedback Trail',
      'Trail pass, Source pass, Camera',
      {
        'assets/flicker/frame000001.png': 69,
        'assets/flicker/frame000002.png': 69,
        'assets/flicker/frame000003.png': 69,
        'assets/noise_tile.png': 69,
        'shaders/source.frag': 198,
        'shaders/trail.frag': undefined,
      },
    ],
    [
      'Loki Magic',
      '3D model layer > Loki helmet, Passthrough, Camera',
      { 'assets/loki_helmet.glb': undefined },
    ],
    [
      'Material FX',
      '3D model layer > two_material.glb, Passthrough, Camera',
      { 'assets/two_material.glb': 2148 },
    ],
    [
      'Multitrack Audio',
      'Passthrough, Hit, Ambience, Sting, Camera',
      { 'assets/ambience.wav': 1964, 'assets/hit.wav': 1964, 'assets/sting.wav': 1964 },
    ],
    ['Pass Triggers', 'Trigger pass, Camera', { 'shaders/triggers.frag': 701 }],
    [
      'Spring Bones',
      '3D model layer > bone_chain.glb, Passthrough, Camera',
      { 'assets/bone_chain.glb': 3048 },
    ],
    [
      'Unknown Fields',
      'Score text, human readable pass name, Camera',
      { 'assets/plate.png': 69, 'shaders/passthrough.frag': 229 },
    ],
  ];

/**
 * Listed once for the whole file, so the tests share these entries and must not change their
 * manifests.
 */
const entries = listTemplates();
const filesOf = async (id: string) =>
  (await loadTemplateFiles(entries.find((entry) => entry.id === id)!)).assets;

test('the packages are listed by name, every template with a picture', () => {
  const names = entries.map(({ name }) => name);
  // Sorted by the same comparison as the catalogue, since localeCompare orders names differently
  // from a plain sort, which puts capitals first.
  expect(names).toEqual(names.toSorted((a, b) => a.localeCompare(b)));
  expect(names).toEqual(expect.arrayContaining(packages.map(([name]) => name)));
  const templates = entries.filter(({ source }) => source === 'template');
  // Comparing the entries without a picture to an empty list makes a failure show which ones they
  // are.
  expect(templates.filter(({ thumbnail }) => !thumbnail)).toEqual([]);
});

test.each(entries)('$name opens as a project, builds and may ship', async (entry) => {
  const contents = await loadTemplateFiles(entry);
  const { manifest, assets, injected } = importKelvraPackage(contents);
  // The import had nothing to add to the package, so its manifest comes out equal to the listed
  // one. It must still be another object, or editing the project would change the catalogue.
  expect(injected).toEqual([]);
  expect(manifest).toEqual(entry.manifest);
  expect(manifest).not.toBe(entry.manifest);

  const built = buildKelvraPackage(manifest, assets);
  expect(built.dropped).toEqual([]);
  expect(validateExport(built.manifest, built.assets.keys()).issues).toEqual([]);

  // A package that isn't in the list leaves files undefined, and its test ends here after the
  // general checks.
  const [, rows, files] = packages.find(([name]) => name === entry.name) ?? [];
  if (!files) return;
  const stack = buildLayerStack(manifest, assets);
  // The first row gets no separator, a row inside a group gets " > " and any other gets ", ". A
  // group with two children followed by the camera reads "Text > Score Text > Status Text,
  // Camera".
  const outline = stack.map(({ depth, title }, i) => (i ? (depth ? ' > ' : ', ') : '') + title);
  expect(outline.join('')).toBe(rows);
  // Arrays are compared in order, so the paths in the list must stand in the order in which the
  // build gives them.
  expect([...built.assets.keys()]).toEqual(Object.keys(files));
  for (const [path, size] of Object.entries(files)) {
    // Files without a size in the list are checked by path alone, so their contents may change
    // freely.
    if (size !== undefined) expect(built.assets.get(path), path).toHaveLength(size);
  }
});

test('every shader links and reads all that its pass binds', async () => {
  for (const entry of entries) {
    const { manifest, assets } = await loadTemplateFiles(entry);
    for (const pass of manifest.chain!.passes!) {
      const file = assets.get(pass.shaderFile ?? '');
      // A pass names a shader file or carries its source inline; the file is used if the package
      // has it.
      const source = file ? new TextDecoder().decode(file) : pass.shader!;
      expect(adrenoPrecheck(source)).toEqual({ safe: true });
      // The shader may read more uniforms than the pass binds, such as those the runtime sets
      // itself, but none of the bound ones may be missing.
      expect(usedUniforms(source), `${entry.id} ${pass.id}`).toEqual(
        expect.arrayContaining(boundNames(pass)),
      );
    }
  }
});

/** The runtime leaves some inputs unbound after 3D: a shader that read them there would be wrong. */
function boundNames({ after3D, inputs = [], uniforms = [] }: ChainPass): unknown[] {
  const { typedInputs } = attachPoints[after3D ? 'post_3d' : 'pre_3d'];
  // Video inputs count at both attach points, other types only where the attach point lists them.
  // The pass's own uniforms are added in any case.
  const bound = inputs.filter(({ type }) => type === 'video' || typedInputs.includes(type!));
  return [...bound.map(({ uniformName }) => uniformName), ...uniforms.map(({ name }) => name)];
}

const gl = new OffscreenCanvas(1, 1).getContext('webgl2')!;
/**
 * Just enough to link with: it supplies the one varying and draws nothing. The version line must
 * come first in the source, so nothing may stand before it in the string.
 */
const vertexShader = `#version 300 es
out vec2 textureCoordinate;
void main() { textureCoordinate = vec2(0.5); gl_Position = vec4(0.0); }`;

function usedUniforms(fragmentShader: string): string[] {
  const program = gl.createProgram();
  for (const [type, source] of [
    [gl.VERTEX_SHADER, vertexShader],
    [gl.FRAGMENT_SHADER, fragmentShader],
  ] as const) {
    const shader = gl.createShader(type)!;
    gl.shaderSource(shader, source);
    gl.compileShader(shader);
    // The log must be empty, so a mere warning fails too, where the driver gives one.
    expect(gl.getShaderInfoLog(shader)).toBe('');
    gl.attachShader(program, shader);
  }
  gl.linkProgram(program);
  expect(gl.getProgramParameter(program, gl.LINK_STATUS)).toBe(true);
  // Linking drops uniforms that don't affect the output, so the active ones are those the shader
  // really reads. One that is declared but unused is not among them.
  const count: number = gl.getProgramParameter(program, gl.ACTIVE_UNIFORMS);
  return Array.from({ length: count }, (_, i) => gl.getActiveUniform(program, i)!.name);
}

async function loadModel(id: string, file: string) {
  const bytes = (await filesOf(id)).get(`assets/${file}.glb`)!;
  // The loader wants an ArrayBuffer. Copying gives one that holds just this file, even where the
  // bytes are a view into a larger buffer.
  return new GLTFLoader().parseAsync(Uint8Array.from(bytes).buffer, '');
}

test('the models hold what their entries name, and the clip moves the hair', async () => {
  // Names come in the order of the scene's parts, each once, however many meshes share a material.
  const materials = async (id: string, file: string) => {
    const names = new Set<string>();
    (await loadModel(id, file)).scene.traverse((part) => {
      if (part instanceof Mesh) names.add(part.material.name);
    });
    return [...names];
  };
  expect(await materials('loki_magic', 'loki_helmet')).toEqual(['Material_41']);
  expect(await materials('material_fx', 'two_material')).toEqual(['Frame', 'Lens']);

  const { scene, animations } = await loadModel('spring_bones', 'bone_chain');
  const hair = scene.getObjectByProperty('isSkinnedMesh', true) as SkinnedMesh;
  expect(hair.skeleton.bones.map(({ name }) => name)).toEqual([
    'Hair_01',
    'Hair_02',
    'Hair_03',
    'Hair_04',
  ]);
  const tip = () => {
    // Nothing is rendered here, so the matrices of the bones must be brought up to date by hand
    // before a skinned vertex is read. Without this the tip would seem to stay where it was.
    scene.updateMatrixWorld(true);
    return hair.localToWorld(hair.getVertexPosition(15, new Vector3()));
  };
  // Measured before the mixer exists, as the clip moves the bones away from their rest position.
  // Each call fills a new vector, so this one keeps its value.
  const atRest = tip();
  expect(atRest.x).toBeCloseTo(8.2);
  const mixer = new AnimationMixer(scene);
  mixer.clipAction(animations.find(({ name }) => name === 'HairSway')!).play();
  // Jumps straight to 0.6 s into the clip and applies the pose, without waiting.
  mixer.setTime(0.6);
  expect(tip().distanceTo(atRest)).toBeGreaterThan(2);
});

test('the sounds are different and can be heard', async () => {
  const context = new OfflineAudioContext(1, 1, 8000);
  const levels: number[] = [];
  for (const file of (await filesOf('multitrack_audio')).values()) {
    // Decoding takes the buffer away from its owner, so it gets a copy and the loaded file stays
    // usable.
    const samples = (await context.decodeAudioData(Uint8Array.from(file).buffer)).getChannelData(0);
    // The root mean square, a measure of loudness: samples of 0.3 and 0.4 give 0.5 / √2, about
    // 0.35. Silence gives 0.
    levels.push(Math.hypot(...samples) / Math.sqrt(samples.length));
    expect(Math.max(...samples)).toBeLessThan(0.999);
  }
  expect(Math.min(...levels)).toBeGreaterThan(0.08);
  // Three different levels prove that no two of the sounds are the same file.
  expect(new Set(levels).size).toBe(3);
});

test('the ears come back the way they went', async () => {
  const files = await filesOf('cat_ears');
  // A byte array turns into its numbers joined by commas, so comparing these strings compares
  // contents. Comparing the arrays themselves would only tell whether they are one object.
  const frame = (index: number) => `${files.get(`assets/cat_ears/frame00000${index}.png`)}`;
  expect(frame(4) === frame(2)).toBe(true);
  expect(frame(5) === frame(1)).toBe(true);
  expect(frame(3) === frame(2)).toBe(false);
});
