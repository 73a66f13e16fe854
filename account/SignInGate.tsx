import { type ReactNode, useEffect } from 'react';
import { useAccountStore } from './accountStore';
import styles from './SignInGate.module.css';
import { SignInScreen } from './SignInScreen';

/** Shows nothing of the editor until the author's session is known to hold. */
export function SignInGate({ children }: { readonly children: ReactNode }) {
  const status = useAccountStore((state) => state.status);
  const checkSession = useAccountStore((state) => state.checkSession);

  useEffect(() => void checkSession(), [checkSession]);

  if (status === 'checking') return <main className={styles.loading}>Loading…</main>;
  return status === 'signedOut' ? <SignInScreen /> : children;
}
