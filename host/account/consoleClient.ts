import { slicesOf } from '../../base/byteSlices';
import type { ConsoleApiEnvelope } from '../../bridge/hostRecords';
import { answerLimitMs, consoleBaseUrl } from '../consoleAddress';
import { networkFailure } from '../networkFailure';
import { getSessionToken } from './sessionStorage';

export type UploadOutcome = { readonly ok: true } | { readonly ok: false; readonly error: string };

/** Codes with which the service refuses the session itself. */
const rejectionCodes: ReadonlySet<string | undefined> = new Set([
  'UNAUTHORIZED',
  'MISSING_FIELDS',
  'VALIDATION_ERROR',
]);

export function bearerHeaders(token: string): Record<string, string> {
  return { Authorization: `Bearer ${token}`, 'Content-Type': 'application/json' };
}

/** What it was asked to make or change may be done all the same: asked again, it would do it twice. */
const changeLimitMs = 240_000;

/** One exchange with the service. Rejects when it can't be reached. */
export async function fetchConsoleJson(
  url: string,
  request: RequestInit,
  makesChange = (request.method ?? 'GET') !== 'GET',
): Promise<ConsoleApiEnvelope> {
  const limitMs = makesChange ? changeLimitMs : answerLimitMs;
  const response = await fetch(url, { ...request, signal: AbortSignal.timeout(limitMs) });
  const envelope = parseEnvelope(await response.text());
  if (!envelope) return refusal('BAD_RESPONSE', `HTTP ${response.status}`);
  return { ...envelope, httpStatus: response.status };
}

/** A call on behalf of the signed-in author; every failure comes back as an envelope. */
export async function consoleRequest(
  path: string,
  request: RequestInit = {},
): Promise<ConsoleApiEnvelope> {
  const token = getSessionToken();
  if (!token) return refusal('UNAUTHORIZED', 'Sign in to Kelvra Studio first.');
  const headers = new Headers(bearerHeaders(token));
  new Headers(request.headers).forEach((value, name) => {
    headers.set(name, value);
  });
  try {
    return await fetchConsoleJson(consoleBaseUrl + path, { ...request, headers });
  } catch (error) {
    return refusal('NETWORK', networkFailure(error, 'Network error'));
  }
}

/** Sends a file to an address that the service gave out; the address carries its own permission. */
export async function putToUploadUrl(url: string, bytes: Uint8Array): Promise<UploadOutcome> {
  try {
    // In slices, or `fetch` gives up on whatever takes longer than five minutes.
    const body = new Blob([...slicesOf(bytes)] as BlobPart[]);
    const { ok, status } = await fetch(url, { method: 'PUT', body });
    return ok ? { ok } : { ok, error: `upload PUT failed: HTTP ${status}` };
  } catch (error) {
    return { ok: false, error: networkFailure(error, 'upload failed') };
  }
}

/** Whether the service refused the session, as opposed to being unreachable or failing. */
export function isAuthRejection({ httpStatus, error }: ConsoleApiEnvelope): boolean {
  return httpStatus === 401 || httpStatus === 403 || rejectionCodes.has(error?.code);
}

function parseEnvelope(body: string): ConsoleApiEnvelope | null {
  try {
    const parsed: unknown = JSON.parse(body);
    const isRecord = typeof parsed === 'object' && parsed !== null && !Array.isArray(parsed);
    return isRecord ? (parsed as ConsoleApiEnvelope) : null;
  } catch {
    return null;
  }
}

function refusal(code: string, message: string): ConsoleApiEnvelope {
  return { success: false, error: { code, message } };
}
