/*
 * Draws the sign-in form and moves it between three steps: signing in, creating an account and
 * entering a two-factor code. The text fields live here, while failures and the address awaiting a
 * code come from the account store. A submit picks the store action for the current step and hands
 * it to useSignInTurns, which also takes the presses on the browser providers and reports what is
 * busy. Nothing here leads into the editor; that follows from the store's status.
 */
import { type FormEvent, useState } from 'react';
import { BrandMark } from '../ui/controls/BrandMark';
import { Button } from '../ui/controls/Button';
import { Checkbox } from '../ui/controls/Checkbox';
import { Field } from '../ui/controls/Field';
import { SegmentedControl } from '../ui/controls/SegmentedControl';
import { TextInput, type TextInputProps } from '../ui/controls/TextInput';
import { ErrorCallout } from '../ui/modal/ErrorCallout';
import { useDocumentTheme } from '../workbench/useDocumentTheme';
import { useMenuUndo } from '../workbench/useMenuUndo';
import { useAccountStore } from './accountStore';
import { BrowserSignIn } from './BrowserSignIn';
import { PasswordField } from './PasswordField';
import styles from './SignInScreen.module.css';
import { SignInShowcase } from './SignInShowcase';
import { otherMode, type SignInMode, signInSteps } from './signInSteps';
import { ThemeButton } from './ThemeButton';
import { useSignInTurns } from './useSignInTurns';

const modes = [
  { value: 'signin', label: 'Sign in' },
  { value: 'signup', label: 'Create an account' },
];

/**
 * All steps share these fields, so an email and password typed for signing in are still there
 * after switching to a new account. The keys also limit which names change accepts.
 */
const emptyFields = { name: '', email: '', password: '', code: '' };

/** What a signed-out author sees in place of the program. */
export function SignInScreen() {
  useDocumentTheme();
  useMenuUndo();
  const error = useAccountStore((state) => state.error);
  const twoFactorEmail = useAccountStore((state) => state.twoFactorEmail);
  // Read without subscribing, because the actions stay the same functions for the life of the
  // store. The values above need a subscription to redraw the screen.
  const { loginPassword, register, submit2fa, clearError } = useAccountStore.getState();
  const [mode, setMode] = useState<SignInMode>('signin');
  const [fields, setFields] = useState(emptyFields);
  // The checkbox shows only when signing in, yet the choice goes along with every way in,
  // including the code step and the browser providers. It holds true until the author clears it.
  const [keepSignedIn, setKeepSignedIn] = useState(true);
  const [isNoAddress, setNoAddress] = useState(false);
  const { busy, submit, pressProvider } = useSignInTurns();

  // A waiting two-factor address overrides the chosen mode. Once the store drops that address, the
  // form falls back to the mode that was selected before.
  const step = twoFactorEmail ? 'code' : mode;
  const { heading, lead, submit: submitText } = signInSteps[step];
  const { name, email, password, code } = fields;

  // Typing in a field removes the old message at once, whether it came from the store or from the
  // address check. The update builds on the current fields, so that quick changes to two of them
  // don't overwrite each other.
  const change = (field: keyof typeof emptyFields) => (value: string) => {
    clearError();
    setNoAddress(false);
    setFields((current) => ({ ...current, [field]: value }));
  };
  const switchMode = (next: SignInMode) => {
    clearError();
    setNoAddress(false);
    setMode(next);
  };

  // Rebuilt on each render, so the action that gets submitted carries the fields as they are now
  // shown.
  const actions = {
    signin: () => loginPassword(email, password, keepSignedIn),
    signup: () => register(name, email, password, keepSignedIn),
    code: () => submit2fa(code, keepSignedIn),
  };
  const handleSubmit = (event: FormEvent<HTMLFormElement>) => {
    event.preventDefault();
    // The form's noValidate turns off the browser's own bubbles and its blocking of the submit,
    // but the :invalid state still works and is read here. The email input's type is what makes
    // "ann" match. An empty email isn't marked as required, so it passes and is left for the host
    // to refuse.
    const wrong = event.currentTarget.querySelector<HTMLInputElement>('input:invalid');
    if (wrong) {
      // Returning before submit means that an incomplete address never reaches the host. The focus
      // goes to the input that needs correcting.
      setNoAddress(true);
      wrong.focus();
      return;
    }
    void submit(actions[step]);
  };

  // The local check comes first. The two seldom meet, as editing a field or switching the mode
  // clears both.
  const problem = isNoAddress ? 'That is no complete email address.' : error;

  return (
    <main className={styles.screen}>
      <div className={styles.card}>
        <div className={styles.column}>
          <header className={styles.brand}>
            <BrandMark size={24} />
            <span className={styles.name}>
              Kelvra <span className={styles.muted}>Studio</span>
            </span>
            <ThemeButton />
          </header>

          <div className={styles.intro}>
            <h1 className={styles.heading}>{heading}</h1>
            {/* An error takes the introduction's place, so that the form doesn't move. */}
            {problem ? (
              <ErrorCallout text={problem} />
            ) : (
              <p className={styles.muted}>{lead(twoFactorEmail ?? '')}</p>
            )}
          </div>

          {step !== 'code' && (
            <SegmentedControl
              aria-label="Sign in or create an account"
              className={styles.modes}
              items={modes}
              value={mode}
              onChange={(value) => switchMode(value as SignInMode)}
            />
          )}
          <form noValidate className={styles.form} onSubmit={handleSubmit}>
            {step === 'signup' && (
              <TextField
                label="Your name"
                placeholder="Alex Rivera"
                autoComplete="name"
                autoFocus
                value={name}
                onValue={change('name')}
              />
            )}
            {step !== 'code' && (
              <>
                <TextField
                  key={mode}
                  label="Email"
                  type="email"
                  placeholder="alex@example.com"
                  autoComplete="email"
                  autoFocus={mode === 'signin'}
                  invalid={isNoAddress}
                  value={email}
                  onValue={change('email')}
                />
                <PasswordField
                  isNew={mode === 'signup'}
                  value={password}
                  onChange={change('password')}
                />
              </>
            )}
            {step === 'code' && (
              <TextField
                label="Verification code"
                placeholder="000000"
                inputMode="numeric"
                autoComplete="one-time-code"
                autoFocus
                mono
                className={styles.code}
                value={code}
                onValue={change('code')}
              />
            )}
            {step === 'signin' && (
              <Checkbox
                label="Keep me signed in on this machine"
                checked={keepSignedIn}
                onChange={setKeepSignedIn}
              />
            )}
            <Button
              type="submit"
              variant="primary"
              working={busy === 'submit'}
              className={styles.submit}
            >
              {submitText}
            </Button>
          </form>

          {step !== 'code' && (
            <>
              <BrowserSignIn
                waiting={busy === 'submit' ? undefined : busy}
                disabled={busy === 'submit'}
                onPress={(provider) => void pressProvider(provider, keepSignedIn)}
              />
              <p className={styles.footer}>
                {otherMode[mode].question}{' '}
                <button
                  type="button"
                  className={styles.link}
                  onClick={() => switchMode(otherMode[mode].mode)}
                >
                  {otherMode[mode].link}
                </button>
              </p>
            </>
          )}
        </div>
        <SignInShowcase />
      </div>
    </main>
  );
}

/**
 * Callers get the text itself through onValue instead of a change event, and can pass the other
 * input props straight through.
 */
interface TextFieldProps extends TextInputProps {
  readonly label: string;
  readonly onValue: (value: string) => void;
}

/**
 * The default class applies only when none is given, so the code field's own class replaces it
 * rather than adding to it. The handler is set after the spread and therefore wins over an
 * onChange among the passed props.
 */
function TextField({ label, onValue, className = styles.input, ...input }: TextFieldProps) {
  return (
    <Field label={label} layout="stacked">
      <TextInput
        {...input}
        className={className}
        onChange={(event) => onValue(event.target.value)}
      />
    </Field>
  );
}
