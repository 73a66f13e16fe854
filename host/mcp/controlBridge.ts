/*
 * Serves HTTP on the loopback address for an agent on the same machine. `start` opens the port
 * first and then writes port and token to the handshake file; `stop` removes the file, settles the
 * calls still waiting and closes the connections. A request passes the token check, the size limit
 * and the JSON parser before `answerAgent` sees it. The `server` field marks a bridge as running
 * or starting, and tells a start whether a stop came in between.
 */
import { randomBytes, timingSafeEqual } from 'node:crypto';
import { rmSync } from 'node:fs';
import { createServer, type IncomingMessage, type Server, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { join } from 'node:path';
import { setImmediate as nextRound } from 'node:timers/promises';
import { app, type BrowserWindow } from 'electron';
import { parseJson } from '../../base/parseJson';
import type { McpControlBridge } from '../backgroundServers';
import { failureMessage } from '../failureMessage';
import { writeOwnFile } from '../files/writeOwnFile';
import { isPort } from '../isPort';
import { answerAgent, type BridgeReply, refuse } from './agentRoutes';
import { PageRelay } from './pageRelay';

const tokenHeader = 'x-kelvra-mcp-token';
const largestBodyBytes = 8 * 1024 ** 2;

const handshakePath = () => join(app.getPath('userData'), 'kelvra-mcp.json');

type FindWindow = () => BrowserWindow | null;

/**
 * Lets an agent on this machine call the assistant's tools over HTTP. It learns port and token from a
 * file that only the author's own programs can read, and shows the token with every request.
 */
export class ControlBridge implements McpControlBridge {
  private server: Server | null = null;
  private readonly relay = new PageRelay();

  async start(getWindow: FindWindow, port = chosenPort()): Promise<void> {
    if (this.server) return;
    // 24 bytes give 48 hex digits. They are drawn anew at each start, so a token from an earlier
    // one no longer works.
    const token = randomBytes(24).toString('hex');
    const server = createServer((request, response) => {
      this.answer(request, token, getWindow)
        .then((reply) => send(response, reply, request.complete))
        .catch((error: unknown) => send(response, refuse(500, failureMessage(error)), false));
    });
    // Set before the port is open, so a second `start` returns early and a `stop` in the meantime
    // finds the server.
    this.server = server;
    try {
      await new Promise<void>((listening, failed) => {
        server.once('error', failed).listen(port, '127.0.0.1', listening);
      });
      // A stop during the wait has already removed the file; writing it now would announce a
      // closed bridge.
      if (this.server !== server) throw new Error('stopped while it started');
      // The port is read back, because a start with port 0 learns the real one only here.
      const { port: openPort } = server.address() as AddressInfo;
      writeOwnFile(handshakePath(), JSON.stringify({ port: openPort, token }));
      console.log(`[mcp-bridge] listening on 127.0.0.1:${openPort}`);
    } catch (error) {
      server.close();
      // After a stop, a newer start may own the field by now, and its server must stay.
      if (this.server === server) this.server = null;
      if ((error as NodeJS.ErrnoException).code !== 'EADDRINUSE') throw error;
      throw new Error(
        `Port ${port} is already in use. Close the program that uses it, or set KELVRA_MCP_PORT to another.`,
      );
    }
  }

  async stop(): Promise<void> {
    // The program may end at the first pause: until then the file has to be gone.
    removeHandshake();
    this.relay.stop();
    const { server } = this;
    // Cleared before the first pause, so a new start isn't turned away while the old server is
    // closing.
    this.server = null;
    if (!server) return;
    const closed = new Promise((resolve) => server.close(resolve));
    // The relay has just settled the waiting calls. One round of the event loop lets their replies
    // go out before the connections are cut.
    await nextRound();
    // Connections kept alive by clients could otherwise hold up `closed`.
    server.closeAllConnections();
    await closed;
  }

  private async answer(
    request: IncomingMessage,
    token: string,
    getWindow: FindWindow,
  ): Promise<BridgeReply> {
    // Comes before the body is read, so a caller without the token can't make the program collect
    // up to 8 MB.
    if (!isToken(request.headers[tokenHeader], token)) return refuse(401, 'bad or missing token');
    const body = request.method === 'POST' ? await readBody(request) : '';
    if (body === null) return refuse(413, 'the request is larger than 8 MB');
    // An empty body counts as `{}`, so a call without arguments needs none.
    const call = parseJson(body || '{}');
    if (call === undefined) return refuse(400, 'the request is not JSON');
    const [path] = (request.url ?? '').split('?', 1);
    return answerAgent(`${request.method} ${path}`, call, this.relay, getWindow());
  }
}

function removeHandshake(): void {
  try {
    // `force` accepts a missing file, and other errors are swallowed so that the rest of the stop
    // still runs.
    rmSync(handshakePath(), { force: true });
  } catch {}
}

/** Two editors on one machine need a port each. */
function chosenPort(): number {
  // An empty setting takes the default as well.
  const setting = process.env.KELVRA_MCP_PORT || '8899';
  if (isPort(Number(setting))) return Number(setting);
  throw new Error(`KELVRA_MCP_PORT must be a port number up to 65535, not "${setting}".`);
}

function isToken(shown: unknown, token: string): boolean {
  // `timingSafeEqual` throws on unequal lengths, so these are compared first. A missing header
  // becomes the text "undefined", 9 bytes against 48, and fails there.
  const [given, wanted] = [Buffer.from(String(shown)), Buffer.from(token)];
  return given.length === wanted.length && timingSafeEqual(given, wanted);
}

/** Nothing when there is more than a call can need. */
async function readBody(request: IncomingMessage): Promise<string | null> {
  const chunks: Buffer[] = [];
  let size = 0;
  for await (const chunk of request as AsyncIterable<Buffer>) {
    size += chunk.length;
    // Counts the bytes that arrive, not what a header announces. Exactly 8,388,608 still pass; one
    // more gives null.
    if (size > largestBodyBytes) return null;
    chunks.push(chunk);
  }
  // Joined before decoding, so a character split between two chunks stays whole.
  return Buffer.concat(chunks).toString();
}

function send(response: ServerResponse, { status, body }: BridgeReply, isRead: boolean): void {
  const text = JSON.stringify(body);
  // A refused body is not read to its end.
  if (!isRead) response.setHeader('Connection', 'close');
  response.writeHead(status, { 'Content-Type': 'application/json' }).end(text);
}
