/*
 * Turns one agent request, given as a line of method and path plus a parsed body, into a status
 * and a JSON body. `answerAgent` looks up the route, and the route passes the work to the
 * `PageRelay`, which asks the page. Reading the request and writing the reply stay with the
 * caller.
 */
import type { BrowserWindow, WebContents } from 'electron';
import { asObject, type JsonObject } from '../../base/json';
import { failureMessage } from '../failureMessage';
import type { PageRelay } from './pageRelay';

export interface BridgeReply {
  readonly status: number;
  readonly body: JsonObject;
}

export const refuse = (status: number, error: string): BridgeReply => ({
  status,
  body: { error },
});

/**
 * A promise means the page was asked, and what it yields becomes a 200. A plain `BridgeReply` is a
 * refusal made without asking.
 */
type PageRoute = (
  relay: PageRelay,
  page: WebContents,
  body: JsonObject,
) => Promise<JsonObject> | BridgeReply;

const pageRoutes: Readonly<Record<string, PageRoute>> = {
  'POST /eval': (relay, page, { expr }) =>
    typeof expr === 'string' && expr
      ? relay.evaluate(page, expr).then((result) => ({ result }))
      : refuse(400, 'missing expr'),
  'GET /tools': (relay, page) =>
    relay.dispatch(page, '__list_tools__', {}).then((tools) => ({ tools })),
  'POST /tool': (relay, page, { name, args }) =>
    typeof name === 'string'
      ? relay.dispatch(page, name, asObject(args)).then((result) => ({ result }))
      : refuse(400, 'missing tool name'),
};

/** What an agent is told; `line` is the request's method and path. */
export async function answerAgent(
  line: string,
  body: unknown,
  relay: PageRelay,
  window: BrowserWindow | null,
): Promise<BridgeReply> {
  const page = window && !window.isDestroyed() ? window.webContents : null;
  if (line === 'GET /health') return { status: 200, body: { ok: true, hasWindow: page !== null } };
  // Own keys alone count, so names that plain objects inherit are not taken for routes.
  const route = Object.hasOwn(pageRoutes, line) ? pageRoutes[line] : undefined;
  if (!route) return refuse(404, 'not found');
  // An unknown path gives 404 even without a window, but a missing window outranks a bad body:
  // `POST /eval` with `{}` is then answered with 503, not 400.
  if (!page) return refuse(503, 'Studio window is not open');
  const answer = route(relay, page, asObject(body));
  if (!(answer instanceof Promise)) return answer;
  // Only a rejected call becomes a 500. A tool that answers with an `error` field of its own still
  // gives a 200.
  return answer.then(
    (body) => ({ status: 200, body }),
    (error: unknown) => refuse(500, failureMessage(error)),
  );
}
