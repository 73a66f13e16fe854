/*
 * Paints on a face mask in the real program and compares what lands in the project file. A project
 * is written straight to disk, opened, painted on and saved; then a second launch with the same
 * user data paints again, undoes, redoes and discards. savedMask reads the file from disk both
 * times, so the two results can be compared as plain values.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { defaultManifest, withProjectName } from '../document/manifest/defaultManifest';
import { readProjectFile, writeProjectFile } from '../document/projectFile/projectFile';
import { setUpDesk } from './desk';
import { noticed } from './notices';
import { button, openFile, signUp } from './steps';

const desk = setUpDesk();
const projectPath = join(desk.folder, 'Tiger.kelvraproj');

/**
 * Needs the project to be open already: it waits for the heading first, then selects the mask
 * layer and enters its editor.
 */
async function openMask(page: Page): Promise<void> {
  await page.getByRole('heading', { name: 'Tiger', exact: true }).waitFor();
  await page.getByText('Face mask · painted').click();
  await button(page, 'Edit mask').click();
  await page.getByRole('toolbar', { name: 'Mask tools' }).waitFor();
}

/**
 * Draws a level stroke of 120 pixels through the middle of the view. For a box at x 100 with width
 * 400 the middle is 300, so the stroke runs from 240 to 360. The eight steps give the brush moves
 * in between instead of one jump. A view that isn't visible has no box, and the drag fails there.
 */
async function drag(page: Page, view: string): Promise<void> {
  const box = await page.getByRole('img', { name: view }).boundingBox();
  const [x, y] = [box!.x + box!.width / 2, box!.y + box!.height / 2];
  await page.mouse.move(x - 60, y);
  await page.mouse.down();
  await page.mouse.move(x + 60, y, { steps: 8 });
  await page.mouse.up();
}

/**
 * Both pictures are returned as base64 text, so toEqual compares their bytes. A missing composite
 * yields an empty texture rather than an error here.
 */
async function savedMask() {
  const { assets, faceMaskDoc } = await readProjectFile(readFileSync(projectPath));
  const { layers } = faceMaskDoc as { layers: { name: string; bitmap: string }[] };
  const texture = assets.find(({ name }) => name === 'facemask_composite.png')?.data;
  return { layers, texture: Buffer.from(texture ?? []).toString('base64') };
}

/**
 * Both launches share the folder "ann", which is why the second one needs no sign-up and finds
 * Tiger on its home page.
 */
const openProgram = () => desk.launch({ userData: join(desk.folder, 'ann') });

/**
 * Waiting for the notice matters, because the file is read from disk right after this returns.
 */
async function save(page: Page): Promise<void> {
  await page.keyboard.press('Control+s');
  await noticed(page, 'Project saved');
}

test('paint is saved while the editor is open, comes back, and can be discarded', async () => {
  const metadata = { faceMask: { enabled: true } };
  const manifest = { ...withProjectName(defaultManifest, 'Tiger'), metadata };
  writeFileSync(
    projectPath,
    Buffer.concat(await writeProjectFile({ name: 'Tiger', manifest, assets: [] })),
  );
  const studio = await openProgram();
  const { page } = studio;
  await signUp(page);
  await openFile(studio, projectPath);
  await openMask(page);
  await button(page, 'Start painting').click();
  await drag(page, 'The mask on the face');
  await save(page);
  const first = await savedMask();
  expect(first.layers.map(({ name }) => name)).toEqual(['Paint 1']);
  // One layer, drawn as it is: the texture is its very picture.
  expect(first.layers[0]?.bitmap).toBe(`data:image/png;base64,${first.texture}`);
  // The first program must be gone before another starts on the same user data.
  await studio.close();

  const reopened = await openProgram();
  const { page: second } = reopened;
  await second.getByText('Tiger').first().click();
  await openMask(second);
  await second.getByRole('radio', { name: 'Flat UV' }).click();
  await drag(second, 'The mask, flat');
  await second.keyboard.press('Control+z');
  // Redo is there to choose once the undo has taken effect, so its title is awaited before the
  // menu is used. The undo goes by keyboard and the redo by menu, covering both routes.
  await second.getByTitle('Redo Paint').waitFor();
  reopened.chooseMenuItem('Redo');
  await second.getByTitle('Undo Paint').waitFor();
  await second.getByText('Syncing mask…').waitFor({ state: 'detached' });
  await button(second, 'Back to the filter').click();
  await button(second, 'Discard the paint').click();
  await second.getByRole('toolbar', { name: 'Mask tools' }).waitFor({ state: 'detached' });
  await save(second);
  // The second stroke was in place again after the redo, so equality with the first save shows
  // that discarding removed it from the layers and from the texture alike.
  expect(await savedMask()).toEqual(first);
});
