// Makes the pictures, models and sounds of the built-in templates, the fixtures and the assistant.
// `node scripts/templates/generate.mjs` makes all, with a word only the paths that hold it.
import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';
import { build } from 'esbuild';
import { chromium } from 'playwright-core';
import { findProgram } from '../systemPrograms.mjs';

const projectFolder = fileURLToPath(new URL('../..', import.meta.url));
const wanted = process.argv[2] ?? '';

/**
 * The bundle stays in memory and puts its exports on a global `templates`, which is the name the
 * evaluated strings below call.
 */
const bundle = await build({
  absWorkingDir: projectFolder,
  entryPoints: ['scripts/templates/templateFiles.ts'],
  bundle: true,
  write: false,
  format: 'iife',
  globalName: 'templates',
  loader: { '.ttf': 'dataurl', '.frag': 'text' },
  logLevel: 'warning',
});

/**
 * SwiftShader renders WebGL in software, so the pictures need no graphics card.
 */
const browser = await chromium.launch({
  executablePath: findProgram('chromium'),
  args: ['--no-sandbox', '--use-angle=swiftshader', '--enable-unsafe-swiftshader'],
});
try {
  const page = await browser.newPage();
  page.on('console', (message) => console.log(message.text()));
  page.on('pageerror', (error) => console.error(error));
  // The script must be in the page before `templates.paths` is read.
  await page.addScriptTag({ content: bundle.outputFiles[0]?.text ?? '' });
  /** @type {string[]} */
  const paths = await page.evaluate('templates.paths');
  for (const path of paths.filter((each) => each.includes(wanted))) {
    /** @type {string} */
    const base64 = await page.evaluate(`templates.makeFile(${JSON.stringify(path)})`);
    // Results of `evaluate` come back serialised, so a file's bytes travel as base64 text and are
    // decoded here.
    const bytes = Buffer.from(base64, 'base64');
    const file = join(projectFolder, path);
    mkdirSync(dirname(file), { recursive: true });
    writeFileSync(file, bytes);
    console.log(`${path} ${bytes.length}`);
  }
} finally {
  // Runs after a failed picture too, so that no browser process is left behind.
  await browser.close();
}
