/*
 * Serves the program's pages and the windows' sockets from one HTTP server on 127.0.0.1. A page
 * request is turned into a program address and answered by the handler of its scheme, once its
 * cookie matches the token. An upgrade request goes to the listener of the window it names, once
 * the token in its query matches. Both are looked up anew for each request, so handlers and
 * listeners may be registered before or after the start.
 */
import { randomBytes, timingSafeEqual } from 'node:crypto';
import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Readable } from 'node:stream';
import { pipeline } from 'node:stream/promises';
import type { ReadableStream } from 'node:stream/web';
import { type WebSocket, WebSocketServer } from 'ws';
import { toProgramAddress } from './addresses';

type SchemeHandler = (request: Request) => Response | Promise<Response>;
type LinkListener = (socket: WebSocket, origin: string) => void;

const schemeHandlers = new Map<string, SchemeHandler>();
const linkListeners = new Map<string, LinkListener>();
/** Shows that a request comes from this program; never seen by the page's own scripts. */
const token = randomBytes(24).toString('base64url');

/**
 * The first page of every window, which needs no cookie. It stands in the browser's command line, where
 * every user of the computer can read it: nothing secret may be in it.
 */
export const blankPath = '/blank-window';
/** With it the browser may fetch the program's own pages. */
export const programCookie = {
  name: 'program',
  value: token,
  path: '/',
  httpOnly: true,
  sameSite: 'Strict',
};
const startPath = '/second-instance';

let port: Promise<number> | null = null;
let onSecondInstance: (() => void) | null = null;

export function serveScheme(scheme: string, handler: SchemeHandler): void {
  schemeHandlers.set(scheme, handler);
}

/**
 * The returned token is what a second instance has to send as its `authorization` header when it
 * posts to `startPath`. A later listener replaces the earlier one.
 */
export function listenForSecondInstance(listener: () => void): string {
  onSecondInstance = listener;
  return token;
}

/** Opens a window's way in; gives the path and token that its page must connect with. */
export function openLink(window: number, listener: LinkListener): string {
  linkListeners.set(`${window}`, listener);
  return `/link?window=${window}&token=${token}`;
}

/**
 * This stops new connections only: a socket already handed to the listener stays open.
 */
export function closeLink(window: number): void {
  linkListeners.delete(`${window}`);
}

export function startServer(): Promise<number> {
  // The promise is kept rather than the number, so callers that come during the start share one
  // server. A failed start is kept as well, and later calls get the same rejection.
  port ??= new Promise((resolve, reject) => {
    const server = createServer((request, response) => {
      // Once headers are sent an error can't become a status any more, so the connection is cut
      // instead.
      answer(request, response).catch(() => response.destroy());
    });
    // `noServer` leaves upgrades to the code below, which checks the token before the handshake. A
    // `maxPayload` of 0 means no limit on a message's size.
    const sockets = new WebSocketServer({ noServer: true, maxPayload: 0 });
    server.on('upgrade', (request, socket, head) => {
      const address = new URL(request.url ?? '/', 'http://localhost');
      const listener = linkListeners.get(address.searchParams.get('window') ?? '');
      if (!listener || !isToken(address.searchParams.get('token'))) {
        socket.destroy();
        return;
      }
      sockets.handleUpgrade(request, socket, head, (link) =>
        listener(link, toProgramAddress(request.headers.origin ?? '')),
      );
    });
    server.once('error', reject);
    // Port 0 lets the system pick a free port, which is known only once the server listens.
    server.listen(0, '127.0.0.1', () => resolve((server.address() as AddressInfo).port));
  });
  return port;
}

async function answer(request: IncomingMessage, response: ServerResponse): Promise<void> {
  if (request.method === 'POST' && request.url === startPath) {
    const isAllowed = isToken(request.headers.authorization);
    if (isAllowed) onSecondInstance?.();
    response.writeHead(isAllowed ? 204 : 403).end();
    return;
  }
  const address = toProgramAddress(`http://${request.headers.host}${request.url}`);
  const handler = schemeHandlers.get(address.split(':', 1)[0] ?? '');
  // The blank page comes after this check, so it too gets a 404 as long as its scheme has no
  // handler.
  if (!handler) {
    response.writeHead(404).end();
  } else if (request.url?.startsWith(blankPath)) {
    response.writeHead(200, { 'Content-Type': 'text/html' });
    response.end('<!doctype html><title> </title>');
  } else if (!isToken(cookieOf(request))) {
    // The page holds the key that packages are encrypted with.
    response.writeHead(403).end();
  } else {
    const headers = Object.entries(request.headers).map(([name, value]) => [name, `${value}`]);
    const result = await handler(
      new Request(address, { method: request.method, headers: headers as [string, string][] }),
    );
    response.writeHead(result.status, Object.fromEntries(result.headers));
    // `pipeline` waits for the end of the body and rejects when either side fails, which leads to
    // the `destroy` in `startServer`.
    if (result.body) await pipeline(Readable.fromWeb(result.body as ReadableStream), response);
    else response.end();
  }
}

/**
 * For `a=1; program=xyz` this gives `xyz`. Without the cookie it gives undefined, which `isToken`
 * takes as an empty text and refuses.
 */
function cookieOf({ headers }: IncomingMessage): string | undefined {
  const cookies = headers.cookie?.split('; ') ?? [];
  const start = `${programCookie.name}=`;
  return cookies.find((cookie) => cookie.startsWith(start))?.slice(start.length);
}

/**
 * `timingSafeEqual` throws on unequal lengths, so these are compared first. The token is plain
 * ASCII, so its length in characters is also its length in bytes: 24 random bytes make 32.
 */
function isToken(text: string | null | undefined): boolean {
  const given = Buffer.from(text ?? '');
  return given.length === token.length && timingSafeEqual(given, Buffer.from(token));
}
