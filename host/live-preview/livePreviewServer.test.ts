/*
 * Tests the live preview server from outside, with real HTTP requests and WebSockets over
 * loopback. `running` starts a server and `connect` gives a peer that records what it hears.
 * Whatever a test has to undo goes into `endings`, which is emptied after each test. Messages
 * arrive in their own time, so the tests poll with `vi.waitFor` where no reply can be awaited.
 */
import { once } from 'node:events';
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { get } from 'node:http';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Bonjour from 'bonjour-service';
import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { LivePreviewServer } from './livePreviewServer';

const allowedOrigin = 'chrome-extension://abcdefghijklmnopabcdefghijklmnop';
/**
 * Real files are needed, as the server reads a package from disk when it is fetched. The folder
 * serves all the tests and goes after the last one.
 */
const folder = mkdtempSync(join(tmpdir(), 'kelvra-live-'));
const endings: (() => unknown)[] = [];
vi.spyOn(console, 'log').mockImplementation(() => undefined);
vi.spyOn(console, 'warn').mockImplementation(() => undefined);
vi.spyOn(console, 'error').mockImplementation(() => undefined);

afterAll(() => rmSync(folder, { recursive: true, force: true }));

afterEach(async () => {
  // `splice(0)` empties the list while reading it, so the next test starts with none. In reverse
  // order, what was set up last ends first.
  for (const end of endings.splice(0).reverse()) await end();
});

/**
 * Port 0 has the system pick a free one, which `getStatus` tells after the start. The stop is
 * registered before the start, so it also runs when the start fails.
 */
async function running(port = 0) {
  const server = new LivePreviewServer({ port, bind: 'loopback', allowedOrigin });
  endings.push(() => server.stop());
  await server.start();
  return server;
}

const address = (server: LivePreviewServer, path = '') =>
  `127.0.0.1:${server.getStatus().port}${path}`;

/** A peer, with all it has heard. */
async function connect(server: LivePreviewServer, hello?: object, origin?: string) {
  const socket = new WebSocket(`ws://${address(server)}`, { origin });
  const heard: { type: string }[] = [];
  socket.on('message', (data) => heard.push(JSON.parse(String(data))));
  // Has to listen before the wait for `open`: a refused peer is closed right after opening, and a
  // later listener could miss it.
  const closed = once(socket, 'close').then(([code, reason]) => `${code} ${reason}`);
  await once(socket, 'open');
  const say = (message: unknown) => socket.send(JSON.stringify(message));
  const types = () => heard.map(({ type }) => type);
  // Without `hello` the peer is connected but not registered. With it, the wait for the answer
  // means the server knows the device when this returns.
  if (hello) {
    say({ type: 'device_info', ...hello });
    await vi.waitFor(() => expect(types()).toContain('connected'));
  }
  return { socket, heard, types, closed, say };
}

function filterFile(name: string, text = 'bytes') {
  const path = join(folder, name);
  writeFileSync(path, text);
  return path;
}

test('a phone registers, hears of the filter and fetches it, under any name', async () => {
  const server = await running();
  const fetchFilter = () => fetch(`http://${address(server, '/api/current-filter?now')}`);
  expect(await (await fetchFilter()).json()).toEqual({ error: 'No filter currently active' });
  // The broadcast throws because nobody is there, but the filter is set all the same: the next
  // fetch complains of the file and no longer of a missing filter.
  expect(() => server.broadcastPreview('gone', 'Early', 'effect')).toThrow(
    'No devices are connected — nothing received the message.',
  );
  expect(await (await fetchFilter()).json()).toEqual({ error: 'Filter file not found' });

  const phone = await connect(server, { deviceName: 'iPhone', osVersion: '19' });
  for (const name of ['plain.kelvra', 'say "hi" 你好 🎭.kelvra']) {
    server.broadcastPreview(filterFile(name), 'Glow', 'effect');
    const reply = await fetchFilter();
    expect(await reply.text()).toBe('bytes');
    const header = reply.headers.get('content-disposition') ?? '';
    const encoded = /filename\*=UTF-8''(.*)/.exec(header)?.[1];
    // The name comes either percent-encoded in `filename*` or plain in quotes. Whichever is used
    // has to give back the file's exact name.
    expect(encoded ? decodeURIComponent(encoded) : /"(.*)"/.exec(header)?.[1]).toBe(name);
  }
  // The socket message and the HTTP reply travel separately, so the last preview may arrive after
  // the fetch is done.
  await vi.waitFor(() =>
    expect(phone.heard.at(-1)).toEqual({
      type: 'preview',
      filterName: 'Glow',
      filterType: 'effect',
    }),
  );
  const info = await fetch(`http://${address(server, '/api/filter-info')}`);
  // `path` holds the file's name alone, without the folder it lies in.
  expect(await info.json()).toMatchObject({ name: 'Glow', path: 'say "hi" 你好 🎭.kelvra' });
  server.broadcastClear();
  expect((await fetchFilter()).status).toBe(404);
});

test('web pages other than the extension get nothing but an unreadable status', async () => {
  const server = await running();
  // Gives the status with the header that lets a page read the reply; null there means the browser
  // keeps the reply from the page.
  const statusOf = async (path: string, origin: string, method = 'GET') => {
    const reply = await fetch(`http://${address(server, path)}`, { method, headers: { origin } });
    return [reply.status, reply.headers.get('access-control-allow-origin')];
  };
  expect(await statusOf('/api/status', 'https://example.com')).toEqual([200, null]);
  expect(await statusOf('/api/filter-info', 'https://example.com')).toEqual([403, null]);
  expect(await statusOf('/api/status', 'https://example.com', 'OPTIONS')).toEqual([403, null]);
  expect(await statusOf('/api/status', allowedOrigin, 'OPTIONS')).toEqual([204, allowedOrigin]);
  expect(await statusOf('/api/filter-info', allowedOrigin)).toEqual([404, allowedOrigin]);

  // A page whose own name leads here counts as of one origin with us, and sends none.
  const { port } = server.getStatus();
  // Only the Host header is foreign; the request itself goes to this machine.
  const rebound = get({ port, path: '/api/status', headers: { host: `evil.example:${port}` } });
  const [reply] = await once(rebound, 'response');
  // `resume` discards the body, as an unread response would hold on to its connection.
  expect(reply.resume().statusCode).toBe(403);

  const foreign = await connect(server, undefined, 'https://example.com');
  // Sent in spite of the refusal, to show that the greeting of a refused peer registers nothing.
  foreign.say({ type: 'device_info', deviceName: 'Spy' });
  expect(await foreign.closed).toBe('4003 origin not allowed');
  expect(server.getStatus().connectedDevices).toBe(0);
  await connect(server, { kind: 'browser' }, allowedOrigin);
  expect(server.getConnectedDevices()[0]).toMatchObject({ deviceName: 'Unknown Device' });
});

test('phones of one name stay apart; a browser and a repeated greeting take their old place', async () => {
  const server = await running();
  const [phone] = await Promise.all([
    connect(server, { deviceName: 'iPhone' }),
    connect(server, { deviceName: 'iPhone' }),
  ]);
  const firstTab = await connect(server, { deviceName: 'Chrome', kind: 'browser' });
  await connect(server, { deviceName: 'Chrome', kind: 'browser' });
  expect(await firstTab.closed).toBe('1000 replaced by a newer connection');
  // Two phones and one browser entry, as the second tab took over the first one's.
  expect(server.getStatus().connectedDevices).toBe(3);
  phone.say({ type: 'device_info', deviceName: 'Renamed' });
  // The second "connected" shows that the new greeting has been handled; only then does the count
  // prove that no entry was added.
  await vi.waitFor(() => expect(phone.types()).toHaveLength(2));
  expect(server.getStatus().connectedDevices).toBe(3);
});

test('reports merge, takes pass through, and nonsense from the network does no harm', async () => {
  const server = await running();
  const clips: unknown[] = [];
  server.setBlendshapeClipHandler((clip) => clips.push(clip));
  const phone = await connect(server);
  // Sent before any greeting, and with a number for `frames`: the clip still has to reach the
  // handler unchanged.
  phone.say({ type: 'blendshape_clip', frames: 7 });
  for (const nonsense of [null, [], 5, 'text', { type: {} }, { type: 'profiling', perf: 1 }]) {
    phone.say(nonsense);
  }
  phone.socket.send('{');
  phone.say({ type: 'device_info', deviceName: 12, osVersion: null });
  phone.say({ type: 'profiling', device: { gpu: 'A' }, perf: { fps: 30, ms: 9 } });
  // 100,000 characters are over the limit of 64 * 1024 = 65,536, so the earlier `{ gpu: 'A' }` has
  // to stay.
  phone.say({ type: 'profiling', device: { flood: 'x'.repeat(100_000) } });
  phone.say({ type: 'profiling', perf: { fps: 60 }, device: 'none' });
  // Messages of one socket are handled in order, so once `fps` is 60 everything sent before has
  // been dealt with.
  await vi.waitFor(() => expect(server.getLastProfiling()?.perf?.fps).toBe(60));
  expect(server.getLastProfiling()).toEqual({
    deviceName: 'Unknown Device',
    device: { gpu: 'A' },
    perf: { fps: 60, ms: 9 },
    updatedAt: expect.any(Number),
  });
  expect(clips).toEqual([{ type: 'blendshape_clip', frames: 7 }]);
  const flood = await connect(server);
  flood.socket.on('error', () => undefined);
  // One MiB over the 32 MiB that the server takes in a message, so it has to end the connection.
  flood.socket.send(Buffer.alloc(33 * 1024 ** 2));
  await flood.closed;

  phone.socket.close();
  await vi.waitFor(() => expect(server.getStatus().connectedDevices).toBe(0));
  expect(server.getLastProfiling()?.perf?.fps).toBe(60);
});

test('another project drops the devices with a clear, the same one keeps them', async () => {
  const server = await running();
  server.setProjectName('Glow');
  const phone = await connect(server, { deviceName: 'iPhone' });
  server.broadcastPreview(filterFile('glow.kelvra'), 'Glow', 'effect');
  server.setProjectName('Glow');
  expect(server.getStatus()).toMatchObject({ connectedDevices: 1, currentFilter: 'Glow' });
  // A blank name counts as no project, which is a change from "Glow".
  server.setProjectName(' ');
  expect(await phone.closed).toBe('1000 project changed');
  // The order matters: the clear has to arrive before the connection closes.
  expect(phone.types()).toEqual(['connected', 'preview', 'clear']);
  expect(server.getStatus()).toMatchObject({ currentProject: null, currentFilter: null });
});

test('starts and stops take turns; a stop does not wait for a silent socket', async () => {
  const server = await running();
  const { port } = server.getStatus();
  const silent = await connect(server);
  // A paused socket does not read the server's close, so it never answers it. The stop has to cut
  // it off.
  silent.socket.pause();
  // The calls run in the order given. `started` belongs to the first start, which follows the
  // stop; the second one finds the server running.
  const [, started] = await Promise.all([server.stop(), server.start(), server.start()]);
  expect(started).toBe(true);
  expect(server.getStatus().isRunning).toBe(true);
  await server.stop();

  const other = createServer().listen(port, '127.0.0.1');
  await once(other, 'listening');
  const late = new LivePreviewServer({ port, bind: 'loopback' });
  endings.push(() => late.stop());
  await expect(late.start()).rejects.toThrow(
    `Live preview port ${port} is already in use. Close the other Studio instance or the app using that port, then retry.`,
  );
  await new Promise((resolve) => other.close(resolve));
  // The failed start must leave nothing behind that keeps the same server from starting once the
  // port is free.
  expect(await late.start()).toBe(true);
});

test('the project can be found on the network', async () => {
  const server = await running();
  // `ß` takes two bytes in UTF-8, so forty of them go past the 63 bytes a service name may have.
  // The process id tells this run's service from others on the network.
  const name = `Test ${process.pid}. ${'ß'.repeat(40)}`;
  server.setProjectName(name);
  const bonjour = new Bonjour();
  endings.push(() => bonjour.destroy());
  const browser = bonjour.find({ type: 'kelvra-preview' });
  await vi.waitFor(() => {
    // Asks again with each try, as the first query may have gone out before the service was
    // announced.
    browser.update();
    const found = browser.services.find((service) => service.name.includes(`${process.pid}`));
    expect(found).toMatchObject({ port: server.getStatus().port });
    expect(found?.txt).toMatchObject({ port: `${server.getStatus().port}` });
    // The dot comes back as a dash, and the cut has to fall between whole characters: half a `ß`
    // would not match.
    expect(found?.name).toMatch(/^Kelvra Studio - Test \d+- ß+$/);
  });
});
