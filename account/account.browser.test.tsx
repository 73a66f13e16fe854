/*
 * Runs the gate, the sign-in screen and the real account store together in a browser, with only
 * the host's auth bridge mocked. Each test opens the gate, acts as an author would and checks both
 * what is shown and what the host was asked. The store is shared by the whole module, so it has to
 * be reset before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { page, userEvent } from 'vitest/browser';
import type { AuthApi } from '../bridge/channels';
import { mount } from '../ui/testing/mount';
import { useAccountStore } from './accountStore';
import { SignInGate } from './SignInGate';

const ended = { ok: false, cancelled: true } as const;
/**
 * Holds one callback per browser sign-in that is still open. Calling it ends that sign-in as
 * cancelled.
 */
const waiting: (() => void)[] = [];
const auth = {
  session: vi.fn<AuthApi['session']>(),
  loginPassword: vi.fn<AuthApi['loginPassword']>(),
  verify2fa: vi.fn<AuthApi['verify2fa']>(),
  register: vi.fn<AuthApi['register']>(),
  loginOAuth: vi.fn<AuthApi['loginOAuth']>(),
  cancelOAuth: vi.fn<AuthApi['cancelOAuth']>(),
  logout: vi.fn<AuthApi['logout']>(),
};

/**
 * The exact match keeps "Sign in" apart from longer button names that contain it.
 */
const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
const alert = page.getByRole('alert');

beforeEach(() => {
  // The reset also drops the implementations, so the defaults below must follow it.
  vi.resetAllMocks();
  auth.session.mockResolvedValue({ authed: false });
  // A browser sign-in stays pending until cancelOAuth ends it, oldest first, which lets a test
  // look at the screen while it waits.
  auth.loginOAuth.mockImplementation(() => new Promise((end) => waiting.push(() => end(ended))));
  auth.cancelOAuth.mockImplementation(async () => {
    waiting.shift()?.();
    return true;
  });
  window.kelvraAuth = auth;
  // The second argument replaces the whole state instead of merging, so no error or two-factor
  // address leaks in from an earlier test.
  useAccountStore.setState(useAccountStore.getInitialState(), true);
});

const open = () => mount(<SignInGate>The editor</SignInGate>);

test('the editor opens for a session that holds, and without a host', async () => {
  auth.session.mockResolvedValue({ authed: true, account: { name: 'Ann' } });
  const host = open();
  // Checked without waiting, to catch the first render before the session's answer arrives.
  expect(host.textContent).toBe('Loading…');
  await expect.element(page.getByText('The editor')).toBeVisible();
  await useAccountStore.getState().logout();
  await expect.element(page.getByText('Welcome back')).toBeVisible();

  // Without a bridge there is nobody to ask, and the store lets the author in.
  window.kelvraAuth = undefined;
  await useAccountStore.getState().checkSession();
  await expect.element(page.getByText('The editor')).toBeVisible();
});

test('a password, then a code, leads into the editor', async () => {
  open();
  auth.loginPassword.mockResolvedValue({
    ok: false,
    requireTwoFactor: true,
    userId: '1',
    email: 'ann@example.com',
  });
  auth.verify2fa
    .mockResolvedValueOnce({ ok: false, error: 'Expired' })
    .mockResolvedValue({ ok: true });
  await page.getByLabelText('Email').fill('ann@example.com');
  // The box starts out ticked, so this click is what makes the last argument false, both for the
  // password and later for the code.
  await page.getByRole('checkbox').click();
  await page.getByLabelText('Password', { exact: true }).fill('secret');
  await userEvent.keyboard('{Enter}');
  await expect.element(page.getByText('Check your email')).toBeVisible();
  expect(auth.loginPassword).toHaveBeenCalledExactlyOnceWith('ann@example.com', 'secret', false);
  await expect.element(page.getByRole('button', { name: 'Google' })).not.toBeInTheDocument();

  // The code field takes the focus by itself, so the keys land there without a click. The leading
  // space reaches the host untouched.
  await userEvent.keyboard(' 12{Enter}');
  await expect.element(alert).toHaveTextContent('Expired');
  // Has to be set before the code is accepted, because the store then asks for the session again
  // and goes by that answer.
  auth.session.mockResolvedValue({ authed: true, account: {} });
  await press('Verify');
  await expect.element(page.getByText('The editor')).toBeVisible();
  expect(auth.verify2fa).toHaveBeenLastCalledWith('ann@example.com', ' 12', false);
});

test('one way of signing in at a time; the newest wins', async () => {
  open();
  await press('Google');
  // Pressing GitHub cancels Google's pending turn first. The press on "Cancel" below makes the
  // second call.
  await press('GitHub');
  await expect.element(page.getByRole('button', { name: 'Google' })).toBeVisible();
  await press('Cancel');
  await expect.element(page.getByRole('button', { name: 'GitHub' })).toBeVisible();
  expect(auth.cancelOAuth).toHaveBeenCalledTimes(2);

  // Keeps the password sign-in open until finish is called. A promise runs its function at once,
  // so finish is already the real one by then.
  let finish = (_: { ok: false; error: string }) => {};
  auth.loginPassword.mockReturnValue(new Promise((end) => (finish = end)));
  await press('Google');
  await page.getByLabelText('Password', { exact: true }).click();
  // Two presses of Enter must give one request, and that request must first cancel the open Google
  // turn.
  await userEvent.keyboard('{Enter}{Enter}');
  await vi.waitFor(() => expect(auth.loginPassword).toHaveBeenCalledOnce());
  expect(auth.cancelOAuth).toHaveBeenCalledTimes(3);
  await expect
    .element(page.getByRole('button', { name: 'Google' }))
    .toHaveAttribute('aria-disabled');
  // A cancelled browser sign-in is no failure and shows no message.
  expect(alert.query()).toBeNull();
  finish({ ok: false, error: 'Wrong' });
  await expect.element(alert).toHaveTextContent('Wrong');
  await page.getByLabelText('Email').fill('a');
  await expect.element(alert).not.toBeInTheDocument();
});

test('nothing fails in silence', async () => {
  auth.session.mockResolvedValueOnce({ authed: false, error: 'Offline' });
  open();
  await expect.element(alert).toHaveTextContent('Offline');
  // The first attempt is accepted, but the session still reads as signed out. The second gets no
  // answer at all. Each must show its own message.
  auth.loginPassword.mockResolvedValueOnce({ ok: true }).mockRejectedValueOnce(new Error('x'));
  await press('Sign in');
  await expect.element(alert).toHaveTextContent('could not keep the session');
  await press('Sign in');
  await expect.element(alert).toHaveTextContent('could not finish the sign-in');
});
