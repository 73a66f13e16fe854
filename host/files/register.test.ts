/*
 * Runs the file handlers without Electron: dialogs and shell are mocks, and `handle` is replaced
 * by the `set` of a map, so a test can call a handler by its channel with a made-up event. Reads
 * and writes go to real files in one temporary folder that the tests share. `sender` plays the
 * page throughout, which matters for file parts, as these are kept by page.
 */
import { EventEmitter } from 'node:events';
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test, vi } from 'vitest';
import type { RequestChannel } from '../../bridge/channels';
import { writeLargeFile } from '../../bridge/writeLargeFile';
import { registerFileHandlers } from './register';

/**
 * Vitest moves `vi.mock` above the imports, so what its factories use must be hoisted with it.
 */
const { channels, dialog, shell } = vi.hoisted(() => ({
  channels: new Map<string, (...args: unknown[]) => unknown>(),
  dialog: { showOpenDialog: vi.fn(), showSaveDialog: vi.fn() },
  shell: { showItemInFolder: vi.fn(), openExternal: vi.fn() },
}));
vi.mock('electron', () => ({ app: { getPath: () => '' }, screen: {}, dialog, shell }));
// The handlers are stored bare, so an error shows up here as a rejection and not as the `failure`
// that a page would get.
vi.mock('../ipc', () => ({ handle: channels.set.bind(channels) }));

registerFileHandlers();
const sender = new EventEmitter();
/**
 * Being `async`, this also turns a direct throw, such as that of `takeFileParts`, into a
 * rejection. A channel without a handler would give undefined, which `toBeNull` does not accept.
 */
const call = async (channel: RequestChannel, ...args: unknown[]) =>
  channels.get(channel)?.({ sender }, ...args);

const folder = mkdtempSync(join(tmpdir(), 'kelvra-test-'));
afterAll(() => rmSync(folder, { recursive: true }));
/**
 * `b.png` stands before `a.png` so that a sorted result would fail the test. The third file is
 * never created.
 */
const [first, second, missing] = ['b.png', 'a.png', 'none.png'].map((name) => join(folder, name));
for (const path of [first!, second!]) writeFileSync(path, path);

test('gives the chosen files in order, null for a cancelled dialog, the error for a lost file', async () => {
  dialog.showOpenDialog.mockResolvedValueOnce({ canceled: false, filePaths: [first, second] });
  expect(await call('dialog:openFiles')).toEqual([
    { filePath: first, fileName: 'b.png', data: Buffer.from(first!) },
    { filePath: second, fileName: 'a.png', data: Buffer.from(second!) },
  ]);
  dialog.showOpenDialog.mockResolvedValueOnce({ canceled: false, filePaths: [first, missing] });
  await expect(call('dialog:openFiles')).rejects.toThrow('ENOENT');

  dialog.showOpenDialog.mockResolvedValue({ canceled: true, filePaths: [] });
  dialog.showSaveDialog.mockResolvedValue({ canceled: true, filePath: '' });
  for (const channel of ['openFile', 'openFiles', 'openDirectory', 'saveFile'] as const) {
    expect(await call(`dialog:${channel}`), channel).toBeNull();
  }
});

test('logs failed reads and writes, but not a file that is simply missing', async () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  await expect(call('fs:readFile', missing)).rejects.toThrow('ENOENT');
  expect(log).not.toHaveBeenCalled();
  // A folder exists but cannot be read as a file, which gives an error other than ENOENT and so
  // must be logged.
  await expect(call('fs:readFile', folder)).rejects.toThrow('EISDIR');
  expect(log).toHaveBeenLastCalledWith('Error reading file:', expect.any(Error));
  await expect(call('fs:writeFile', folder, [1])).rejects.toThrow('EISDIR');
  expect(log).toHaveBeenLastCalledWith('Error writing file:', expect.any(Error));

  expect(await call('fs:revealItem', missing)).toBe(false);
  expect(await call('fs:revealItem', first)).toBe(true);
  expect(shell.showItemInFolder.mock.calls).toEqual([[first]]);
  log.mockRestore();
});

test('a large file comes in parts, and what a page leaves behind is never written', async () => {
  const path = join(folder, 'large');
  // Each part is filled with its own number, so a lost or swapped one would show. One is empty,
  // and the sizes add up to the 17,000,075 bytes expected at the end.
  const parts = [5, 9_000_000, 0, 8_000_000, 70].map((size, i) => new Uint8Array(size).fill(i + 1));
  const host = {
    // The bridge copies what it is given before the page goes on.
    sendFilePart: (id: string, bytes: Uint8Array) =>
      call('fs:sendFilePart', id, bytes.slice()) as Promise<void>,
    writeFile: (...args: unknown[]) => call('fs:writeFile', ...args) as Promise<true>,
  };
  await writeLargeFile(host, path, parts);
  expect(Buffer.compare(readFileSync(path), Buffer.concat(parts))).toBe(0);

  await call('fs:sendFilePart', 'id', [1]);
  // Leaving the page drops the part kept under `id`. The write that names this id is then refused
  // before the file is touched, so the large file keeps its length.
  sender.emit('did-navigate');
  await expect(call('fs:writeFile', path, [2], 'id')).rejects.toThrow('lost');
  expect(readFileSync(path)).toHaveLength(17_000_075);
});

test('has neither place nor handle before there is a main window', async () => {
  expect(await call('window:contentBounds')).toBeNull();
  expect(await call('window:nativeHandle')).toBeNull();
});
