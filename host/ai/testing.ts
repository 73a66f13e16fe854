import { createServer, type IncomingMessage, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { json } from 'node:stream/consumers';
import type { JsonObject } from '../../base/json';

/** What a model says in one turn, and how. */
export type Turn = (response: ServerResponse) => unknown;

export interface ModelRequest {
  readonly url: string;
  readonly headers: IncomingMessage['headers'];
  // biome-ignore lint/suspicious/noExplicitAny: whatever the backend's format holds
  readonly body: any;
}

/** A backend that answers one turn after another from a script, and remembers what it was asked. */
export async function startScriptedModel(...turns: Turn[]) {
  const requests: ModelRequest[] = [];
  const server = createServer(async (request, response) => {
    const body = await json(request);
    requests.push({ url: request.url ?? '', headers: request.headers, body });
    const turn = turns.shift() ?? failure(500, { error: { message: 'the script has ended' } });
    await turn(response);
  });
  await new Promise<void>((listening) => server.listen(0, '127.0.0.1', listening));
  return {
    address: `http://127.0.0.1:${(server.address() as AddressInfo).port}`,
    requests,
    /** Adds turns to the script. */
    script: (...more: Turn[]) => void turns.push(...more),
    stop: () => {
      server.close();
      server.closeAllConnections();
    },
  };
}

export const failure =
  (status: number, body: unknown, headers: Record<string, string> = {}): Turn =>
  (response) =>
    response.writeHead(status, headers).end(JSON.stringify(body));

export const answer = (body: unknown): Turn => failure(200, body);

/** The stream's events as they go over the wire. */
export const wire = (events: readonly JsonObject[], lineEnd = '\n') =>
  events
    .map(
      (event) => `event: ${event.type}${lineEnd}data: ${JSON.stringify(event)}${lineEnd}${lineEnd}`,
    )
    .join('');

export const textBlock = (index: number, ...pieces: string[]): JsonObject[] => [
  { type: 'content_block_start', index, content_block: { type: 'text', text: '' } },
  ...pieces.map((text) => ({
    type: 'content_block_delta',
    index,
    delta: { type: 'text_delta', text },
  })),
  { type: 'content_block_stop', index },
];

export const callBlock = (index: number, name: string, args: unknown = {}): JsonObject[] => {
  const input = typeof args === 'string' ? args : JSON.stringify(args);
  const half = Math.ceil(input.length / 2);
  const block = { type: 'tool_use', id: `${name}-${index}`, name, input: {} };
  const delta = (partial_json: string) => ({
    type: 'content_block_delta',
    index,
    delta: { type: 'input_json_delta', partial_json },
  });
  return [
    { type: 'content_block_start', index, content_block: block },
    delta(input.slice(0, half)),
    delta(input.slice(half)),
    { type: 'content_block_stop', index },
  ];
};

export const stop = (stop_reason: string): JsonObject => ({
  type: 'message_delta',
  delta: { stop_reason },
});

/** A whole reply: without a reason of its own, the model stops because it is done. */
export const stream = (...events: JsonObject[]): Turn => {
  const hasEnd = events.some(({ type }) => type === 'message_delta' || type === 'error');
  return brokenStream(...events, ...(hasEnd ? [] : [stop('end_turn')]));
};

/** Ends with the last event, whatever would have followed. */
export const brokenStream =
  (...events: JsonObject[]): Turn =>
  (response) =>
    response.end(wire(events));
