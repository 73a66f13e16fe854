/*
 * Runs a sign-in through the system's browser. A short-lived server on the loopback address waits
 * on a callback path, the provider's page is opened with that address as its redirect, and a token
 * that comes back is stored. Reply, time limit, cancellation and failure all end in one function,
 * which takes effect once, closes the server and answers the promise. A module variable holds the
 * current attempt's cancel function, and a new attempt cancels the one before.
 */
import { randomBytes } from 'node:crypto';
import { createServer, type ServerResponse } from 'node:http';
import type { AddressInfo } from 'node:net';
import { shell } from 'electron';
import type { BrowserSignInResult } from '../../bridge/hostRecords';
import { consoleBaseUrl } from '../consoleAddress';
import { failureMessage } from '../failureMessage';
import { storeSession } from './sessionStorage';

const patienceMs = 60_000;

/** Ends the one attempt in progress. */
let pendingOAuthCancel: (() => void) | undefined;

/**
 * Tells whether there was an attempt to cancel. The attempt clears the variable before its first
 * await, so a second call straight after gives false.
 */
export function cancelPendingOAuth(): boolean {
  const cancel = pendingOAuthCancel;
  cancel?.();
  return cancel !== undefined;
}

/** Signs in on the service's own page; the browser then brings the token to a loopback address. */
export function loginWithOAuth(
  provider: string,
  keepSignedIn?: boolean,
): Promise<BrowserSignInResult> {
  cancelPendingOAuth();
  return new Promise((answer) => {
    // Only the page that was opened knows the address, so nobody else can bring a token.
    const callbackPath = `/auth/callback/${randomBytes(24).toString('base64url')}`;
    let settled = false;

    const server = createServer((request, response) => {
      const [path = '', query] = (request.url ?? '').split('?', 2);
      if (settled || !path.startsWith(callbackPath)) {
        response.writeHead(404, { Connection: 'close' }).end();
        return;
      }
      const params = new URLSearchParams(query);
      const token = params.get('token');
      const signedIn = token !== null && token !== '';
      if (signedIn) storeSession(token, keepSignedIn);
      const result: BrowserSignInResult = signedIn
        ? { ok: true }
        : { ok: false, error: `No token returned for ${params.get('email') || provider}` };
      void settle(result, sendOutcomePage(response, signedIn));
    });

    const settle = async (result: BrowserSignInResult, pageSent?: Promise<void>) => {
      if (settled) return;
      // Set before the await, so that a further request, the timer or a cancel finds the attempt
      // ended in the meantime.
      settled = true;
      clearTimeout(timer);
      // Clears only its own entry, never one that another attempt has put there.
      if (pendingOAuthCancel === cancel) pendingOAuthCancel = undefined;
      // Closing all connections before the page has gone out would cut it off. A cancel or
      // time-out passes no promise and goes straight on.
      await pageSent;
      server.close();
      // Browsers keep spare connections open, which would hold the port.
      server.closeAllConnections();
      answer(result);
    };

    const cancel = () => void settle({ ok: false, cancelled: true });
    const fail = (error: string) => void settle({ ok: false, error });
    const timer = setTimeout(() => fail('Sign-in timed out. Please try again.'), patienceMs);
    pendingOAuthCancel = cancel;

    server.once('error', (error) => fail(failureMessage(error)));
    // Port 0 lets the system choose a free port, which is read back below.
    server.listen(0, '127.0.0.1', () => {
      // A cancel can come before the server listens; the browser is not opened then.
      if (settled) {
        server.close();
        return;
      }
      const { port } = server.address() as AddressInfo;
      const redirect = encodeURIComponent(`http://127.0.0.1:${port}${callbackPath}`);
      const page = `${consoleBaseUrl}/customer/auth/${provider}?redirect=${redirect}`;
      shell.openExternal(page).catch((error: unknown) => {
        fail(`Could not open the ${provider} sign-in page: ${failureMessage(error)}`);
      });
    });
  });
}

function sendOutcomePage(response: ServerResponse, signedIn: boolean): Promise<void> {
  const line = signedIn ? 'Signed in to Kelvra Studio. You can close this tab.' : 'Sign-in failed.';
  response
    .writeHead(200, {
      'Content-Type': 'text/html',
      'Cache-Control': 'no-store',
      'Referrer-Policy': 'no-referrer',
      Connection: 'close',
    })
    .end(
      `<!doctype html><title>Kelvra Studio</title>` +
        `<body style="font:16px sans-serif;text-align:center;padding:3rem">${line}</body>`,
    );
  // The close event also comes when the browser breaks off, so the wait ends then, too; the finish
  // event could fail to come.
  return new Promise((sent) => response.once('close', sent));
}
