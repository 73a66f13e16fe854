/*
 * Sends a request to the model's backend until it gets a reply body, runs out of tries or is
 * cancelled. Busy replies (429) and passing failures have counters of their own, so one kind does
 * not use up the tries of the other. Lost connections share the failure counter with the 5xx
 * statuses. The body is handed on unread, so a stream that breaks later is not asked for again
 * here.
 */
import { setTimeout as sleep } from 'node:timers/promises';
import { asObject, nonEmptyStringOr } from '../../../base/json';
import { parseJson } from '../../../base/parseJson';
import { networkFailure } from '../../networkFailure';

const maxBusyRetries = 5;
const maxFailureRetries = 2;
const shortestBusyWaitMs = 300;
const longestBusyWaitMs = 20_000;

const passingFailures: ReadonlySet<number> = new Set([500, 502, 503, 504]);

const failureTexts: Readonly<Record<number, string>> = {
  401: 'not signed in (customer token rejected)',
  429: 'the AI service is busy right now — give it a few seconds and try again',
  503: 'Studio AI is temporarily unavailable',
};

export type ClaudeAnswer =
  { readonly body: ReadableStream<Uint8Array> } | { readonly failure: string };

/** Sends a request, again where that may help. Rejects only when it was cancelled. */
export async function askClaude(
  url: string,
  request: RequestInit,
  signal: AbortSignal,
): Promise<ClaudeAnswer> {
  let busyRetries = 0;
  let failureRetries = 0;
  for (;;) {
    let response: Response;
    try {
      signal.throwIfAborted();
      response = await fetch(url, { ...request, signal });
    } catch (error) {
      // A cancel makes the fetch reject too, so it is thrown on here before the error can count as
      // a lost connection.
      signal.throwIfAborted();
      if (failureRetries === maxFailureRetries) {
        return { failure: `network error: ${networkFailure(error, 'no connection')}` };
      }
      failureRetries += 1;
      await sleep(300 * failureRetries, undefined, { signal });
      continue;
    }
    const { status, ok, body, headers } = response;
    if (ok && body) return { body };
    let wait: number | undefined;
    if (status === 429 && busyRetries < maxBusyRetries) {
      const asked = parseRetryAfter(headers.get('retry-after'));
      // Without the header the five waits are 600, 1200, 2400, 4800 and 6000 ms, the last one
      // capped from 9600.
      wait =
        asked === undefined
          ? Math.min(6000, 600 * 2 ** busyRetries)
          : Math.max(shortestBusyWaitMs, asked);
      // A wait of "30" is 30,000 ms and over the limit, so the busy failure is returned at once.
      if (wait > longestBusyWaitMs) wait = undefined;
      else busyRetries += 1;
    } else if (passingFailures.has(status) && failureRetries < maxFailureRetries) {
      failureRetries += 1;
      wait = 500 * failureRetries;
    }
    if (wait === undefined) return { failure: await failureOf(response) };
    // The unread body is dropped first, so that it does not hold its connection during the wait.
    await body?.cancel().catch(() => undefined);
    await sleep(wait, undefined, { signal });
  }
}

/** The wait that a "retry-after" header asks for, given in seconds or as a date. */
export function parseRetryAfter(value: string | null | undefined): number | undefined {
  if (!value) return undefined;
  const seconds = Number(value);
  // "2" gives 2000. Text that is neither a number nor a date gives NaN, which becomes undefined,
  // while a date gone by becomes 0.
  const wait = Number.isFinite(seconds) ? seconds * 1000 : Date.parse(value) - Date.now();
  return Number.isNaN(wait) ? undefined : Math.max(0, wait);
}

async function failureOf(response: Response): Promise<string> {
  const { status } = response;
  const { error } = asObject(parseJson(await response.text().catch(() => '')));
  // The fixed texts win over the backend's own message, and the bare status is the last resort.
  return (
    failureTexts[status] ?? nonEmptyStringOr(asObject(error).message, `backend HTTP ${status}`)
  );
}
