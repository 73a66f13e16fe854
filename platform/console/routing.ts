/*
 * Picks the handler for a request and helps handlers read it. answerCall walks the route table,
 * and the first entry whose method and path both fit gets a Call: the service's shared stores plus
 * what this one request brought. Handlers take the account, the body or a field from it with the
 * helpers below. A missing account or JSON record is thrown as a Refusal, which passes through
 * answerCall to its caller.
 */
import type { IncomingMessage } from 'node:http';
import { text } from 'node:stream/consumers';
import type { Account, Accounts } from './accounts';
import type { FilterLibrary } from './filterLibrary';
import { Refusal, type Reply } from './reply';

export interface Service {
  readonly accounts: Accounts;
  readonly library: FilterLibrary;
}

export interface Call extends Service {
  readonly request: IncomingMessage;
  readonly query: URLSearchParams;
  /** The variable part of the path. */
  readonly part: string;
}

export type Route = readonly [
  method: string,
  path: RegExp,
  answer: (call: Call) => Reply | Promise<Reply>,
];

/** A path of the console's programming interface; one group in it may vary. */
export function apiPath(pattern: string): RegExp {
  // Anchored at both ends: `studio/ai/(messages|chat)` fits `/api/v1/customer/studio/ai/chat` and
  // nothing longer.
  return new RegExp(`^/api/v1/customer/${pattern}$`);
}

export function answerCall(
  routes: readonly Route[],
  service: Service,
  request: IncomingMessage,
): Reply | Promise<Reply> {
  const [path = '', query] = (request.url ?? '').split('?', 2);
  for (const [method, pattern, answer] of routes) {
    const match = method === request.method && pattern.exec(path);
    if (!match) continue;
    // Holds the pattern's first group, `chat` in that case; a pattern without a group gives an
    // empty part.
    const [, part = ''] = match;
    return answer({ ...service, request, query: new URLSearchParams(query), part });
  }
  throw new Refusal(404, 'NOT_FOUND', 'The console has no such address.');
}

export function signedInAccount({ accounts, request }: Call): Account {
  const [, token = ''] = /^Bearer (.+)$/.exec(request.headers.authorization ?? '') ?? [];
  const account = accounts.ofToken(token);
  if (!account) throw new Refusal(401, 'UNAUTHORIZED', 'Your session has ended. Sign in again.');
  return account;
}

export async function readJson(request: IncomingMessage): Promise<Record<string, unknown>> {
  const body: unknown = await text(request)
    .then(JSON.parse, () => null)
    .catch(() => null);
  if (typeof body === 'object' && body) return body as Record<string, unknown>;
  throw new Refusal(400, 'INVALID_INPUT', 'The request carries no JSON record.');
}

export async function readForm(request: IncomingMessage): Promise<Record<string, string>> {
  // Of a repeated field the last value wins: `a=1&a=2` gives `{ a: '2' }`.
  return Object.fromEntries(new URLSearchParams(await text(request)));
}

export function textOr(value: unknown, fallback = ''): string {
  return typeof value === 'string' ? value : fallback;
}
