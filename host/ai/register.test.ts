/*
 * Tests the chat handlers from the page's side: requests go in over the mocked IPC channels, and
 * the events sent back are collected in one list. A scripted local server stands in for the model
 * backends and records what it was asked. A test starts a run, answers its tool calls as the page
 * would and waits for the last event, then checks both the events and the recorded requests. The
 * list of events is shared, so it has to be emptied before a second run in the same test.
 */
import { ipcMain } from 'electron';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { AiChatEvent, AiChatMessage, AiToolCall } from '../../bridge/aiRecords';
import type { HostReply } from '../../bridge/hostReply';
import { receiveRequest } from '../../platform/desktop/ipcMain';
import { pageAddress } from '../pageAddress';
import { registerAiHandlers } from './register';
import {
  answer,
  callBlock,
  startScriptedModel,
  stop,
  stream,
  type Turn,
  textBlock,
} from './testing';

/**
 * vi.mock is moved above the imports, so what its factory uses must be hoisted as well. An object
 * lets a test change the token later.
 */
const session = vi.hoisted(() => ({ token: 'secret' as string | undefined }));
vi.mock('../account/sessionStorage', () => ({ getSessionToken: () => session.token }));

// The handlers are registered once for all tests. What varies, such as the session, the server and
// the environment, is set anew before each one.
registerAiHandlers();
const events: AiChatEvent[] = [];
const page = {
  isDestroyed: () => false,
  send: (_channel: string, event: AiChatEvent) => events.push(event),
};
const origin = { sender: page, senderFrame: { url: pageAddress() } };
const ask = async (channel: string, ...args: unknown[]) =>
  ((await receiveRequest(origin, channel, args)) as { result: never } & HostReply).result;

let model: Awaited<ReturnType<typeof startScriptedModel>>;
/**
 * The messages of one recorded request, by default the latest.
 */
const history = (request = model.requests.length - 1) => model.requests[request]?.body.messages;

/**
 * Scripts the model's turns, starts a run and gives its id.
 */
async function start(messages: AiChatMessage[], ...turns: Turn[]): Promise<string> {
  model.script(...turns);
  const tools = [{ name: 'look', description: '', parameters: { type: 'object', properties: {} } }];
  const { runId } = await ask('ai:chat', { system: 'Be kind', messages, tools });
  // No event may come before the page has the id of the run, or it could not tell what the event
  // belongs to. This also fails if events of an earlier run are still in the list.
  expect(events).toEqual([]);
  return runId;
}
const prompt = [{ role: 'user', text: 'Hi' }] as const;

const shown = () => events.map((event) => (event.type === 'text' ? event.text : event.type));
const calls = () => events.flatMap((event) => (event.type === 'tool_call' ? [event.call] : []));
/**
 * Waits for the run to end either way. If it doesn't, the failure shows the events so far.
 */
const ended = () =>
  vi.waitFor(() => expect(events.at(-1)?.type, JSON.stringify(events)).toMatch(/done|error/));
/**
 * Waits until there are exactly this many calls, so it fails if the next tool was started before
 * this one had its answer.
 */
async function nextCall(count: number): Promise<AiToolCall> {
  await vi.waitFor(() => expect(calls()).toHaveLength(count));
  return calls()[count - 1]!;
}
/**
 * Answers a tool call as the page does: a one-way message with the result as JSON text.
 */
const reply = (runId: string, { id }: AiToolCall, result: object) =>
  ipcMain.emit('ai:toolResult', origin, runId, id, JSON.stringify(result));

beforeEach(async () => {
  session.token = 'secret';
  events.length = 0;
  model = await startScriptedModel();
  // Both backends are led to the same local server, so no test reaches a real one.
  vi.stubEnv('KELVRA_AI_BACKEND_URL', model.address);
  vi.stubEnv('KELVRA_GEMINI_API', model.address);
});
afterEach(() => {
  model.stop();
  vi.unstubAllEnvs();
});

test('tools run one at a time, and the reply goes back as it came with all results in one entry', async () => {
  // A thought with its signature, which has to come back to the model unchanged.
  const thought = { type: 'thinking', thinking: 'Hm', signature: 'signed' };
  const runId = await start(
    [...prompt],
    stream(
      { type: 'content_block_start', index: 0, content_block: thought },
      { type: 'content_block_stop', index: 0 },
      ...textBlock(1, 'One ', 'moment'),
      ...callBlock(2, 'look', { side: 'left' }),
      ...callBlock(3, 'look', 'no JSON'),
      stop('tool_use'),
    ),
    stream(...textBlock(0, 'Done'), stop('end_turn')),
  );
  const first = await nextCall(1);
  // The call is at position 2 in the stream, after the thought and the text, and that is where
  // "look-2" comes from.
  expect(first).toEqual({ id: 'look-2', name: 'look', args: { side: 'left' } });
  const __image = { mimeType: 'image/png', dataBase64: 'AAAA' };
  // The picture travels inside the result here, but must reach the model as an image block and not
  // within the text.
  reply(runId, first, { ok: true, __image });
  const second = await nextCall(2);
  // The arguments of the second call were no JSON, so the tool gets none.
  expect(second.args).toEqual({});
  // The first call is answered again while the second one waits. This must neither replace the
  // first result nor count as the second.
  reply(runId, first, { ok: 'again' });
  reply(runId, second, { error: 'Blind' });
  await ended();
  expect(shown()).toEqual(['One ', 'moment', 'tool_call', 'tool_call', 'Done', 'done']);

  const [asked] = model.requests;
  expect(asked?.headers).toMatchObject({ authorization: 'Bearer secret' });
  expect(asked?.body).toMatchObject({
    model: 'claude-haiku-5-5',
    max_tokens: 16_000,
    stream: true,
    system: [{ type: 'text', text: 'Be kind', cache_control: { type: 'ephemeral' } }],
    tools: [{ name: 'look', input_schema: { type: 'object', properties: {} } }],
    messages: [{ role: 'user', content: 'Hi' }],
  });
  // In the second request, entry 0 is the prompt and entry 1 the model's own reply. The two pieces
  // of text have become one block, and the unreadable arguments an empty object.
  expect(history()[1].content).toEqual([
    thought,
    { type: 'text', text: 'One moment' },
    { type: 'tool_use', id: 'look-2', name: 'look', input: { side: 'left' } },
    { type: 'tool_use', id: 'look-3', name: 'look', input: {} },
  ]);
  const image = { type: 'base64', media_type: 'image/png', data: 'AAAA' };
  // Both results stand in one user message, in the order of the calls.
  expect(history()[2].content).toEqual([
    {
      type: 'tool_result',
      tool_use_id: 'look-2',
      content: [
        { type: 'text', text: '{"ok":true}' },
        { type: 'image', source: image },
      ],
    },
    {
      type: 'tool_result',
      tool_use_id: 'look-3',
      content: [{ type: 'text', text: '{"error":"Blind"}' }],
      is_error: true,
    },
  ]);
});

// The limit counts model turns with tools. The 20 scripted ones are used up, and one more request
// follows for the summary.
test('after 20 turns of tool calls the model sums up without tools', async () => {
  const turns = Array.from({ length: 20 }, () => stream(...callBlock(0, 'look'), stop('tool_use')));
  const runId = await start([...prompt], ...turns, stream(...textBlock(0, 'So far')));
  for (let count = 1; count <= 20; count += 1) reply(runId, await nextCall(count), {});
  await ended();
  expect(shown().slice(-2)).toEqual(['So far', 'done']);
  // Index 20 is the 21st request. It offers no tools, so the model can only answer in words.
  expect(model.requests[20]?.body.tools).toEqual([]);
  expect(history().at(-1).content).toContain('20-step tool limit');
});

test.each([
  ['while a tool works', stream(...callBlock(0, 'look'), stop('tool_use')), 'tool_call'],
  [
    'while the model talks',
    ((response) => response.write(`data: ${JSON.stringify(textBlock(0)[0])}\n\n`)) as Turn,
    undefined,
  ],
])('nothing follows a cancel %s', async (_, turn, before) => {
  const runId = await start([...prompt], turn);
  // The cancel must hit the run at the right moment: after the request has arrived and, in the
  // first case, after the tool call has been shown. In the second case a block has started but
  // holds no text, so nothing is shown yet.
  await vi.waitFor(() => expect([model.requests.length, shown()[0]]).toEqual([1, before]));
  expect(await ask('ai:cancel', runId)).toEqual({ ok: true });
  // A tool that finishes after the cancel still sends its result, which must not revive the run.
  for (const call of calls()) reply(runId, call, {});
  // Another run goes all its way meanwhile.
  const count = events.splice(0).length;
  // The list was emptied just above, as start() expects it to be.
  await start([...prompt], stream(...textBlock(0, 'Next')));
  await ended();
  // The cancelled run left at most its one tool call and no ending. Two requests in all show that
  // it did not ask the model again.
  expect([count, shown(), model.requests.length]).toEqual([before ? 1 : 0, ['Next', 'done'], 2]);
  // Cancelling a run that does not exist is no error.
  expect(await ask('ai:cancel', 'no such run')).toEqual({ ok: true });
});

test('without a session, a key or a known provider the run says why', async () => {
  session.token = undefined;
  const refusals: unknown[] = [];
  // Each case names the provider and, in the last one, a key. The unknown provider stands here
  // twice, since its name is reported only when there is a key; before that, the missing key is.
  for (const [provider, key] of [['claude'], ['Gemini'], ['other'], ['other', 'key']]) {
    vi.stubEnv('KELVRA_AI_PROVIDER', provider);
    vi.stubEnv('KELVRA_AI_KEY', key);
    // The status speaks of the key alone: it is true for the unknown provider with a key.
    const { hasKey } = await ask('ai:status');
    await start([...prompt]);
    await ended();
    refusals.push([hasKey, events.splice(0)]);
  }
  const error = (text: string) => [{ type: 'error', message: expect.stringContaining(text) }];
  expect(refusals).toEqual([
    [false, error('Sign in to Kelvra Studio first')],
    [false, error('No API key.')],
    [false, error('No API key.')],
    [true, error("Unknown KELVRA_AI_PROVIDER 'other'")],
  ]);
});

// Three answers are scripted: two for the first run, which calls a tool, and one for the second.
test('the worker answers in one piece, and gets pictures apart from the texts', async () => {
  vi.stubEnv('KELVRA_AI_PROVIDER', 'cloudflare');
  const images = [{ mimeType: 'image/png', dataBase64: 'AAAA' }];
  const runId = await start(
    [{ role: 'user', text: 'Like this', images }],
    answer({ text: 'Looking', toolCalls: [{ name: 'look' }] }),
    answer({ text: 'Nice' }),
    answer('nothing'),
  );
  const call = await nextCall(1);
  reply(runId, call, { ok: true, __image: images[0] });
  await ended();
  expect(shown()).toEqual(['Looking', 'tool_call', 'Nice', 'done']);
  expect(model.requests[0]?.body.images).toEqual(images);
  // The second request carries the picture of the prompt again, followed by the one from the tool.
  expect(model.requests[1]?.body.images).toEqual([...images, ...images]);
  // This backend gets the history as plain texts. The tool call is written out as JSON in an entry
  // of its own, and a last user entry points the model to the tool's picture.
  expect(history()).toEqual([
    { role: 'user', text: 'Like this' },
    { role: 'assistant', text: 'Looking' },
    { role: 'assistant', text: '{"toolCall":{"name":"look","args":{}}}' },
    { role: 'tool', text: '{"ok":true}', toolName: 'look', toolCallId: call.id },
    { role: 'user', text: expect.stringContaining('Look at it') },
  ]);

  // The next run gets the answer that is left, "nothing", which is no reply the provider can read.
  events.length = 0;
  await start([...prompt]);
  await ended();
  expect(events).toEqual([{ type: 'error', message: 'backend returned an unreadable body' }]);
});

test('Gemini gets its own format, and its key appears in no message', async () => {
  vi.stubEnv('KELVRA_AI_PROVIDER', 'Gemini');
  // The spaces must be trimmed, and the slash has to be encoded in the address.
  vi.stubEnv('KELVRA_AI_KEY', ' a/key ');
  const functionCall = { name: 'look', args: { side: 'left' } };
  const runId = await start(
    [...prompt],
    answer({ candidates: [{ content: { parts: [{ text: 'Looking' }, { functionCall }] } }] }),
    answer({}),
  );
  reply(runId, await nextCall(1), {});
  await ended();
  expect(shown()).toEqual(['Looking', 'tool_call', 'done']);
  // The second request is the one that carries the tool's result.
  const { url, body } = model.requests[1]!;
  expect(url).toBe('/models/gemini-3-flash-preview:generateContent?key=a%2Fkey');
  expect(body.contents.at(-1)).toEqual({
    role: 'function',
    parts: [{ functionResponse: { name: 'look', response: {} } }],
  });

  events.length = 0;
  // The server quotes the key both plain and encoded, and both must be gone from the message.
  await start([...prompt], (response) => response.writeHead(400).end('Bad key a/key (a%2Fkey)'));
  await ended();
  expect(events).toEqual([{ type: 'error', message: 'Gemini 400: Bad key … (…)' }]);
});

test('a request of the wrong shape ends in a message', async () => {
  // The number gets past the type check by the cast. The run still starts and returns its id, and
  // the fault comes as an event.
  await start([{ role: 'user', text: 5 as never }]);
  await ended();
  expect(shown()).toEqual(['error']);
});
