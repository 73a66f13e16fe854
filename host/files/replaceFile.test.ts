/*
 * Tests `replaceFile` on real files in a temporary folder that is made anew for each test. The
 * same folder serves as `keepIn`, so its listing shows a forgotten draft as well as old content
 * left behind.
 */
import { spawnSync } from 'node:child_process';
import { watch } from 'node:fs';
import { chmod, mkdtemp, readdir, readFile, rm, stat, symlink, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { replaceFile } from './replaceFile';

let folder: string;
beforeEach(async () => {
  folder = await mkdtemp(join(tmpdir(), 'kelvra-test-'));
});
afterEach(() => rm(folder, { recursive: true }));

test('creates a file, even an empty one, and leaves nothing else', async () => {
  await replaceFile(join(folder, 'new.kelvraproj'), [new Uint8Array()], folder);
  expect(await readdir(folder)).toEqual(['new.kelvraproj']);
  expect(await readFile(join(folder, 'new.kelvraproj'))).toHaveLength(0);
});

test('keeps a replaced file’s permissions and the link it was reached by', async () => {
  const file = join(folder, 'real');
  const link = join(folder, 'link');
  await writeFile(file, 'the old and longer text');
  // The draft is a new file with permissions of its own, so these bits survive only if they are
  // copied from the old file.
  await chmod(file, 0o640);
  await symlink('real', link);
  // If the draft were renamed over the link itself, `real` would keep its old text and the link
  // would become a file.
  await replaceFile(link, [Buffer.from('new')], folder);
  expect(await readFile(file, 'utf8')).toBe('new');
  expect((await stat(file)).mode & 0o777).toBe(0o640);
  expect((await readdir(folder)).sort()).toEqual(['link', 'real']);
  expect(await readFile(link, 'utf8')).toBe('new');
});

test('fails with the system’s reason and the author’s file where nothing can be written', async () => {
  const lost = join(folder, 'none', 'file');
  // The call that fails is the creation of a draft, yet the message has to name the file that was
  // asked for.
  await expect(replaceFile(lost, [Buffer.from('x')], folder)).rejects.toThrow(
    `ENOENT: no such file or directory, write '${lost}'`,
  );
  await expect(replaceFile(folder, [Buffer.from('x')], folder)).rejects.toThrow('EISDIR');
});

test('a save clears away what killed programs left, but no living one’s work', async () => {
  const names: string[] = [];
  // The first number belongs to a living process, the parent; the second to one that had already
  // ended when `spawnSync` returned.
  for (const id of [process.ppid, spawnSync(process.execPath, ['-v']).pid]) {
    // The watcher must be set up before the save, since the draft is renamed away as soon as it is
    // written.
    const seen = watchDraft(folder);
    await replaceFile(join(folder, 'saved'), [Buffer.from('x')], folder);
    // Swapping only the process number in a real draft's name keeps the computer's part, without
    // which the cleaning would pass the file over.
    names.push((await seen).replace(`-${process.pid}-`, `-${id}-`));
  }
  for (const name of names) await writeFile(join(folder, name), 'half');
  await replaceFile(join(folder, 'saved'), [Buffer.from('y')], folder);
  expect((await readdir(folder)).sort()).toEqual([names[0], 'saved'].sort());
});

function watchDraft(place: string): Promise<string> {
  return new Promise((resolve) => {
    const watcher = watch(place, (_, name) => {
      // The final rename raises events for `saved` as well, and the name may be missing, so only a
      // draft's ending counts.
      if (!name?.endsWith('.tmp')) return;
      watcher.close();
      resolve(name);
    });
  });
}
