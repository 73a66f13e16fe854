/*
 * Signs authors in and out with the console service and checks whether a stored session still
 * holds. Password, registration and code sign-in share one path, `signIn`, which posts the fields,
 * reads the reply and stores the token that it brings. Callers get failures of the exchange as
 * result objects, not as rejections. The token itself lives in the session storage, which
 * `getSession` reads and, after a refusal, may clear.
 */
import type { ConsoleApiEnvelope, SessionStatus, SignInResult } from '../../bridge/hostRecords';
import { consoleBaseUrl } from '../consoleAddress';
import { cancelPendingOAuth } from './browserSignIn';
import { bearerHeaders, fetchConsoleJson, isAuthRejection } from './consoleClient';
import { clearStoredSession, readStoredSession, storeSession } from './sessionStorage';

/**
 * Nothing in a reply is taken for granted, so the fields are `unknown` and `signIn` checks or
 * converts each before use.
 */
interface SignInData {
  readonly requireTwoFactor?: unknown;
  readonly userId?: unknown;
  readonly token?: unknown;
}

const unreachable = 'The Kelvra console can’t be reached. Check your connection and try again.';

/** Whether the stored session still holds. Only a refusal ends it: the service may just be down. */
export async function getSession(): Promise<SessionStatus> {
  const token = readStoredSession();
  if (!token) return { authed: false };
  let reply: ConsoleApiEnvelope;
  try {
    reply = await fetchConsoleJson(`${consoleBaseUrl}/customer/auth/me`, {
      headers: bearerHeaders(token),
    });
  } catch {
    return { authed: false, error: unreachable };
  }
  // A success whose data is no plain object does not count as signed in: with `[]` and status 200
  // it ends below as an error saying "HTTP 200", and the token is kept.
  if (reply.success && isRecord(reply.data)) return { authed: true, account: reply.data };
  if (isAuthRejection(reply)) {
    // A newer sign-in may have replaced the session while this one was checked.
    if (readStoredSession() === token) clearStoredSession();
    return { authed: false };
  }
  // An empty message counts as none, because of `||`. A 502 page that is not JSON arrives here
  // with the message "HTTP 502" already filled in.
  const reason = reply.error?.message || `HTTP ${reply.httpStatus}`;
  return { authed: false, error: `The Kelvra console could not check your session: ${reason}` };
}

export function loginWithPassword(
  email: string,
  password: string,
  keepSignedIn?: boolean,
): Promise<SignInResult> {
  return signIn('login', { email, password }, 'Login failed', keepSignedIn);
}

export function registerAccount(
  name: string,
  email: string,
  password: string,
  keepSignedIn?: boolean,
): Promise<SignInResult> {
  const fields = { name, email, password };
  return signIn('register', fields, 'Could not create your account', keepSignedIn);
}

export function verifyTwoFactor(
  email: string,
  code: string,
  keepSignedIn?: boolean,
): Promise<SignInResult> {
  return signIn('2fa/verify', { email, code }, 'Invalid or expired code', keepSignedIn);
}

/**
 * Ends a browser sign-in that is still open as well as the session. It awaits no reply, so it also
 * works while the service is down.
 */
export function logoutAccount(): void {
  cancelPendingOAuth();
  clearStoredSession();
}

async function signIn(
  step: 'login' | 'register' | '2fa/verify',
  fields: { readonly email: string; readonly [field: string]: string },
  refused: string,
  keepSignedIn?: boolean,
): Promise<SignInResult> {
  let reply: ConsoleApiEnvelope;
  try {
    const request = {
      method: 'POST',
      headers: { 'Content-Type': 'application/json' },
      body: JSON.stringify(fields),
    };
    // An account may be made all the same, and its address is taken then.
    const makesAccount = step === 'register';
    // The flag is passed because a POST would otherwise count as a change. Only registering gets
    // the 240-second limit; the other two steps use `answerLimitMs`.
    reply = await fetchConsoleJson(
      `${consoleBaseUrl}/customer/auth/${step}`,
      request,
      makesAccount,
    );
  } catch {
    return { ok: false, error: unreachable };
  }
  // A refused or malformed reply becomes an empty record, which falls through to the failure
  // below.
  const { requireTwoFactor, userId, token }: SignInData =
    reply.success && isRecord(reply.data) ? reply.data : {};
  // Some services repeat the wish for a code beside the token that the code has earned.
  if (requireTwoFactor === true && step !== '2fa/verify') {
    // No token is stored yet. The email goes back to the caller because `verifyTwoFactor` needs it
    // with the code; a numeric `userId` of 42 becomes "42", a missing one "".
    return { ok: false, requireTwoFactor, userId: String(userId ?? ''), email: fields.email };
  }
  // The service's own message wins; `refused` fills in when there is none, as in a success that
  // lacks a token.
  if (typeof token !== 'string' || !token) {
    return { ok: false, error: reply.error?.message || refused };
  }
  // An omitted `keepSignedIn` arrives as `undefined`, so the default of `storeSession` applies and
  // the session is kept.
  storeSession(token, keepSignedIn);
  return { ok: true };
}

function isRecord(value: unknown): value is Readonly<Record<string, unknown>> {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}
