/*
 * Checks that a save which has to write over a file in place loses nothing when it fails or its
 * process is killed. A small program is bundled once and run as a child process for each save,
 * with one method of its file handles replaced so that it breaks off at a chosen call. Before each
 * test the file is reset in a folder that refuses new files. Afterwards this process looks at what
 * the child left, following a repair where the child was killed.
 */
import { spawnSync } from 'node:child_process';
import {
  chmodSync,
  chownSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { build } from 'esbuild';
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest';
import { restoreUnfinished } from './writeInPlace';

/** Saves a file, and breaks off at the chosen call on the file's handle. */
const program = `
  import { open } from 'node:fs/promises';
  import { replaceFile } from './replaceFile';
  const [target, keepIn, call, turn, how] = process.argv.slice(2);
  const probe = await open(target);
  const handles = Object.getPrototypeOf(probe);
  await probe.close();
  const original = handles[call];
  let turns = Number(turn);
  handles[call] = async function (bytes, at, length, place) {
    turns -= 1;
    if (turns !== 0) return original.apply(this, arguments);
    if (call === 'write') await original.call(this, bytes, at, length >> 1, place);
    if (how === 'kill') process.kill(process.pid, 'SIGKILL');
    throw Object.assign(new Error('ENOSPC: no space left on device, write'), { code: 'ENOSPC' });
  };
  await replaceFile(target, [Buffer.from('the new content')], keepIn);`;

/**
 * Root is not held back by permission bits, so under root the child runs with this id instead;
 * otherwise the closed folder would refuse nothing.
 */
const nobody = 65_534;
const isRoot = process.getuid?.() === 0;
const oldContent = 'the old and longer content';
let folder: string;
let target: string;
const path = (name: string) => join(folder, name);

beforeAll(async () => {
  folder = mkdtempSync(join(tmpdir(), 'kelvra-test-'));
  // `mkdtemp` makes a folder that only its owner may enter, but the child may run as another user
  // and has to reach the program and the files.
  chmodSync(folder, 0o755);
  await build({
    stdin: { contents: program, resolveDir: import.meta.dirname },
    outfile: path('program.mjs'),
    bundle: true,
    platform: 'node',
    format: 'esm',
  });
  mkdirSync(path('shared'));
  mkdirSync(path('own'));
  target = path('shared/filter.kelvraproj');
});
beforeEach(() => {
  chmodSync(path('shared'), 0o755);
  writeFileSync(target, oldContent);
  rmSync(path('own'), { recursive: true });
  mkdirSync(path('own'));
  // The folder takes no new files, but its one file may be written.
  for (const each of isRoot ? [target, path('own')] : []) chownSync(each, nobody, nobody);
  // With the folder closed, no draft can be made beside the file, and `replaceFile` has to fall
  // back on `writeInPlace`.
  chmodSync(path('shared'), 0o555);
});
afterAll(() => {
  // Nothing can be removed from a folder without write permission on it.
  chmodSync(path('shared'), 0o755);
  rmSync(folder, { recursive: true });
});

/**
 * Takes the method's name, the number of the call to break off at, and how. Turn 0 never breaks
 * off: the first call brings the counter to -1, and it only falls from there.
 */
function save(...breaksOff: string[]) {
  const args = [path('program.mjs'), target, path('own'), ...breaksOff];
  return spawnSync(process.execPath, args, isRoot ? { uid: nobody, gid: nobody } : {});
}

const content = () => readFileSync(target, 'utf8');
/**
 * The outer folder may stay behind empty, but anything inside it is listed and fails the test.
 */
const kept = () =>
  readdirSync(path('own'), { recursive: true }).filter((name) => name !== 'unfinished-saves');

test('a file in a folder that takes no others is saved', () => {
  expect(save('write', '0').status).toBe(0);
  expect([content(), kept()]).toEqual(['the new content', []]);
});

test('a full disk leaves the old content', () => {
  // The broken call still writes 7 of the 15 new bytes, so the file is already damaged when the
  // error comes. The second `write` works and puts the old content back.
  const { status, stderr } = save('write', '1', 'fail');
  expect(status).toBe(1);
  expect(String(stderr)).toContain(`ENOSPC: no space left on device, write '${target}'`);
  expect([content(), kept()]).toEqual([oldContent, []]);
});

// The old content and the note are flushed first, each with a `sync` of its own.
test.each([
  ['sync', '1', oldContent],
  ['sync', '2', oldContent],
  ['write', '1', oldContent],
  ['truncate', '1', oldContent],
  ['sync', '3', 'the new content'],
])('killed at %s %s, the file is whole after the next start', async (call, turn, whole) => {
  expect(save(call, turn, 'kill').signal).toBe('SIGKILL');
  // Killed at `truncate`, the file holds 15 new bytes and 11 old ones; its digest does not match
  // the note, so the copy is put back. At the third `sync` the content is already complete, the
  // digest matches, and the new content stays.
  await restoreUnfinished(path('own'));
  expect([content(), kept()]).toEqual([whole, []]);
});
