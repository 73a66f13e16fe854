import { useRef, useState } from 'react';
import { type BrowserProvider, useAccountStore } from './accountStore';

type Waiting = 'submit' | BrowserProvider;

/** Lets one way of signing in run at a time; a newer one ends a browser sign-in that waits. */
export function useSignInTurns() {
  const [busy, setBusy] = useState<Waiting>();
  const latest = useRef<{ readonly turn: number; readonly busy?: Waiting }>({ turn: 0 });
  const { loginOAuth, cancelOAuth } = useAccountStore.getState();

  const begin = (next?: Waiting) => {
    const turn = latest.current.turn + 1;
    latest.current = { turn, busy: next };
    setBusy(next);
    return () => latest.current.turn === turn;
  };

  const run = async (next: Waiting, action: () => Promise<void>) => {
    const before = latest.current.busy;
    if (before === 'submit') return;
    const isLatest = begin(next);
    try {
      if (before) await cancelOAuth();
      if (isLatest()) await action();
    } finally {
      if (isLatest()) begin();
    }
  };

  return {
    busy,
    submit: (action: () => Promise<void>) => run('submit', action),
    /** A second press on the same provider cancels it. */
    pressProvider: async (provider: BrowserProvider, keepSignedIn: boolean) => {
      if (latest.current.busy !== provider) {
        return run(provider, () => loginOAuth(provider, keepSignedIn));
      }
      begin();
      await cancelOAuth();
    },
  };
}
