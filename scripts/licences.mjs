import { existsSync, readdirSync, readFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import { trackerPackages } from './buildEngine.mjs';
import { projectFolder } from './steps.mjs';

const packageFolder = /^.*\/node_modules\/(?:@[^/]+\/)?[^/]+/;
const licenceFile = /(^|\.)(LICEN[CS]E|NOTICE)(\.|$)/i;

/** What only the engine's workers are built from. */
const workerPackages = ['wasmoon'];
/** Packages without a licence file that are under the same licence as the face mesh, and their authors. */
const sameLicence = [
  [trackerPackages.map((name) => `@mediapipe/${name}`).join(', '), 'The MediaPipe Authors'],
  ['draco3d', 'The Draco Authors'],
];
const commonLicence = join(projectFolder, 'scene/geometry/source/LICENSE');

/** Folders in this project with work of others, beside which their licences lie. */
const ownFolders = [
  'face/reshape/faces',
  'import/templates/fonts',
  'scene/geometry/source',
  'templates/blinkflyer',
];

/**
 * Ships the licences of everything that the page is built from, in "licences.txt".
 * @returns {import('vite').Plugin}
 */
export function licences() {
  return {
    name: 'licences',
    apply: 'build',
    generateBundle(_options, bundle) {
      // Fonts come in through style sheets and are no modules.
      const assets = Object.values(bundle).flatMap((file) =>
        file.type === 'asset' ? file.originalFileNames : [],
      );
      const files = [...this.getModuleIds(), ...assets.map((file) => join(projectFolder, file))];
      const packages = files.flatMap((id) => packageFolder.exec(id) ?? []);
      const workers = workerPackages.map((name) => join(projectFolder, 'node_modules', name));
      const own = ownFolders.map((it) => join(projectFolder, it));
      const folders = [...new Set([...packages, ...workers]), ...own];
      const text = readFileSync(commonLicence, 'utf8').trim();
      const others = sameLicence.map(
        ([names, authors]) => `== ${names}: LICENSE\n\nCopyright ${authors}\n\n${text}`,
      );
      const source = [...folders.sort().flatMap(licenceTexts), ...others].join('\n\n');
      this.emitFile({ type: 'asset', fileName: 'licences.txt', source });
    },
  };
}

/** @param {string} folder */
function licenceTexts(folder) {
  if (!existsSync(folder)) return [];
  const name = relative(projectFolder, folder).replace(/^node_modules\//, '');
  return readdirSync(folder)
    .filter((file) => licenceFile.test(file))
    .map((file) => `== ${name}: ${file}\n\n${readFileSync(join(folder, file), 'utf8').trim()}`);
}
