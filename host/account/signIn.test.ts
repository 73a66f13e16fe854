/*
 * Runs password sign-in, browser sign-in and the filter library against a console service started
 * in this process on a temporary data folder, with only the shell faked. The tests share that
 * service and its accounts, so their order counts: the first registers the author whom later ones
 * sign in, and the last stops the service. Each test ends signed out, with the browser mock and
 * the timers restored.
 */
import { mkdtempSync, readdirSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { shell } from 'electron';
import { afterAll, afterEach, expect, test, vi } from 'vitest';
import { startConsoleService } from '../../platform/console/startConsoleService';

vi.mock('electron', async () => (await import('./testing')).fakeShell());
const log = vi.spyOn(console, 'log').mockImplementation(() => {});
const dataFolder = mkdtempSync(join(tmpdir(), 'kelvra-console-'));
const service = await startConsoleService({ dataFolder });
// Set before the dynamic imports below, so that code which reads the address while it loads gets
// the test service. Static imports would run too early for that.
vi.stubEnv('KELVRA_CONSOLE_API', service.address);
const site = new URL('/', service.address).href;

const account = await import('./signIn');
const { cancelPendingOAuth, loginWithOAuth } = await import('./browserSignIn');
const filters = await import('./studioFilters');
const { getSessionToken } = await import('./sessionStorage');

const email = 'ann@example.com';
const password = 'correct horse';
const openExternal = vi.mocked(shell.openExternal);

/**
 * Redirects are not followed, so a test can read the `location` header itself.
 */
const form = (fields: Record<string, string>) =>
  ({ method: 'POST', redirect: 'manual', body: new URLSearchParams(fields) }) as const;
/**
 * Waits for the latest page handed to the browser: `expect.fail` throws while there is none, which
 * makes `waitFor` try again.
 */
const openedPage = () => vi.waitFor(() => openExternal.mock.lastCall?.[0] ?? expect.fail());

afterEach(() => {
  account.logoutAccount();
  // The reset forgets earlier calls, on which `openedPage` and the call count depend, and drops
  // the implementation too, so a resolving one is put back.
  openExternal.mockReset().mockResolvedValue(undefined);
  vi.useRealTimers();
});
afterAll(() => rmSync(dataFolder, { recursive: true }));

test('an author registers, signs out, and signs in with password and code', async () => {
  expect(await account.registerAccount('Ann', email, 'short')).toMatchObject({ ok: false });
  expect(await account.registerAccount('Ann', email, password)).toEqual({ ok: true });
  expect(await account.getSession()).toMatchObject({ account: { name: 'Ann', email } });
  account.logoutAccount();
  expect(await account.getSession()).toEqual({ authed: false });

  // A wrong password and an unknown address get the same answer. Bob has no account yet; a later
  // test registers him.
  const refused = { ok: false, error: 'The email or the password is wrong.' };
  expect(await account.loginWithPassword(email, 'wrong horse')).toEqual(refused);
  expect(await account.loginWithPassword('bob@example.com', password)).toEqual(refused);
  expect(await account.loginWithPassword(email, password)).toEqual({ ok: true });
  account.logoutAccount();

  // Posting this form with `twoFactor` turns the code step on. The same form without it, at the
  // end of the test, turns the step off again, so later tests need only the password.
  await fetch(site, form({ email, password, twoFactor: 'on' }));
  expect(await account.loginWithPassword(email, password)).toMatchObject({
    requireTwoFactor: true,
    email,
  });
  // The password alone stores nothing; the token comes with the code.
  expect(getSessionToken()).toBeUndefined();
  // The service logs the code in this same process, so the silenced `console.log` has it as the
  // six digits that end its latest line.
  const code = /\d{6}$/.exec(log.mock.lastCall?.[0])![0];
  expect(await account.verifyTwoFactor(email, 'x')).toEqual({
    ok: false,
    error: 'Invalid or expired code',
  });
  expect(await account.verifyTwoFactor(email, code)).toEqual({ ok: true });
  // A code works once: the second use of the same one is refused.
  expect(await account.verifyTwoFactor(email, code)).toMatchObject({ ok: false });
  await fetch(site, form({ email, password }));
});

test('a browser sign-in accepts the token only from the page that it opened', async () => {
  const attempt = loginWithOAuth('google');
  const page = await openedPage();
  // The opened page carries the app's local callback address in its `redirect` parameter.
  const callback = new URL(new URL(page).searchParams.get('redirect')!);
  // The right port with a guessed path is not enough. The 404 also leaves the attempt open, so the
  // real reply below can still complete it.
  const forged = await fetch(`${callback.origin}/auth/callback?token=stolen`);
  expect(forged.status).toBe(404);
  expect(getSessionToken()).toBeUndefined();

  const { headers } = await fetch(page, form({ step: 'login', email, password }));
  const reply = await fetch(headers.get('location')!);
  expect(await reply.text()).toContain('Signed in to Kelvra Studio. You can close this tab.');
  expect(await attempt).toEqual({ ok: true });
  expect(await account.getSession()).toMatchObject({ authed: true });
  // The local listener is gone once the attempt has ended, so even the right address no longer
  // connects.
  await expect(fetch(callback)).rejects.toThrow();

  // The encoded colon `%3A` belongs to the `redirect` parameter, while the page's own host has a
  // plain one, so only the return address changes here.
  const elsewhere = page.replace('127.0.0.1%3A', 'example.com%3A');
  expect((await fetch(elsewhere, form({ email, password }))).status).toBe(400);
});

test('a browser sign-in ends once: replaced, refused, unopened, late or signed out', async () => {
  // Starting the second attempt cancels the first before a page is opened for it, hence the single
  // call to `openExternal` below.
  const first = loginWithOAuth('google');
  const second = loginWithOAuth('github');
  expect(await first).toEqual({ ok: false, cancelled: true });
  const callback = new URL(await openedPage()).searchParams.get('redirect')!;
  expect(openExternal).toHaveBeenCalledTimes(1);
  // A callback without a token ends the attempt as failed, and the error names the email that came
  // along. Nothing is pending after that, so cancelling reports false.
  expect(await (await fetch(`${callback}?email=ann`)).text()).toContain('Sign-in failed.');
  expect(await second).toEqual({ ok: false, error: 'No token returned for ann' });
  expect(cancelPendingOAuth()).toBe(false);

  openExternal.mockRejectedValueOnce(new Error('no browser'));
  expect(await loginWithOAuth('google')).toEqual({
    ok: false,
    error: 'Could not open the google sign-in page: no browser',
  });

  // Faked before the attempt starts, so that its time limit runs on the fake clock; advancing by
  // 60,000 ms then ends it without a real minute's wait.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] });
  const late = loginWithOAuth('google');
  vi.advanceTimersByTime(60_000);
  expect(await late).toEqual({ ok: false, error: 'Sign-in timed out. Please try again.' });

  const left = loginWithOAuth('google');
  account.logoutAccount();
  expect(await left).toEqual({ ok: false, cancelled: true });
});

test('a filter gains revisions in the library and leaves it', async () => {
  await account.loginWithPassword(email, password);
  const thumbnail = { filename: 'a_thumb.png', bytes: new Uint8Array([1]) };
  const request = { filename: 'a.kelvra', bytes: new Uint8Array(2000), media: { thumbnail } };
  const created = await filters.createStudioFilter({ ...request, name: 'A' });
  const { id } = (created.data as { filter: { id: string } }).filter;
  expect(await filters.updateStudioFilter({ ...request, id, name: 'B' })).toMatchObject({
    success: true,
    data: { filter: { version: '2' }, mediaFailed: [] },
  });
  const { data } = await filters.listStudioFilters();
  // The size is that of the 2,000 bytes sent, and the version is the one that the update made.
  expect(data).toMatchObject([{ id, name: 'B', version: '2', fileSize: 2000 }]);
  const picture = await fetch((data as { thumbnailUrl: string }[])[0]!.thumbnailUrl);
  expect(await picture.arrayBuffer()).toHaveProperty('byteLength', 1);

  account.logoutAccount();
  await account.registerAccount('Bob', 'bob@example.com', password);
  expect((await filters.listStudioFilters()).data).toEqual([]);
  // To Bob, Ann's filter looks like one that does not exist, and her own delete afterwards still
  // finds it.
  expect(await filters.deleteStudioFilter(id)).toMatchObject({ httpStatus: 404 });
  await account.loginWithPassword(email, password);
  expect(await filters.deleteStudioFilter(id)).toMatchObject({ success: true });
  expect((await filters.listStudioFilters()).data).toEqual([]);
});

test('the service keeps neither passwords nor tokens; without it, every answer says so', async () => {
  await account.loginWithPassword(email, password);
  // Taken while signed in, so the files are searched for a token that is in use at that moment.
  const token = getSessionToken()!;
  const texts = readdirSync(dataFolder)
    .filter((name) => name.endsWith('.json'))
    .map((name) => readFileSync(join(dataFolder, name), 'utf8'));
  expect(texts).toHaveLength(3);
  expect(texts.join()).not.toContain(password);
  expect(texts.join()).not.toContain(token);

  // The service stays down from here on, so a test that needs it can't come after this one.
  await service.stop();
  const unreachable = { error: expect.stringContaining('can’t be reached') };
  expect(await account.getSession()).toMatchObject(unreachable);
  // Being unreachable is not a refusal, so the token outlives the failed check.
  expect(getSessionToken()).toBe(token);
  expect(await filters.listStudioFilters()).toMatchObject({ error: { code: 'NETWORK' } });
  expect(await account.loginWithPassword(email, password)).toMatchObject(unreachable);
});
