/*
 * Runs the provider against a scripted local server and compares the events that come out, from
 * the raw bytes of a stream to the closing "done" or "error". The turns given to a test answer its
 * requests in order, so a retry takes the next turn. The last two tests need no server and check
 * the reading of the wait header and the choice of the model.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { pickClaudeModel } from '../pickClaudeModel';
import type { AiProviderEvent } from '../provider';
import { aiSettings } from '../settings';
import {
  brokenStream,
  callBlock,
  failure,
  startScriptedModel,
  stop,
  stream,
  type Turn,
  textBlock,
  wire,
} from '../testing';
import { parseRetryAfter } from './askClaude';
import { ClaudeProvider } from './claudeProvider';

let model: Awaited<ReturnType<typeof startScriptedModel>> | undefined;
afterEach(() => model?.stop());

/**
 * Plays one chat to its end and collects its events. A test can shorten the silence limit or pass
 * a signal of its own to cancel with.
 */
async function hear(turns: Turn[], idleMs?: number, signal = new AbortController().signal) {
  model = await startScriptedModel(...turns);
  const settings = { ...aiSettings().claude, url: model.address };
  const provider = new ClaudeProvider('token', 'model', settings, idleMs);
  const events: AiProviderEvent[] = [];
  const request = { system: '', messages: [], tools: [], signal };
  for await (const event of provider.chat(request)) events.push(event);
  return events;
}
const error = (message: unknown) => [{ type: 'error', message }];

test('a stream may break anywhere, within a character or a line end too', async () => {
  const bytes = Buffer.from(
    `: hello\r\n\r\n${wire([...textBlock(0, 'Schön ', '🎭'), ...callBlock(1, 'look', { a: 'ü' }), stop('tool_use')], '\r\n')}`,
  );
  // Each byte is written by itself, with a turn of the event loop between, so that a piece can end
  // inside "ö", inside the emoji or between \r and \n.
  const inSingleBytes: Turn = async (response) => {
    for (const byte of bytes) {
      response.write(Buffer.of(byte));
      await new Promise(setImmediate);
    }
    // This last line has no line end, so it never becomes an event, and no error shows up in the
    // expected list.
    response.end('data: {"type":"error"}');
  };
  const call = { id: 'look-1', name: 'look', args: { a: 'ü' } };
  expect(await hear([inSingleBytes])).toEqual([
    { type: 'text', text: 'Schön ' },
    { type: 'text', text: '🎭' },
    { type: 'tool_call', call },
    {
      type: 'assistant_content',
      content: [
        { type: 'text', text: 'Schön 🎭' },
        { type: 'tool_use', id: 'look-1', name: 'look', input: call.args },
      ],
    },
    { type: 'done' },
  ]);
});

test('a reply that breaks off is not taken for finished', async () => {
  const text = textBlock(0, 'Hm');
  // Without its last event the call stays open, and no "tool_call" may be reported for it.
  const cutOff = callBlock(1, 'look').slice(0, -1);
  // The first event is the text "Hm", which is not what is compared here.
  const endOf = async (turn: Turn) => (await hear([turn])).slice(1);
  // The full stop right after "cut off" shows that the message names no tool call.
  expect(await endOf(brokenStream(...text))).toEqual(error(expect.stringMatching(/cut off\. /)));
  const midCall = error(expect.stringContaining('cut off mid tool-call'));
  expect(await endOf(brokenStream(...text, ...cutOff))).toEqual(midCall);
  expect(await endOf(stream(...text, ...cutOff))).toEqual(midCall);
});

test.each<[string, Turn, unknown]>([
  ['a refusal', stream(stop('refusal')), expect.stringContaining('declined')],
  [
    'the length limit within a call',
    stream(...callBlock(0, 'look').slice(0, 2), stop('max_tokens')),
    expect.stringContaining('length limit'),
  ],
  [
    'an error in the stream',
    stream({ type: 'error', error: { message: 'Overloaded' } }),
    'Overloaded',
  ],
  ['a status with a reason', failure(400, { error: { message: 'Too long' } }), 'Too long'],
  ['a status without one', failure(418, ''), 'backend HTTP 418'],
  ['a rejected session', failure(401, {}), 'not signed in (customer token rejected)'],
  [
    'too long a wait',
    failure(429, {}, { 'retry-after': '30' }),
    expect.stringContaining('busy right now'),
  ],
  [
    'a broken connection',
    (response) => {
      // Part of a line goes out first, so the reply has begun when the connection breaks. The
      // failure then comes from reading the body, as a "stream error", and not from the fetch,
      // which would try again.
      response.write('data:');
      setImmediate(() => response.destroy());
    },
    expect.stringMatching(/^stream error: ./),
  ],
])('%s ends the turn with a message', async (_, turn, message) => {
  expect((await hear([turn])).filter(({ type }) => type !== 'tool_call')).toEqual(error(message));
});

test('a silent connection is given up', async () => {
  // The server sends part of a line and then leaves the connection open, so only the limit of 50
  // ms can end the chat.
  const events = await hear([(response) => response.write('data:')], 50);
  expect(events).toEqual(error(expect.stringContaining('stalled')));
});

test('busy and failing backends are asked again, each for so many times', async () => {
  // A wait of 0 is raised to the shortest one, 300 ms.
  const busy = failure(429, {}, { 'retry-after': '0' });
  const down = failure(503, {});
  // Three busy and two failing replies make five retries in all. That is within the limits of five
  // and two only because the two kinds are counted apart, and the sixth request gets the text.
  const spoken = await hear([busy, down, busy, down, busy, stream(...textBlock(0, 'Hi'))]);
  expect(spoken[0]).toEqual({ type: 'text', text: 'Hi' });
  model?.stop();

  const dropped: Turn = (response) => response.destroy();
  // The dropped connection uses the first failure retry and the first 503 the second, so the next
  // 503 is reported.
  expect(await hear([dropped, down, down])).toEqual(error('Studio AI is temporarily unavailable'));
  model?.stop();
  // Five busy replies are retried, and the sixth is the answer.
  expect(await hear([busy, busy, busy, busy, busy, busy])).toEqual(
    error(expect.stringContaining('busy right now')),
  );
});

test('a cancel ends the wait for another try, without a word', async () => {
  const abort = new AbortController();
  const cancelSoon: Turn = (response) => {
    // 19 seconds is just under the longest accepted wait, so the provider really sleeps when the
    // cancel comes after 100 ms.
    failure(429, {}, { 'retry-after': '19' })(response);
    setTimeout(() => abort.abort(), 100);
  };
  expect(await hear([cancelSoon], undefined, abort.signal)).toEqual([]);
});

test('reads how long to wait, in seconds or as a date', () => {
  // Dates are measured against the current time, so the clock has to stand still for exact
  // results.
  vi.useFakeTimers({ now: Date.parse('2026-01-01T00:00:00Z') });
  const waits = ['2', '-1', 'Thu, 01 Jan 2026 00:00:05 GMT', 'Wed, 31 Dec 2025 00:00:00 GMT'];
  expect(waits.map(parseRetryAfter)).toEqual([2000, 0, 5000, 0]);
  expect([null, '', 'soon'].map(parseRetryAfter)).toEqual([undefined, undefined, undefined]);
  vi.useRealTimers();
});

test('the prompts decide on the model', () => {
  // The second part of a name such as "claude-haiku-5-5" tells the models apart.
  const pick = (...texts: string[]) =>
    pickClaudeModel(
      texts.map((text) => ({ role: 'user', text })),
      aiSettings({}),
    ).split('-')[1];
  // The spatial words are tried first, so "animate the helmet" is not settled by "animate". Whole
  // words count: "hatch" is no "hat", and the plural "spring-bones" does not match. "build" and
  // "filter" must stand in one sentence, which the full stop in "build. a filter" prevents.
  const wanted = {
    'please align the hat with my head': 'opus',
    'fit the glasses\non her face': 'opus',
    'animate the helmet': 'opus',
    'write a shader': 'sonnet',
    'build a glitter effect': 'sonnet',
    'with spring-bones': 'haiku',
    'a spring bone': 'sonnet',
    'build. a filter': 'haiku',
    'hatch a plan': 'haiku',
  };
  expect(Object.fromEntries(Object.keys(wanted).map((text) => [text, pick(text)]))).toEqual(wanted);
  // The last four prompts count. With three prompts after it "in 3D" is still among them, with
  // four it is not.
  expect(pick('in 3D', 'a', 'b', 'c')).toBe('opus');
  expect(pick('in 3D', 'a', 'b', 'c', 'd')).toBe('haiku');
  const fixed = aiSettings({ KELVRA_AI_MODEL: 'mine' });
  expect(pickClaudeModel([{ role: 'user', text: 'in 3D' }], fixed)).toBe('mine');
});
