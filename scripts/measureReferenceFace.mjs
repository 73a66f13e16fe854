// Finds the landmarks of the photo that the face warp editor draws on. Run it after changing the photo.
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { projectFolder } from './steps.mjs';
import { findProgram } from './systemPrograms.mjs';

const folder = join(projectFolder, 'face/reshape/faces');
const tracker = join(projectFolder, 'node_modules/@mediapipe/face_mesh');
const address = 'http://face.localhost/';

const browser = await chromium.launch({
  executablePath: findProgram('chromium'),
  args: ['--no-sandbox', '--enable-unsafe-swiftshader'],
});
try {
  const page = await browser.newPage();
  await page.route(`${address}**`, (route) => {
    const name = new URL(route.request().url()).pathname.slice(1);
    if (!name) return route.fulfill({ contentType: 'text/html', body: '<!doctype html>' });
    const path = join(name === 'reference-face.jpg' ? folder : tracker, name);
    return route.fulfill({ path });
  });
  await page.goto(address);
  await page.addScriptTag({ url: `${address}face_mesh.js` });
  /** @type {number[]} */
  const numbers = await page.evaluate(`(async () => {
    const photo = new Image();
    photo.src = 'reference-face.jpg';
    await photo.decode();
    const mesh = new FaceMesh({ locateFile: (file) => '/' + file });
    mesh.setOptions({ maxNumFaces: 1, refineLandmarks: true, staticImageMode: true });
    const found = new Promise((resolve) => mesh.onResults(resolve));
    await mesh.send({ image: photo });
    const { multiFaceLandmarks: [face] } = await found;
    // The irises come last.
    return face.slice(0, 468).flatMap(({ x, y }) => [x, y]);
  })()`);
  if (numbers.length !== 936) throw new Error(`Found ${numbers.length / 2} landmarks.`);
  writeFileSync(
    join(folder, 'referenceFaceLandmarks.ts'),
    `// Written by scripts/measureReferenceFace.mjs. Do not edit.

/** x and y of the photo's landmarks in turn, as fractions of its width and height. */
// biome-ignore format: one long table
export const referenceFaceLandmarks: readonly number[] = [
${lines(numbers.map((value) => String(Number(value.toFixed(6)))))}
];
`,
  );
} finally {
  await browser.close();
}

/** @param {string[]} values */
function lines(values) {
  const perLine = 10;
  return values
    .flatMap((_, at) =>
      at % perLine === 0 ? `  ${values.slice(at, at + perLine).join(', ')},` : [],
    )
    .join('\n');
}
