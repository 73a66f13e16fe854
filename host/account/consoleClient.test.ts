/*
 * Tests the requests to the console, the sign-in and the filter calls against a local peer that
 * records what it gets and gives prepared replies. The peer's address is put in the environment
 * before the modules are loaded, hence the dynamic imports. The stored session and the peer's
 * record carry over from one test to the next, so order counts: the first test needs that no
 * session is stored yet.
 */
import { expect, test, vi } from 'vitest';
import { startPeer } from './testing';

vi.mock('electron', async () => (await import('./testing')).fakeShell());
const peer = await startPeer();
vi.stubEnv('KELVRA_CONSOLE_API', peer.address);
const { consoleRequest, isAuthRejection, putToUploadUrl } = await import('./consoleClient');
const { getSession, loginWithPassword, registerAccount, verifyTwoFactor } = await import(
  './signIn'
);
const { createStudioFilter, listFilterCategories, updateStudioFilter } = await import(
  './studioFilters'
);
const { getSessionToken, storeSession } = await import('./sessionStorage');

const filters = '/customer/studio/filters';
const upload = { filename: 'a.kelvra', bytes: new Uint8Array([1, 2, 3]) };
const picture = { filename: 'a.png', bytes: new Uint8Array(5) };
/**
 * Empties the peer's record while reading it, so each call tells only what came since it was last
 * emptied.
 */
const requests = () => peer.seen.splice(0).map(({ line, body }) => [line, body]);

test('without a session nothing is sent', async () => {
  expect(await consoleRequest(filters)).toEqual({
    success: false,
    error: { code: 'UNAUTHORIZED', message: 'Sign in to Kelvra Studio first.' },
  });
  expect(peer.seen).toEqual([]);
});

test('passes envelopes on, and makes one of a reply that is none', async () => {
  storeSession('token');
  peer.answer(`GET ${filters}`, 200, { success: false, extra: 1 });
  expect(await consoleRequest(filters, { headers: { 'content-type': 'text/plain' } })).toEqual({
    success: false,
    extra: 1,
    httpStatus: 200,
  });
  const { headers } = peer.seen.splice(0)[0]!;
  expect(headers).toMatchObject({ authorization: 'Bearer token', 'content-type': 'text/plain' });

  // HTML, an empty body and a JSON null are no envelopes. Each becomes a BAD_RESPONSE, which has
  // no httpStatus.
  for (const body of ['<html>', '', 'null']) {
    peer.answer(`GET ${filters}`, 502, body);
    const error = { code: 'BAD_RESPONSE', message: 'HTTP 502' };
    expect(await consoleRequest(filters)).toEqual({ success: false, error });
  }
  expect(await putToUploadUrl(`${peer.address}/gone`, upload.bytes)).toEqual({
    ok: false,
    error: 'upload PUT failed: HTTP 404',
  });
});

// Status 403 is enough by itself, and so is VALIDATION_ERROR under another status. The last row is
// a reply that was no envelope, which says nothing about the session.
test.each([
  [403, { code: 'X' }, true],
  [500, { code: 'VALIDATION_ERROR' }, true],
  [500, { code: 'X' }, false],
  [undefined, { code: 'BAD_RESPONSE' }, false],
])('status %s with %j refuses the session: %s', (httpStatus, { code }, refused) => {
  const envelope = { success: false, httpStatus, error: { code, message: '' } };
  expect(isAuthRejection(envelope)).toBe(refused);
});

test('a refused session ends, unless a newer one has replaced it; a failing service ends none', async () => {
  const me = 'GET /customer/auth/me';
  storeSession('token');
  peer.answer(me, 500, { success: false, error: { code: 'X', message: 'Down' } });
  expect(await getSession()).toMatchObject({
    authed: false,
    error: expect.stringContaining('Down'),
  });
  expect(getSessionToken()).toBe('token');

  peer.answer(me, 401, { success: false });
  // Left unawaited, so that the newer token is stored while the check of the old one is under way;
  // its late refusal must not end the newer session.
  const check = getSession();
  storeSession('newer');
  expect(await check).toEqual({ authed: false });
  expect(getSessionToken()).toBe('newer');
  await getSession();
  expect(getSessionToken()).toBeUndefined();
});

test('a code that earned a token ends the sign-in, whatever else the reply repeats', async () => {
  const data = { requireTwoFactor: true, token: 'earned' };
  peer.answer('POST /customer/auth/2fa/verify', 200, { success: true, data });
  expect(await verifyTwoFactor('ann@example.com', '123456')).toEqual({ ok: true });
  expect(getSessionToken()).toBe('earned');
});

test('a filter is announced exactly, then sent, then its pictures', async () => {
  storeSession('token');
  // Clears what earlier tests have left, since the record is compared in full below.
  requests();
  const data = {
    filter: { id: '7' },
    uploadUrl: `${peer.address}/package`,
    thumbnailUploadUrl: `${peer.address}/thumbnail`,
  };
  peer.answer(`POST ${filters}`, 201, { success: true, data });
  // Only the package has an answer. The thumbnail's upload gets a 404, and filterPreview is given
  // no address; the filter still succeeds, and mediaFailed names just the thumbnail.
  peer.answer('PUT /package', 200, '');
  const media = { thumbnail: picture, filterPreview: picture };
  expect(await createStudioFilter({ ...upload, name: 'A', categoryId: '', media })).toEqual({
    success: true,
    data: { filter: { id: '7' }, mediaFailed: ['thumbnail'] },
    httpStatus: 201,
  });
  const described = '{"filename":"a.png","fileSize":5}';
  // Bodies are compared as text, so the order of fields counts. The empty categoryId is left out,
  // while the missing description is sent as an empty string.
  expect(requests()).toEqual([
    [
      `POST ${filters}`,
      `{"name":"A","description":"","filename":"a.kelvra","fileSize":3,"thumbnail":${described},"filterPreview":${described}}`,
    ],
    ['PUT /package', '\x01\x02\x03'],
    ['PUT /thumbnail', '\0'.repeat(5)],
  ]);

  // The id has to stay one path segment, so its slash and question mark are escaped: a/b? becomes
  // a%2Fb%3F.
  peer.answer(`PUT ${filters}/a%2Fb%3F`, 200, { success: true, data });
  // An update leaves out the name, which isn't given here, but sends the empty description.
  await updateStudioFilter({ ...upload, id: 'a/b?', description: '', categoryId: 'fun' });
  expect(requests()[0]?.[1]).toBe(
    '{"filename":"a.kelvra","fileSize":3,"description":"","categoryId":"fun"}',
  );
});

test('a silent service is given up soon, but not while it makes a filter or an account', async () => {
  const { timeout } = AbortSignal;
  const aMinute = 60_000;
  // Limits under a minute run out at once and longer ones keep their real length, so a call shows
  // by failing which kind it has.
  vi.spyOn(AbortSignal, 'timeout').mockImplementation((ms) =>
    ms < aMinute ? AbortSignal.abort() : timeout(ms),
  );
  peer.answer(`GET ${filters}`, 200, { success: true });
  peer.answer(`POST ${filters}`, 200, { success: true });
  expect((await consoleRequest(filters)).error?.code).toBe('NETWORK');
  expect((await consoleRequest(filters, { method: 'POST' })).success).toBe(true);
  for (const step of ['login', '2fa/verify', 'register']) {
    peer.answer(`POST /customer/auth/${step}`, 200, { success: true, data: { token: 'new' } });
  }
  const unreachable = { ok: false, error: expect.stringContaining('can’t be reached') };
  expect(await loginWithPassword('ann@example.com', 'secret')).toEqual(unreachable);
  expect(await verifyTwoFactor('ann@example.com', '123456')).toEqual(unreachable);
  expect(await registerAccount('Ann', 'ann@example.com', 'secret')).toEqual({ ok: true });
  vi.restoreAllMocks();
});

test.each([
  ['fails', { uploadUrl: `${peer.address}/full` }, 'upload PUT failed: HTTP 404'],
  ['has nowhere to go', {}, 'upload failed'],
])('when the package %s, a new filter still tells its record', async (_case, place, message) => {
  // In the second case place is empty, so the reply has a record but no upload address.
  peer.answer(`POST ${filters}`, 200, { success: true, data: { filter: { id: '7' }, ...place } });
  peer.answer(`PUT ${filters}/7`, 200, { success: true, data: { filter: { id: '7' }, ...place } });
  const failure = { success: false, error: { code: 'UPLOAD_FAILED', message } };
  const data = { filter: { id: '7' } };
  // The new record exists although its package is missing, so it comes back with the failure; an
  // update gives the failure alone.
  expect(await createStudioFilter(upload)).toEqual({ ...failure, data, httpStatus: 200 });
  expect(await updateStudioFilter({ ...upload, id: '7' })).toEqual(failure);
});

test('categories come in two shapes and never fail', async () => {
  const categories = [{ id: '1', name: 'Fun' }];
  for (const data of [categories, { categories }]) {
    peer.answer(`GET ${filters}/categories`, 200, { success: true, data });
    expect((await listFilterCategories()).data).toEqual({ categories });
  }
  peer.answer(`GET ${filters}/categories`, 500, {});
  expect(await listFilterCategories()).toMatchObject({ success: true, data: { categories: [] } });
});
