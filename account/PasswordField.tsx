/*
 * Draws a password input with a button that reveals it, plus either a strength meter or a hint for
 * a forgotten password, depending on isNew. The password belongs to the parent and passes through
 * value and onChange; only the two toggles are kept here.
 */
import { useState } from 'react';
import { Field } from '../ui/controls/Field';
import { TextInput } from '../ui/controls/TextInput';
import styles from './PasswordField.module.css';
import { passwordStrength, strengthLabels } from './passwordStrength';

interface PasswordFieldProps {
  readonly value: string;
  readonly onChange: (value: string) => void;
  /** A password being chosen gets a strength meter, a known one can be forgotten. */
  readonly isNew: boolean;
}

export function PasswordField({ value, onChange, isNew }: PasswordFieldProps) {
  // Both toggles outlive a change of isNew as long as the parent keeps this component mounted. A
  // hint that was open is hidden while a new password is chosen and shows again afterwards. The
  // buttons that flip them are of type "button", as a plain one would submit the surrounding form.
  const [shown, setShown] = useState(false);
  const [forgotten, setForgotten] = useState(false);
  return (
    <div className={styles.field}>
      <Field label="Password" layout="stacked">
        <div className={styles.box}>
          <TextInput
            type={shown ? 'text' : 'password'}
            placeholder={shown ? 'password' : '••••••••'}
            autoComplete={isNew ? 'new-password' : 'current-password'}
            className={styles.input}
            value={value}
            onChange={(event) => onChange(event.target.value)}
          />
          <button
            type="button"
            className={styles.reveal}
            aria-label={shown ? 'Hide password' : 'Show password'}
            onClick={() => setShown(!shown)}
          >
            {shown ? 'Hide' : 'Show'}
          </button>
        </div>
      </Field>
      {!isNew && (
        <button
          type="button"
          className={styles.forgotten}
          aria-expanded={forgotten}
          onClick={() => setForgotten(!forgotten)}
        >
          Forgotten it?
        </button>
      )}
      {!isNew && forgotten && (
        <p role="status" className={styles.note}>
          Studio can’t reset passwords. You can still sign in through your browser below.
        </p>
      )}
      {isNew && <StrengthMeter password={value} />}
    </div>
  );
}

/**
 * The score does double duty, as the number of lit bars and as the index of the label: a score of
 * 2 lights bars 1 and 2 and leaves 3 dark. The bars are hidden from screen readers, which get the
 * label instead.
 */
function StrengthMeter({ password }: { readonly password: string }) {
  const score = passwordStrength(password);
  return (
    <div className={styles.meter} data-score={score}>
      {[1, 2, 3].map((point) => (
        <span key={point} aria-hidden className={styles.bar} data-lit={score >= point} />
      ))}
      <span role="status" className={styles.strength}>
        {strengthLabels[score]}
      </span>
    </div>
  );
}
