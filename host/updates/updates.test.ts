/*
 * Exercises the update check, the installer download and the background schedule, the first two
 * against a real HTTP server on this machine. A test puts its reply into `answer`, then calls the
 * code with an address on that server, and may swap the reply between calls. Server and folder are
 * made anew for each test, so no file or connection carries over.
 */
import { createHash } from 'node:crypto';
import { existsSync, mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { createServer, type RequestListener, type Server } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { UpdateDownloadProgress } from '../../bridge/hostRecords';
import {
  checkInBackground,
  updaterFirstCheckDelayMs,
  updaterIntervalMs,
} from './backgroundUpdates';
import { checkForUpdate } from './checkForUpdate';
import { downloadUpdate, installerExtension } from './downloadUpdate';

let server: Server;
let address: string;
let answer: RequestListener;
let folder: string;
beforeEach(async () => {
  folder = mkdtempSync(join(tmpdir(), 'kelvra-test-'));
  // The arrow function looks up `answer` at each request; handing over `answer` itself would fix
  // the value it had before the test set it.
  server = createServer((request, response) => answer(request, response));
  // Port 0 lets the system pick a free port, which can be read only once the server listens.
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
});
afterEach(() => {
  // `close` only stops new connections; ones that are kept alive or cut off halfway have to be
  // ended separately.
  server.closeAllConnections();
  server.close();
  rmSync(folder, { recursive: true });
});

/**
 * A function, because `address` is not known until `beforeEach` has run.
 */
const program = () =>
  ({ version: '1.2.0', platform: 'darwin', consoleBaseUrl: `${address}/api/v1` }) as const;

test('asks for this version, platform and channel and fills in the version', async () => {
  let asked = '';
  answer = (request, response) => {
    asked = request.url ?? '';
    // The reply leaves its version empty, so the 1.2.0 expected below can only come from the
    // program's own details.
    response.end('{"success":true,"data":{"updateAvailable":false,"currentVersion":""}}');
  };
  expect(await checkForUpdate(program(), 'beta & more')).toEqual({
    ok: true,
    data: { updateAvailable: false, currentVersion: '1.2.0' },
  });
  // The platform `darwin` is sent as `macos`, and the `&` in the channel is escaped so that it
  // cannot begin another parameter.
  expect(asked).toBe(
    '/api/v1/customer/studio/update-check?currentVersion=1.2.0&platform=macos&channel=beta+%26+more',
  );
});

test('every failed check says why', async () => {
  // Each case holds the status, the body and the expected error: the server's own message, a body
  // that is not JSON, JSON without an object, a success without data, and an update without an
  // address to download.
  const cases: [number, string, string][] = [
    [503, '{"error":{"message":"Resting."}}', 'Resting.'],
    [503, '<html>', 'Unexpected response from update server (HTTP 503).'],
    [200, 'null', 'Update check failed (HTTP 200).'],
    [200, '{"success":true,"data":null}', 'Update check failed (HTTP 200).'],
    [
      200,
      '{"success":true,"data":{"updateAvailable":true,"download":{"url":""}}}',
      'An update is published but no installer is available yet.',
    ],
  ];
  for (const [status, body, error] of cases) {
    answer = (_request, response) => response.writeHead(status).end(body);
    expect(await checkForUpdate(program())).toEqual({ ok: false, error });
  }
  expect(await checkForUpdate({ ...program(), platform: 'linux' })).toEqual({
    ok: false,
    error: 'Updates are not available for this platform (linux).',
  });
  // Nothing is expected to listen on port 1. The wording of a refused connection varies, so the
  // test asks only for some text.
  const nobody = { ...program(), consoleBaseUrl: 'http://127.0.0.1:1' };
  expect(await checkForUpdate(nobody)).toMatchObject({ ok: false, error: expect.any(String) });
});

const installer = Buffer.alloc(3_000_000, 'installer');
const sha256 = createHash('sha256').update(installer).digest('hex');

test('downloads an installer once its digest is right, one at a time', async () => {
  answer = (_request, response) =>
    response.writeHead(200, { 'content-length': installer.length }).end(installer);
  const seen: UpdateDownloadProgress[] = [];
  // A published digest may carry a prefix and capital letters; both must be accepted as the same
  // digest.
  const published = { url: `${address}/studio.dmg`, sha256: `SHA256:${sha256.toUpperCase()}` };
  // Not awaited yet, so that the second call arrives while this download is still running.
  const first = downloadUpdate(published, (progress) => seen.push(progress), folder);
  await expect(downloadUpdate(published, () => {}, folder)).rejects.toThrow('already');
  const path = await first;
  expect(path).toBe(join(folder, 'kelvra-studio-update.dmg'));
  expect(readFileSync(path).equals(installer)).toBe(true);
  expect(seen.at(-1)).toEqual({ received: 3_000_000, total: 3_000_000, fraction: 1 });

  // A later, corrupted download must not touch the installer that was checked.
  answer = (_request, response) => {
    // Two writes without a content length: 9 and 5 bytes give the 14 received, while the total
    // stays 0 and so does the fraction.
    response.write('something');
    response.end(' else');
  };
  // Emptied so that the last entry seen below belongs to the second download.
  seen.length = 0;
  await expect(
    downloadUpdate(published, (progress) => seen.push(progress), folder),
  ).rejects.toThrow('Downloaded installer failed its checksum check and was discarded.');
  expect(seen.at(-1)).toEqual({ received: 14, total: 0, fraction: 0 });
  expect(readFileSync(path).equals(installer)).toBe(true);
  // A single entry shows that the failed attempt left no partial file next to the checked
  // installer.
  expect(readdirSync(folder)).toHaveLength(1);
});

test('a failed download leaves no file', async () => {
  const url = `${address}/studio`;
  const target = join(folder, 'updates');
  await expect(downloadUpdate({ url, sha256: '' }, () => {}, target)).rejects.toThrow(
    'No installer to download.',
  );
  // The refusal comes before the folder is created, let alone a request sent.
  expect(existsSync(target)).toBe(false);
  answer = (_request, response) => response.writeHead(404).end('gone');
  await expect(downloadUpdate({ url, sha256 }, () => {}, target)).rejects.toThrow(
    'Download failed (HTTP 404).',
  );
  answer = (_request, response) => {
    response.writeHead(200, { 'content-length': installer.length });
    // Promises 3,000,000 bytes but cuts the connection after 1,000, once the first piece has been
    // written.
    response.write(installer.subarray(0, 1000), () => response.destroy());
  };
  await expect(downloadUpdate({ url, sha256 }, () => {}, target)).rejects.toThrow();
  // By now the folder exists, but the partial file has been removed from it.
  expect(readdirSync(target)).toEqual([]);
});

test('names the installer by its address or platform', () => {
  // Only the end of the path counts: neither the dot in `v1.2` nor the `.zip` in the query may
  // decide. Without a usable extension or a complete address, the platform does.
  expect(installerExtension('https://a.example/v1.2/Studio.pkg?x=.zip')).toBe('.pkg');
  expect(installerExtension('https://a.example/v1.2/latest', 'win32')).toBe('.exe');
  expect(installerExtension('nonsense.pkg', 'darwin')).toBe('.dmg');
});

test('looks for updates soon after the start, then every four hours, whatever fails', async () => {
  // Fake timers make hours pass at once; the async variants also let rejected promises settle
  // between two checks.
  vi.useFakeTimers();
  const log = vi.spyOn(console, 'error').mockImplementation(() => {});
  const updater = {
    autoDownload: false,
    autoInstallOnAppQuit: false,
    on: vi.fn(),
    checkForUpdatesAndNotify: vi.fn().mockRejectedValue(new Error('no feed')),
  };
  checkInBackground(updater);
  await vi.advanceTimersByTimeAsync(updaterFirstCheckDelayMs);
  expect(updater.checkForUpdatesAndNotify).toHaveBeenCalledTimes(1);
  await vi.advanceTimersByTimeAsync(2 * updaterIntervalMs);
  // One early check and two intervals make three, although each check before had failed.
  expect(updater.checkForUpdatesAndNotify).toHaveBeenCalledTimes(3);
  expect(log).toHaveBeenCalledWith('[updater] check failed:', 'no feed');
  log.mockRestore();
  vi.useRealTimers();
});
