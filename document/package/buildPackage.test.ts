/*
 * Builds packages from small manifests and assets and examines the three results: the manifest,
 * the map from package path to bytes, and the names of dropped assets. The cases cover file paths,
 * generated shader headers, shader files shared between passes, and the background sequence pass.
 * Some also look at the input afterwards, since a build must leave the project as it was. Identity
 * checks on byte arrays prove that a file went through without a copy.
 */
import { afterEach, expect, it, vi } from 'vitest';
import type { FilterManifest } from '../filterManifest';
import { bgSequencePassId, setBackdrop } from '../manifest/backdrop';
import type { ProjectAsset } from '../projectRecord';
import { buildKelvraPackage } from './buildPackage';

// One test replaces console.warn; restoring it here keeps the mock out of the other tests.
afterEach(() => vi.restoreAllMocks());

/**
 * The spaces before and the tab behind check that an include is still found with white space
 * around it.
 */
const include = '  #include "kelvra_generated.glsl"\t';
const author = 'void main() { fragColor = vec4(glow); }\n';
const bytes = (text: string) => new TextEncoder().encode(text);
const text = (data: Uint8Array | undefined) => new TextDecoder().decode(data);
/**
 * `rest` is spread last, so a test can replace any of the defaults.
 */
const asset = (name: string, rest: Partial<ProjectAsset> = {}): ProjectAsset => ({
  id: name,
  type: 'image',
  name,
  metadata: {},
  ...rest,
});

it('puts every file and frame under its package path without copying it', () => {
  const frames = [bytes('1'), bytes('2')];
  const shared = bytes('late');
  const manifest = { metadata: { studioTypeAuto: true } };
  // The first sequence has its first frame as `data` too, yet only its frames may appear. The
  // second takes its folder from originalPath, not from its id, and numbers its frames from 1
  // again.
  const built = buildKelvraPackage(manifest, [
    asset('rain', { type: 'sequence', frames, data: frames[0] }),
    asset('r', { type: 'sequence', originalPath: 'assets/storm', frames: frames.slice(1) }),
    asset('a.png', { data: bytes('early') }),
    asset('main.lua', { type: 'script', originalPath: 'scripts/main.lua', data: bytes('') }),
    asset('other.png', { originalPath: 'assets/a.png', data: shared }),
    asset('lost.png'),
  ]);
  expect([...built.assets.keys()]).toEqual([
    'assets/rain/frame000001.png',
    'assets/rain/frame000002.png',
    'assets/storm/frame000001.png',
    'assets/a.png',
    'scripts/main.lua',
  ]);
  expect(built.assets.get('assets/rain/frame000001.png')).toBe(frames[0]);
  // Two assets end up at this path, one by its name and one by its originalPath; the later one
  // supplies the bytes.
  expect(built.assets.get('assets/a.png')).toBe(shared);
  // An asset with neither data nor frames has nothing to write and is reported by name.
  expect(built.dropped).toEqual(['lost.png']);
  // The built manifest loses studioTypeAuto, while the one passed in must still have it.
  expect(built.manifest).toEqual({ metadata: {} });
  expect(manifest.metadata.studioTypeAuto).toBe(true);
});

it('writes the generated header into shaders that include it, never into the project', () => {
  const file = (name: string, source: string) =>
    asset(name, { type: 'shader', originalPath: `shaders/${name}`, data: bytes(source) });
  // Of the three files, only this one includes the generated header; the mask includes a different
  // one.
  const water = file('water.frag', `${include}\n${author}`);
  const plain = file('plain.frag', author);
  const mask = file('mask.frag', '#include "kelvra_mask.glsl"\nvoid main() {}\n');
  const uniforms = [{ name: 'glow', type: 'float' }];
  const manifest = {
    metadata: {
      faceMask: {
        fragmentShader: '#include "kelvra_mask.glsl"\nvoid main() {}\n',
        fragmentShaderFile: 'mask.frag',
        inputs: [{ type: 'asset', source: 'a' }],
      },
    },
    chain: {
      passes: [
        { id: 'inline', shader: `${include}\n${author}`, uniforms },
        { id: 'file', shaderFile: 'water.frag', uniforms },
        { id: 'plain', shaderFile: 'shaders/plain.frag' },
        { id: 'missing', shaderFile: 'none.frag' },
        null as never,
      ],
    },
  };
  // A deep copy is needed, since a shallow one would share nested objects and hide a change inside
  // them.
  const before = structuredClone(manifest);
  const built = buildKelvraPackage(manifest, [water, plain, mask]);

  const inline = built.manifest.chain!.passes![0]!.shader!;
  expect(inline).toMatch(/^#version 300 es/);
  expect(inline).toContain('uniform float glow;');
  expect(inline).not.toContain('#include');
  // The inline pass and the file pass have the same source and uniforms, so their finished texts
  // must be equal.
  expect(text(built.assets.get('shaders/water.frag'))).toBe(inline);
  expect(built.assets.get('shaders/plain.frag')).toBe(plain.data);
  // The inline face-mask source gains a declaration for its input, though its file ships with its
  // original bytes.
  expect(built.manifest.metadata!.faceMask!.fragmentShader).toContain('u_maskInput0');
  // The engine finds a face-mask shader under its exact path only.
  expect(built.assets.get('shaders/mask.frag')).toBe(mask.data);
  expect(text(water.data)).toBe(`${include}\n${author}`);
  expect(manifest).toEqual(before);
});

it('gives each pass of a shared shader file the header for its own values', () => {
  const data = bytes(`${include}\n${author}`);
  const file = asset('glow.frag', { type: 'shader', originalPath: 'shaders/glow.frag', data });
  const pass = (id: string, name: string) => ({
    id,
    shaderFile: 'shaders/glow.frag',
    uniforms: [{ name, type: 'float' }],
  });
  // Passes a and c declare the same uniform and can share one file. Pass b declares another, so it
  // needs a second file with its own header.
  const passes = [pass('a', 'glow'), pass('b', 'halo'), pass('c', 'glow')];
  const built = buildKelvraPackage({ metadata: {}, chain: { passes } }, [file]);
  const shipped = built.manifest.chain!.passes!.map(({ shaderFile }) => shaderFile!);
  expect(shipped).toEqual(['shaders/glow.frag', 'shaders/glow_2.frag', 'shaders/glow.frag']);
  expect(text(built.assets.get(shipped[0]!))).toContain('uniform float glow;');
  expect(text(built.assets.get(shipped[1]!))).toContain('uniform float halo;');
  // Each copy must grow from the project's source; starting from an already finished file would
  // leave two version lines.
  expect(text(built.assets.get(shipped[1]!)).match(/#version/g)).toHaveLength(1);
});

it('plays a background sequence in one pass, kept in its place on later builds', () => {
  const backgroundSegmentation = {
    enabled: true,
    mode: 'replaceSequence',
    backgroundSequence: 'rain',
  };
  // "rain" is both the key of a texture and the folder of the sequence r. The pass has to pick r,
  // since only a sequence will do.
  const manifest: FilterManifest = {
    metadata: { backgroundSegmentation },
    assets: {
      10: { type: 'sequence', folder: 'storm' },
      rain: { type: 'texture', file: 'rain.png' },
      r: { type: 'sequence', folder: 'rain' },
    },
    chain: { passes: [{ id: 'own' }] },
  };
  const built = buildKelvraPackage(manifest, []).manifest;
  expect(built.chain!.passes!.map(({ id }) => id)).toEqual([bgSequencePassId, 'own']);
  const pass = built.chain!.passes![0]!;
  expect(pass.inputs![1]).toMatchObject({ type: 'sequence', source: 'r', textureUnit: 1 });
  // No edgeSoftness is set, so the default 0.15 gives the edges 0.15 and 1 - 0.15 = 0.85.
  expect(pass.shader).toContain('smoothstep(0.15, 0.85, texture(segmentationMask');
  expect(built.metadata!.backgroundSegmentationRequired).toBe(true);

  // On the second build the pass stands last, disabled and with its shader blanked. Its place and
  // its switch must survive while the shader is written afresh.
  const passes = [{ id: 'own' }, { ...pass, enabled: false, shader: '' }];
  const again = buildKelvraPackage({ ...built, chain: { passes } }, []).manifest;
  expect(again.chain!.passes).toEqual([{ id: 'own' }, { ...pass, enabled: false }]);

  // Here setBackdrop has already put the clip into the chain, so the build must not add a second
  // pass for it.
  const drawn = setBackdrop(manifest, { ...backgroundSegmentation, mode: 'replaceSequence' });
  expect(buildKelvraPackage(drawn, []).manifest.chain).toEqual(drawn.chain);

  // The mock keeps the expected warning out of the test output and records its arguments.
  const warn = vi.spyOn(console, 'warn').mockReturnValue();
  // With no assets the name resolves to nothing, so the chain stays as it was.
  const unknown = buildKelvraPackage({ ...manifest, assets: {} }, []).manifest;
  expect(unknown.chain).toEqual(manifest.chain);
  expect(warn).toHaveBeenCalledWith(expect.any(String), 'rain');
});

it('refuses a manifest without metadata', () => {
  // The call sits in a function so that toThrow can catch the error; its message only has to
  // contain the word.
  expect(() => buildKelvraPackage({}, [])).toThrow('metadata');
});
