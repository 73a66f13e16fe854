/*
 * Draws one button per browser provider and a line of status text, and keeps no state of its own.
 * The parent says which provider is being waited for, and each press goes back to it with that
 * provider.
 */
import { Button } from '../ui/controls/Button';
import { Spinner } from '../ui/controls/Spinner';
import type { BrowserProvider } from './accountStore';
import styles from './BrowserSignIn.module.css';

interface BrowserSignInProps {
  readonly waiting?: BrowserProvider;
  readonly disabled: boolean;
  readonly onPress: (provider: BrowserProvider) => void;
}

const providers: readonly (readonly [BrowserProvider, string])[] = [
  ['google', 'Google'],
  ['github', 'GitHub'],
];

/**
 * The waiting button stays pressable as the way to cancel, and onPress is the same call for
 * starting and cancelling, so the parent must tell them apart. With waiting 'google', Google reads
 * "Cancel" beside a spinner while GitHub keeps its name.
 */
export function BrowserSignIn({ waiting, disabled, onPress }: BrowserSignInProps) {
  return (
    <section aria-label="Sign in through your browser" className={styles.block}>
      <p className={styles.divider}>or continue with</p>
      <div className={styles.providers}>
        {providers.map(([provider, name]) => (
          <Button
            key={provider}
            className={styles.provider}
            disabled={disabled}
            icon={waiting === provider && <Spinner />}
            onClick={() => onPress(provider)}
          >
            {waiting === provider ? 'Cancel' : name}
          </Button>
        ))}
      </div>
      <p role="status" className={styles.note}>
        {waiting
          ? 'Waiting for your browser. You can cancel here or use email instead.'
          : 'We open your browser to finish, then bring you back to Studio.'}
      </p>
    </section>
  );
}
