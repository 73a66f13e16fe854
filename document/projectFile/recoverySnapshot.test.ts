/*
 * Runs the recovery snapshot functions against a host whose disk is a Map, and checks the wording
 * of ages at its rounding edges. Each test starts with an empty disk and a fresh writeFile mock,
 * which a test can replace to make chosen writes fail. The snapshot module keeps its job queue
 * between tests, so each test awaits the jobs it starts.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { formatRecoveryAge } from './recoveryAge';
import {
  clearRecoverySnapshot,
  readRecoverySnapshot,
  writeRecoverySnapshot,
} from './recoverySnapshot';

const project = (name: string) => ({ name, manifest: { name }, assets: [] });
const metaPath = '/data/recovery.json';
const projectPath = '/data/recovery.kelvraproj';

let disk: Map<string, Uint8Array>;
let writeFile: ReturnType<typeof vi.fn>;

beforeEach(() => {
  disk = new Map();
  writeFile = vi.fn(async (path: string, bytes: Uint8Array) => disk.set(path, bytes));
  const readFile = async (path: string) => {
    // A missing file rejects, so reading before anything was written takes the error path of the
    // metadata reader.
    if (!disk.has(path)) throw new Error('ENOENT');
    return disk.get(path);
  };
  vi.stubGlobal('window', { hostApi: { getPath: async () => '/data', readFile, writeFile } });
});
afterEach(() => vi.unstubAllGlobals());

it('gives back what was written, until it is cleared', async () => {
  expect(await readRecoverySnapshot()).toBeUndefined();
  expect(await writeRecoverySnapshot(project('a'), '/a.kelvraproj')).toBe(true);
  expect(await readRecoverySnapshot()).toMatchObject({
    ...project('a'),
    meta: { name: 'a', sourcePath: '/a.kelvraproj', savedAt: expect.any(Number) },
  });
  await clearRecoverySnapshot();
  expect(await readRecoverySnapshot()).toBeUndefined();
  // Clearing empties the metadata file alone; the project copy keeps its bytes but is no longer
  // offered.
  expect(disk.get(projectPath)).not.toHaveLength(0);
});

it('never pairs a copy with the path of another project', async () => {
  await writeRecoverySnapshot(project('a'), '/a.kelvraproj');
  writeFile.mockImplementation(async (path: string, bytes: Uint8Array) => {
    // Only metadata with content fails. Clearing writes zero bytes to the same path and must still
    // get through.
    if (path === metaPath && bytes.length > 0) throw new Error('disk full');
    disk.set(path, bytes);
  });
  // Name and path match the stored metadata, so that is left in place and still describes the copy
  // after the failed write.
  expect(await writeRecoverySnapshot(project('a'), '/a.kelvraproj')).toBe(false);
  expect(await readRecoverySnapshot()).toMatchObject({ name: 'a' });

  // Here the path differs, so the old metadata is emptied before the new copy is written. The
  // failed write then leaves no metadata, and nothing is offered.
  expect(await writeRecoverySnapshot(project('a'), '/b.kelvraproj')).toBe(false);
  expect(await readRecoverySnapshot()).toBeUndefined();
});

it('stays cleared when a snapshot was still being written', async () => {
  // Deliberately not awaited: the clear is asked for while the write is pending and has to take
  // its turn after it.
  const writing = writeRecoverySnapshot(project('a'), null);
  await clearRecoverySnapshot();
  expect(await writing).toBe(true);
  expect(await readRecoverySnapshot()).toBeUndefined();
});

it('never throws: without a host, with a failing one, or over damaged files', async () => {
  // The metadata parses, so reading gets as far as the project copy, and it is those 40 zero bytes
  // that fail.
  disk.set(metaPath, new TextEncoder().encode('{"name":"a"}'));
  disk.set(projectPath, new Uint8Array(40));
  expect(await readRecoverySnapshot()).toBeUndefined();

  const failing = vi.fn().mockRejectedValue(new Error('gone'));
  // No host at all, a host without the needed methods, and one whose calls all reject.
  const hosts = [undefined, {}, { getPath: failing, readFile: failing, writeFile: failing }];
  for (const hostApi of hosts) {
    vi.stubGlobal('window', { hostApi });
    expect(await writeRecoverySnapshot(project('a'), null)).toBe(false);
    expect(await readRecoverySnapshot()).toBeUndefined();
    await expect(clearRecoverySnapshot()).resolves.toBeUndefined();
  }
});

it.each([
  [-5, 'less than a minute ago'],
  [0.5, 'less than a minute ago'],
  [1, 'a minute ago'],
  [1.5, '2 minutes ago'],
  [59, '59 minutes ago'],
  [89, 'an hour ago'],
  [90, '2 hours ago'],
])('%d minutes are %s', (minutes, phrase) => {
  // Both times are passed in, so the clock plays no part. 89 minutes are 1.48 hours and round to
  // 1; 90 are 1.5 and round to 2.
  expect(formatRecoveryAge(1e12, 1e12 + minutes * 60_000)).toBe(phrase);
});
