/*
 * Edits a shader in the program while the preview is running and judges the result by the colour
 * on the canvas. A project with one blue pass is written to disk and opened; the test then types a
 * broken text, which must keep the program from quitting, and a sound one, which must turn the
 * picture red. The preview is started once, so the last colour has to arrive through the running
 * engine.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test } from 'vitest';
import { defaultManifest, withProjectName } from '../document/manifest/defaultManifest';
import { writeProjectFile } from '../document/projectFile/projectFile';
import { setUpDesk } from './desk';
import { waitUntil } from './launch';
import { noticed } from './notices';
import { openFile, signUp } from './steps';

const desk = setUpDesk();
const projectPath = join(desk.folder, 'Glow.kelvraproj');

/**
 * The colour is pasted in as text, which lets a test break the shader: three numbers and the 1.0
 * fill the vec4, while '1.0, 0.0' leaves it one component short and GLSL rejects it.
 */
const source = (colour: string) =>
  `#include "kelvra_generated.glsl"\nvoid main() { out_colour = vec4(${colour}, 1.0); }\n`;

async function writeProject(): Promise<void> {
  // The pass names its shader by this path and the asset carries it as originalPath, so both must
  // stay the same.
  const path = 'shaders/glow.frag';
  const manifest = {
    ...withProjectName(defaultManifest, 'Glow'),
    chain: { passes: [{ id: 'glow', shaderFile: path, after3D: true }] },
  };
  const data = new TextEncoder().encode(source('0.0, 0.0, 1.0'));
  const file = { id: 'glow', type: 'shader', name: 'glow.frag', originalPath: path } as const;
  const assets = [{ ...file, data, metadata: {} }];
  writeFileSync(
    projectPath,
    Buffer.concat(await writeProjectFile({ name: 'Glow', manifest, assets })),
  );
}

test('a shader is edited while the preview runs, and unsaved text holds the window', async () => {
  await writeProject();
  const studio = await desk.launch();
  const { page } = studio;
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  /** The middle of the preview. */
  const seesColour = (wanted: string) =>
    waitUntil(`the colour ${wanted}`, async () => {
      const seen = await page.evaluate(() => {
        // The whole preview is scaled down into a single pixel, which suits a picture of one flat
        // colour.
        const pixel = Object.assign(document.createElement('canvas'), { width: 1, height: 1 });
        const context = pixel.getContext('2d');
        const preview = document.querySelector<HTMLCanvasElement>('#kelvra-engine-canvas');
        if (!context || !preview) return '';
        context.drawImage(preview, 0, 0, 1, 1);
        // Alpha is cut off, leaving text such as "0,0,255" to compare. The match is exact, with no
        // tolerance.
        return context.getImageData(0, 0, 1, 1).data.slice(0, 3).join();
      });
      return seen === wanted || null;
    });

  await signUp(page);
  await openFile(studio, projectPath);
  await page.getByRole('radio', { name: 'Preview' }).click();
  await page.getByRole('button', { name: /^Preview source/ }).click();
  await page.getByRole('option', { name: 'Picture Model Default' }).click();
  await button('Start preview').click();
  await seesColour('0,0,255');

  await page.getByRole('radio', { name: 'Everything' }).click();
  await page.getByRole('tab', { name: 'Code' }).click();
  await page.getByText('glow.frag').click();
  const code = page.getByRole('textbox', { name: 'glow.frag source' });
  await code.click();
  await page.keyboard.press('Control+a');
  // The select-all before this makes the insertion replace the old text instead of adding to it.
  await page.keyboard.insertText(source('1.0, 0.0').trimEnd());
  await page.getByText(/^\d errors?$/).waitFor();
  // The question is declined.
  await button('Close').click();
  studio.answer('showMessageBox', { response: 0 });
  studio.requestQuit();
  // Despite the prepared reply the quit doesn't go through: the notice reports the failed save,
  // and the editor is still there with its text.
  await noticed(page, 'The project was not saved');
  expect(await code.isVisible()).toBe(true);

  await code.click();
  await page.keyboard.press('Control+a');
  await page.keyboard.insertText(source('1.0, 0.0, 0.0').trimEnd());
  await page.keyboard.press('Control+s');
  // Once the text compiles, saving closes the editor, so its disappearance shows that the new
  // source was accepted before the colour is checked.
  await code.waitFor({ state: 'detached' });
  await seesColour('255,0,0');
});
