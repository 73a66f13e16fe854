import { execFileSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { basename, join } from 'node:path';
import { beforeAll, expect, test } from 'vitest';
import { buildKelvraPackage } from '../document/package/buildPackage';
import { readProjectFile } from '../document/projectFile/projectFile';
import { validateExport } from '../document/rules/validateExport';
import { resolveFfmpegPath } from '../host/video/resolveFfmpegPath';
import { setUpDesk } from './desk';
import { noticed } from './notices';
import { createFilter, dropFiles, saveAs, signUp } from './steps';

const desk = setUpDesk();
const clip = join(desk.folder, 'dance.mp4');

beforeAll(() => {
  const source = ['-f', 'lavfi', '-i', 'testsrc=size=90x160:rate=30:duration=6'];
  execFileSync(resolveFfmpegPath(), ['-loglevel', 'error', ...source, clip]);
});

test('dropped files are converted, saved and fit for export', async () => {
  const studio = await desk.launch();
  const { page } = studio;
  await signUp(page);
  await createFilter(page, 'hat');

  const model = 'host/fbx/fixtures/glasses.fbx';
  const font = 'import/templates/fonts/Roboto.ttf';
  const lut = 'shell/app/starter_grade.cube';
  const rig = 'scripts/fixtures/spring_bones/assets/bone_chain.glb';
  const sound = 'scripts/fixtures/multitrack_audio/assets/hit.wav';
  const paths = [clip, model, font, lut, rig, sound];
  const files = paths.map((path) => [basename(path), readFileSync(path)] as const);
  await dropFiles(page.locator('main'), Object.fromEntries(files));
  await noticed(page, 'Added 6 files');

  const projectPath = join(desk.folder, 'Hat.kelvraproj');
  await saveAs(studio, projectPath);
  const { manifest, assets } = await readProjectFile(readFileSync(projectPath));
  expect(assets[0]).toMatchObject({ name: 'dance (120 frames)', fps: 20 });
  expect(assets[1]).toMatchObject({ name: 'glasses.glb', metadata: { convertedFrom: 'fbx' } });
  const contents = buildKelvraPackage(manifest, assets);
  expect(validateExport(contents.manifest, contents.assets.keys()).issues).toEqual([]);
});
