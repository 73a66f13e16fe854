/*
 * Runs keepOwnBuild against a throwaway program folder, replaces the build as a rebuild would, and
 * reads files back through answerFileRequest to see which version is served.
 */
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { app } from 'electron';
import { afterAll, expect, test, vi } from 'vitest';
import { keepOwnBuild } from './ownBuild';
import { answerFileRequest } from './shippedFiles';

const folder = mkdtempSync(join(tmpdir(), 'kelvra-build-'));
// Must come before keepOwnBuild, which takes both the source folders and the place for its links
// from this path.
vi.spyOn(app, 'getAppPath').mockReturnValue(folder);
afterAll(() => rmSync(folder, { recursive: true, force: true }));

function write(path: string, content: string) {
  mkdirSync(dirname(join(folder, path)), { recursive: true });
  writeFileSync(join(folder, path), content);
}

async function read(path: string) {
  const response = await answerFileRequest(new Request(`kelvra://studio/${path}`));
  return response.ok ? response.text() : response.status;
}

test('an open editor keeps the files that it began with, until it ends', async () => {
  write('dist/assets/Export-a.js', 'the old dialog');
  write('dist-engine/drawing.js', 'the old worker');
  // No process has this number: its editor was killed.
  write('dist-host/open/99999999/dist/index.html', 'older still');
  keepOwnBuild();
  // Removing the files first matters: writing over a hard-linked file would change the kept one
  // too, since both names share the same content.
  for (const built of ['dist', 'dist-engine']) rmSync(join(folder, built), { recursive: true });
  write('dist/assets/Export-b.js', 'the new dialog');
  write('dist-engine/drawing.js', 'the new worker');

  expect(await read('assets/Export-a.js')).toBe('the old dialog');
  expect(await read('dist-engine/drawing.js')).toBe('the old worker');
  // Written after the links were made, so the running editor does not know it.
  expect(await read('assets/Export-b.js')).toBe(404);
  const open = join(folder, 'dist-host', 'open');
  expect(readdirSync(open)).toEqual([`${process.pid}`]);
  // Sets off the clean-up that keepOwnBuild registered, without ending the test process.
  process.emit('exit', 0);
  expect(existsSync(join(open, `${process.pid}`))).toBe(false);
});
