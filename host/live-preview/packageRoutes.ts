/*
 * Answers the HTTP requests that ask for the server's status and for the current filter.
 * `answerRequest` takes a request through the host check, the origin check, the preflight answer
 * and the route lookup, in that order, and the first step that refuses ends it. The route found
 * gets a `ServedState` from the caller, so nothing is remembered here between requests. The
 * filter's file leaves as raw bytes, while the routes' other answers are JSON with null or an
 * error where no filter is set.
 */
import { access, readFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { fileBaseName } from '../../base/paths';
import { isOwnHost } from './ownHost';

export interface CurrentFilter {
  readonly path: string;
  readonly name: string;
  readonly type: string;
}

/** What the HTTP routes tell of the server. */
export interface ServedState {
  readonly serviceName: string;
  readonly allowedOrigin: string | undefined;
  readonly connectedDevices: number;
  readonly currentFilter: CurrentFilter | undefined;
}

type Route = (response: ServerResponse, state: ServedState) => Promise<void> | void;

const routes: ReadonlyMap<string, Route> = new Map<string, Route>([
  [
    '/api/status',
    (response, { connectedDevices, currentFilter, serviceName }) =>
      sendJson(response, 200, {
        status: 'ok',
        connectedDevices,
        currentFilter: currentFilter?.name ?? null,
        serviceName,
      }),
  ],
  ['/api/current-filter', sendPackage],
  [
    '/api/filter-info',
    (response, { currentFilter }) => {
      // An empty name counts as no filter here, while `sendPackage` goes by the path instead.
      if (!currentFilter?.name) return sendJson(response, 404, noFilter);
      const { name, type, path } = currentFilter;
      sendJson(response, 200, { name, type, path: fileBaseName(path) });
    },
  ],
]);

/**
 * Read only when a route runs, so it may stand below the map that uses it.
 */
const noFilter = { error: 'No filter currently active' };

/** Answers one request. Web pages other than the preview extension learn nothing. */
export async function answerRequest(
  request: IncomingMessage,
  response: ServerResponse,
  state: ServedState,
): Promise<void> {
  const { origin, host } = request.headers;
  if (!isOwnHost(host)) {
    console.warn(`[LivePreview] Refused a request for the host ${host}`);
    sendJson(response, 403, { error: 'This address does not belong to Kelvra Studio.' });
    return;
  }
  // A request without an Origin header passes, as programs other than browsers commonly send none.
  // While `allowedOrigin` is undefined, any request that does name an origin is not allowed.
  const isAllowed = !origin || origin === state.allowedOrigin;
  if (origin) {
    if (isAllowed) response.setHeader('Access-Control-Allow-Origin', origin);
    // The reply differs by origin, so a cache must not hand one origin's reply to another.
    response.setHeader('Vary', 'Origin');
    response.setHeader('Cache-Control', 'no-store');
  }
  // A browser's preflight has to be answered before the lookup below, which takes GET alone and
  // would give 404.
  if (request.method === 'OPTIONS') {
    if (isAllowed) response.writeHead(204).end();
    else response.writeHead(403).end('Forbidden');
    return;
  }
  const path = (request.url ?? '').replace(/\?.*$/s, '');
  // Without an allowed origin in its header, the page that asks can't read this reply.
  if (!isAllowed && path !== '/api/status') {
    console.warn(`[LivePreview] Refused ${request.method} ${path} from origin ${origin}`);
    const error = 'Only the Kelvra Studio Preview extension may use this endpoint.';
    sendJson(response, 403, { error });
    return;
  }
  const route = request.method === 'GET' ? routes.get(path) : undefined;
  if (route) await route(response, state);
  else response.writeHead(404).end('Not Found');
}

async function sendPackage(response: ServerResponse, { currentFilter }: ServedState) {
  if (!currentFilter?.path) return sendJson(response, 404, noFilter);
  const { path, name } = currentFilter;
  // A missing file becomes a 404. One that vanishes between this check and the read ends as a 500
  // below.
  const isThere = await access(path).then(
    () => true,
    () => false,
  );
  if (!isThere) return sendJson(response, 404, { error: 'Filter file not found' });
  try {
    // The whole file is in memory before the headers go out, so a failed read can still be
    // answered with a 500, and the length is that of the very bytes sent.
    const bytes = await readFile(path);
    response.writeHead(200, {
      'Content-Type': 'application/octet-stream',
      'Content-Length': bytes.length,
      'Content-Disposition': attachment(fileBaseName(path)),
    });
    response.end(bytes);
    console.log(`[LivePreview] Sent filter: ${name} (${bytes.length} bytes)`);
  } catch (error) {
    console.error('[LivePreview] Error sending filter:', error);
    sendJson(response, 500, { error: 'Failed to send filter' });
  }
}

/** Headers hold plain letters only, so any other name is given twice. */
export function attachment(fileName: string): string {
  // A quote or backslash would end or escape the quoted name. With the `u` flag an emoji becomes
  // one underscore, not two. "Glühen.bin" gives "Gl_hen.bin" here and "Gl%C3%BChen.bin" in the
  // second form.
  const plain = fileName.replace(/[^ -~]|["\\]/gu, '_');
  const header = `attachment; filename="${plain}"`;
  if (plain === fileName) return header;
  // `encodeURIComponent` throws on half a surrogate pair, so such halves are replaced first; whole
  // pairs don't match. It also leaves ' ( ) * as they are, which the second step encodes: "("
  // becomes "%28".
  const encoded = encodeURIComponent(fileName.replace(/\p{Surrogate}/gu, '_')).replace(
    /['()*]/g,
    (mark) => `%${mark.charCodeAt(0).toString(16).toUpperCase()}`,
  );
  return `${header}; filename*=UTF-8''${encoded}`;
}

function sendJson(response: ServerResponse, status: number, body: object): void {
  response
    .writeHead(status, { 'Content-Type': 'application/json; charset=utf-8' })
    .end(JSON.stringify(body));
}
