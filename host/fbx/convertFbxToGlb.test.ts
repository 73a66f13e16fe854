/*
 * Runs conversions with the shipped converter and with shell scripts in its place, and checks the
 * results, the messages and that no job folder stays. Each test has its own folder, which acts as
 * working directory, holds the temporary files and takes the scripts.
 */
import {
  chmodSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { delimiter, join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { listModelPictures } from '../../gltf/modelPictures';
import { readGltfJson } from '../../gltf/readGltf';
import { prepareFbxConverter } from '../../scripts/prepareFbxConverter.mjs';
import { checkFbxConverterAvailable } from './checkFbxConverterAvailable';
import { convertFbxToGlb } from './convertFbxToGlb';

// Converters take their time on a busy machine.
vi.setConfig({ testTimeout: 60_000 });

let folder: string;
const searchPath = process.env.PATH ?? '';
beforeEach(() => {
  folder = mkdtempSync(join(tmpdir(), 'kelvra-test-'));
  mkdirSync(join(folder, 'jobs'));
  // Keeps the lookup of the shipped converter inside the test's folder, so a test that prepares
  // none there falls through to the search path.
  vi.spyOn(process, 'cwd').mockReturnValue(folder);
  vi.stubEnv('TMPDIR', join(folder, 'jobs'));
  vi.stubEnv('PATH', searchPath);
  for (const level of ['log', 'warn', 'error'] as const) {
    vi.spyOn(console, level).mockImplementation(() => {});
  }
});
afterEach(() => {
  vi.unstubAllEnvs();
  vi.restoreAllMocks();
  rmSync(folder, { recursive: true });
});

/** Puts a converter on the search path; `$2` is the input and `$4` the output without its ending. */
function installConverter(script: string) {
  const path = join(folder, 'fbx2gltf');
  writeFileSync(path, `#!/bin/sh\n${script}\n`);
  chmodSync(path, 0o755);
  // Starts from the path saved at load, so repeated installs don't pile up, and puts the script
  // ahead of any converter the machine has.
  vi.stubEnv('PATH', folder + delimiter + searchPath);
}

const fbx = Buffer.from('Kaydara');

const model = readFileSync(new URL('fixtures/glasses.fbx', import.meta.url));

test('converts a model with the shipped converter', async () => {
  expect(prepareFbxConverter(join(folder, 'bin'))).toBe(true);
  expect(await checkFbxConverterAvailable()).toBe(true);
  // Only the last ending is dropped from the name, so the converter's output is `glasses.v2.glb`.
  const { data } = await convertFbxToGlb(model, 'glasses.v2.fbx');
  const json = readGltfJson(data).value!;
  expect(json.meshes).toMatchObject([{ name: 'glasses' }]);
  // The converter puts a yellow pixel in place of a picture that it doesn't find.
  expect(listModelPictures(json)).toEqual([{ name: 'wood', format: undefined }]);
});

test('passes any file name safely and gives the GLB back', async () => {
  // Answers the version request with success and otherwise copies input to output, so the "GLB" is
  // the seven input bytes.
  installConverter('[ "$1" = --version ] || cp "$2" "$4.glb"');
  expect(await checkFbxConverterAvailable()).toBe(true);
  for (const name of ['../../it\'s "a" $(touch x).v2.fbx', '..\\..\\model.fbx']) {
    expect(await convertFbxToGlb(fbx, name)).toEqual({ data: fbx, size: 7 });
  }
  expect(readdirSync(join(folder, 'jobs'))).toEqual([]);
  // Two steps up from a job folder lies this one, so an input written outside its job would show
  // in the list.
  expect(readdirSync(folder).sort()).toEqual(['fbx2gltf', 'jobs']);
});

test('tells a missing converter, a hanging one and other failures apart', async () => {
  expect(await checkFbxConverterAvailable()).toBe(false);
  await expect(convertFbxToGlb(fbx, 'a.fbx')).rejects.toThrow(
    'fbx2gltf binary not found. Please ensure it is installed.',
  );
  // `exec` puts `sleep` in the shell's place, so the kill reaches it directly; as a child it could
  // live on and hold the output pipes open.
  installConverter('exec sleep 60');
  await expect(convertFbxToGlb(fbx, 'a.fbx', 300)).rejects.toThrow(
    'FBX conversion timed out. The file may be too large or complex.',
  );
  // The first case ends well but leaves no GLB, the second has a failing exit status, and the
  // third prints 60000000 bytes where 52428800 are allowed.
  const cases = [
    ['exit 0', 'FBX conversion failed: The converter can’t read this file.'],
    ['echo broken >&2; exit 1', 'FBX conversion failed: The converter can’t read this file.'],
    ['exec head -c 60000000 /dev/zero', 'FBX conversion failed: stdout maxBuffer'],
  ] as const;
  for (const [script, reason] of cases) {
    installConverter(script);
    await expect(convertFbxToGlb(fbx, 'a.fbx'), script).rejects.toThrow(reason);
  }
  expect(readdirSync(join(folder, 'jobs'))).toEqual([]);
});
