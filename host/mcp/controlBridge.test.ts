/*
 * Runs a real `ControlBridge` on a local port against a made-up editor window. Its page notes the
 * tool calls it is sent in `asked` and doesn't answer them; a test does that through `reply`,
 * which raises the IPC event that carries results back. `call` plays the agent and reads port and
 * token anew from the handshake file, so it follows whichever bridge wrote that file last. Before
 * each test the list is emptied, the window restored and the bridge started.
 */
import { existsSync, mkdtempSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { app, type BrowserWindow, ipcMain } from 'electron';
import { afterAll, afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { AgentToolCall } from '../../bridge/aiRecords';
import { pageAddress } from '../pageAddress';
import { ControlBridge } from './controlBridge';

const folder = mkdtempSync(join(tmpdir(), 'kelvra-mcp-'));
const handshake = join(folder, 'kelvra-mcp.json');
// The bridge builds the file's path from this folder, so the tests leave the real user data alone.
vi.spyOn(app, 'getPath').mockReturnValue(folder);
vi.spyOn(console, 'log').mockImplementation(() => undefined);
afterAll(() => rmSync(folder, { recursive: true, force: true }));

const asked: AgentToolCall[] = [];
/**
 * The promise of `executeJavaScript` never settles by default, so an evaluation stays open until
 * the bridge stops or a test sets another outcome.
 */
const page = {
  isDestroyed: () => false,
  send: (_channel: string, call: AgentToolCall) => asked.push(call),
  executeJavaScript: vi.fn((_code: string): Promise<unknown> => new Promise(() => {})),
};
const editor = { isDestroyed: () => false, webContents: page } as unknown as BrowserWindow;
const origin = { sender: page, senderFrame: { url: pageAddress() } };
const reply = (id: number, answer: unknown) => ipcMain.emit('mcp:toolResult', origin, id, answer);

/**
 * The bridge asks for the window through a function, so setting this to null closes the editor for
 * it without a restart.
 */
let window: BrowserWindow | null = editor;
const bridge = new ControlBridge();
const open = () => JSON.parse(readFileSync(handshake, 'utf8')) as { port: number; token: string };

/**
 * Headers in `shown` come after the token and can replace it. A string body goes out as it is,
 * which lets a test send something that isn't JSON.
 */
async function call(line: string, body?: unknown, shown: Record<string, string> = {}) {
  const { port, token } = open();
  const [method, path] = line.split(' ');
  const response = await fetch(`http://127.0.0.1:${port}${path}`, {
    method,
    headers: { 'x-kelvra-mcp-token': token, ...shown },
    ...(body !== undefined && { body: typeof body === 'string' ? body : JSON.stringify(body) }),
  });
  return [response.status, await response.json()];
}

beforeEach(() => {
  asked.length = 0;
  window = editor;
  // Port 0 lets the system choose a free one. Returning the promise makes the test wait until the
  // handshake file is written.
  return bridge.start(() => window, 0);
});
// Also runs after tests that stopped the bridge themselves; a second stop finds no server and
// returns.
afterEach(() => bridge.stop());

test('only who knows the token of this start is answered', async () => {
  const old = { 'x-kelvra-mcp-token': open().token };
  expect(await call('GET /health')).toEqual([200, { ok: true, hasWindow: true }]);
  await bridge.stop();
  expect(existsSync(handshake)).toBe(false);
  // Leaves a file with wider rights in place. A mode given while writing applies only to a file
  // that is newly created, so this checks that the old rights don't survive.
  writeFileSync(handshake, 'readable by all', { mode: 0o644 });
  await bridge.start(() => window, 0);
  if (process.platform !== 'win32') expect(statSync(handshake).mode & 0o777).toBe(0o600);
  const refusal = [401, { error: 'bad or missing token' }];
  expect(await call('GET /health', undefined, old)).toEqual(refusal);
  // The body is no JSON either, so a 401 shows that the token is checked first.
  expect(await call('POST /tool', 'no JSON', { 'x-kelvra-mcp-token': '' })).toEqual(refusal);
  expect(asked).toEqual([]);
});

test('calls wait side by side, each for its own answer', async () => {
  const tool = call('POST /tool', { name: 'look', args: { side: 'left' } });
  // Waiting here fixes the order: the tool call is the first entry in `asked`, the list the
  // second.
  await vi.waitFor(() => expect(asked).toHaveLength(1));
  const list = call('GET /tools');
  await vi.waitFor(() => expect(asked).toHaveLength(2));
  const [first, second] = asked;
  expect(first).toMatchObject({ name: 'look', args: { side: 'left' } });
  expect(second).toMatchObject({ name: '__list_tools__', args: {} });
  // An answer under an id that neither call carries must settle neither of them.
  reply(0, 'never asked');
  // Answered in reverse order, so the results can only match by id.
  reply(second!.id, [{ name: 'look' }]);
  reply(first!.id, { error: 'Blind' });
  expect(await list).toEqual([200, { tools: [{ name: 'look' }] }]);
  expect(await tool).toEqual([200, { result: { error: 'Blind' } }]);
});

test('what can’t be answered says why', async () => {
  expect(await call('POST /tool', {})).toEqual([400, { error: 'missing tool name' }]);
  expect(await call('POST /eval', { expr: '' })).toEqual([400, { error: 'missing expr' }]);
  expect((await call('POST /tool', '{'))[0]).toBe(400);
  expect((await call('GET /constructor'))[0]).toBe(404);
  // 9 MiB are 9,437,184 bytes, above the limit of 8,388,608. As JSON the blanks would have been
  // refused with 400 instead.
  expect((await call('POST /tool', ' '.repeat(9 * 1024 ** 2)))[0]).toBe(413);
  page.executeJavaScript.mockRejectedValueOnce(new Error('An object could not be cloned.'));
  const unclonable = [500, { error: 'An object could not be cloned.' }];
  expect(await call('POST /eval', { expr: 'window' })).toEqual(unclonable);
  window = null;
  expect(await call('GET /health')).toEqual([200, { ok: true, hasWindow: false }]);
  expect(await call('POST /eval', {})).toEqual([503, { error: 'Studio window is not open' }]);
});

test('a stop answers who still waits, and the file is gone at once', async () => {
  const calls = [call('POST /tool', { name: 'look' }), call('POST /eval', { expr: '1' })];
  // Both calls must have reached the page before the stop, or there would be nothing waiting to be
  // answered.
  await vi.waitFor(() => {
    expect(asked).toHaveLength(1);
    expect(page.executeJavaScript).toHaveBeenCalledWith(expect.stringContaining('1'));
  });
  // Not awaited yet: the file has to be gone once the part before the first pause has run.
  const stopped = bridge.stop();
  expect(existsSync(handshake)).toBe(false);
  await stopped;
  // The stop settles waiting calls with a result that holds an error, not with a rejection, hence
  // 200 and not 500.
  const answer = [200, { result: { error: 'bridge stopped' } }];
  expect(await Promise.all(calls)).toEqual([answer, answer]);
});

test('a taken or wrong port leaves no bridge and no file behind', async () => {
  const other = new ControlBridge();
  const { port } = open();
  // The first bridge goes on running and holds the port. With its file removed, any file found
  // afterwards would come from the failed start.
  rmSync(handshake);
  await expect(other.start(() => window, port)).rejects.toThrow(`Port ${port} is already in use.`);
  expect(existsSync(handshake)).toBe(false);
  // Above 65535, the highest port. No port is passed below, so the setting is read.
  vi.stubEnv('KELVRA_MCP_PORT', '88990');
  await expect(other.start(() => window)).rejects.toThrow('KELVRA_MCP_PORT must be a port number');
  vi.unstubAllEnvs();
  await other.start(() => window, 0);
  // The file now names the second bridge, so this call reaches that one although both are running.
  expect(await call('GET /health')).toEqual([200, { ok: true, hasWindow: true }]);
  await other.stop();
});
