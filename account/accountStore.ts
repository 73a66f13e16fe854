/*
 * Keeps who is signed in and carries out the ways of signing in through the host's bridge on
 * window. A sign-in clears the old error, asks the host and sorts the answer into success, a
 * two-factor code or a failure. Success alone doesn't sign anyone in: the session is read again,
 * and that answer sets the status. The status starts as 'checking', and no action returns to it.
 */
import { create } from 'zustand';
import type { ConsoleAccount, SessionStatus, SignInResult } from '../bridge/hostRecords';

export type BrowserProvider = 'google' | 'github';

export interface AccountStore {
  readonly status: 'checking' | 'signedIn' | 'signedOut';
  readonly account?: ConsoleAccount;
  /** The last sign-in failure. */
  readonly error?: string;
  /** The address that waits for a two-factor code. */
  readonly twoFactorEmail?: string;

  checkSession(): Promise<void>;
  loginPassword(email: string, password: string, keepSignedIn?: boolean): Promise<void>;
  register(name: string, email: string, password: string, keepSignedIn?: boolean): Promise<void>;
  submit2fa(code: string, keepSignedIn?: boolean): Promise<void>;
  loginOAuth(provider: BrowserProvider, keepSignedIn?: boolean): Promise<void>;
  cancelOAuth(): Promise<void>;
  logout(): Promise<void>;
  clearError(): void;
}

const noAnswer = 'Studio could not finish the sign-in. Please try again.';
const sessionLost =
  'You signed in, but this machine could not keep the session. Try again without “Keep me signed in”.';

/** Who is signed in. The session itself stays with the host. */
export const useAccountStore = create<AccountStore>()((set, get) => {
  // Looked up on each call, so a bridge that is set or removed later is noticed.
  const bridge = () => window.kelvraAuth;

  const show = (session: SessionStatus, signedOutError?: string) => {
    if (session.authed) set({ status: 'signedIn', account: session.account });
    else {
      // The session's own error wins over the caller's. With neither, the key is left out, so an
      // error already on show stays.
      const error = session.error ?? signedOutError;
      set({ status: 'signedOut', account: undefined, ...(error && { error }) });
    }
  };

  const refreshSignedIn = async () => {
    // Without a bridge nothing is changed.
    const session = await bridge()?.session();
    if (session) show(session, sessionLost);
  };

  /** A host that can't answer must not leave the author with a silent screen. */
  const attempt = async (step: () => Promise<void>) => {
    set({ error: undefined });
    await step().catch(() => set({ error: noAnswer }));
  };

  // An empty error text also gives way to the fallback, so a refusal always has words to show.
  const accept = async (result: SignInResult | undefined, refused: string) => {
    if (!result) return;
    if (result.ok) await refreshSignedIn();
    else if (result.requireTwoFactor) set({ twoFactorEmail: result.email });
    else set({ error: result.error || refused });
  };

  return {
    status: 'checking',

    checkSession: async () => {
      const api = bridge();
      // With no host there is no session to check, so the editor opens without an account.
      if (!api) return set({ status: 'signedIn', account: undefined });
      await api.session().then(show, () => set({ status: 'signedOut', error: noAnswer }));
    },

    loginPassword: (...fields) =>
      attempt(async () => accept(await bridge()?.loginPassword(...fields), 'Login failed')),

    register: (...fields) =>
      attempt(async () =>
        accept(await bridge()?.register(...fields), 'Could not create your account'),
      ),

    submit2fa: async (code, keepSignedIn) => {
      const { twoFactorEmail } = get();
      // A code means nothing without the address it was sent for.
      if (!twoFactorEmail) return;
      await attempt(async () => {
        const result = await bridge()?.verify2fa(twoFactorEmail, code, keepSignedIn);
        // Dropped before the session is read, so that a lost session leads back to the first form
        // with its message. A refused code keeps the address and can be tried again.
        if (result?.ok) set({ twoFactorEmail: undefined });
        await accept(result, 'Invalid or expired code');
      });
    },

    loginOAuth: (provider, keepSignedIn) =>
      attempt(async () => {
        const result = await bridge()?.loginOAuth(provider, keepSignedIn);
        // Handled apart from accept, because a browser sign-in can also be cancelled, which must
        // stay silent.
        if (result?.ok) await refreshSignedIn();
        else if (result && !result.cancelled) set({ error: result.error || 'Sign-in failed' });
      }),

    cancelOAuth: async () => {
      await bridge()?.cancelOAuth();
    },

    logout: async () => {
      // Without a host a sign-out would shut the author out of an editor that needs no account.
      if (!bridge()) return;
      await bridge()?.logout();
      set({ status: 'signedOut', account: undefined, twoFactorEmail: undefined });
    },

    clearError: () => set({ error: undefined }),
  };
});
