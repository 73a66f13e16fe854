/*
 * Provides the two fakes that tests need: the shell's module and an HTTP peer with scripted
 * answers. Both register their own cleanup with `afterAll`, so they must be called where the test
 * runner accepts hooks. The mocked functions can be overridden for a single call to play a
 * failure.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { afterAll, vi } from 'vitest';

/** A stand-in for the shell's module: a user folder, key storage, and a browser that does nothing. */
export function fakeShell() {
  const userData = mkdtempSync(join(tmpdir(), 'kelvra-account-'));
  afterAll(() => rmSync(userData, { recursive: true, force: true }));
  return {
    app: { getPath: () => userData },
    shell: { openExternal: vi.fn(async (_url: string) => {}) },
    safeStorage: {
      isEncryptionAvailable: vi.fn(() => true),
      getSelectedStorageBackend: vi.fn(() => 'gnome_libsecret'),
      encryptString: vi.fn((plain: string) => Buffer.from(plain).map((byte) => byte ^ 0x5a)),
      // Applying the same XOR twice restores the byte: 0x73 is stored as 0x29 and read back as
      // 0x73.
      decryptString: (bytes: Buffer) => Buffer.from(bytes.map((byte) => byte ^ 0x5a)).toString(),
    },
  };
}

export interface SeenRequest {
  readonly line: string;
  readonly headers: IncomingMessage['headers'];
  readonly body: string;
}

type Answer = { readonly status: number; readonly body: unknown };

/** A peer that answers as a test says and remembers what it was sent. */
export async function startPeer() {
  const seen: SeenRequest[] = [];
  const answers = new Map<string, Answer>();
  const server = createServer(async (request: IncomingMessage, response: ServerResponse) => {
    // Method, path and query form the key, as in "GET /a?b=1"; an answer must be set under exactly
    // that text, or the peer replies 404 with `{}`.
    const line = `${request.method} ${request.url}`;
    seen.push({ line, headers: request.headers, body: await text(request) });
    const { status, body } = answers.get(line) ?? { status: 404, body: {} };
    // A string goes out as it is, which lets a test send a body that is not JSON.
    response.writeHead(status).end(typeof body === 'string' ? body : JSON.stringify(body));
  });
  // Port 0 lets the system pick a free one, which is known only once the server listens.
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  // Open keep-alive connections would hold up the close, so they are cut.
  afterAll(() => server.close().closeAllConnections());
  const address = `http://127.0.0.1:${(server.address() as AddressInfo).port}`;
  return {
    address,
    seen,
    answer: (line: string, status: number, body: unknown) => answers.set(line, { status, body }),
  };
}
