/*
 * Gives buttons a common look and an optional pressed state, and builds a row of choices out of
 * them. The row keeps no choice itself: the caller passes the current value and gets the clicked
 * one back.
 */
import { Button, type ButtonProps } from '../../ui/controls/Button';
import { classNames } from '../../ui/controls/classNames';
import styles from './FittingPanel.module.css';

interface PushButtonProps extends ButtonProps {
  /** For buttons that stay down. */
  readonly pressed?: boolean;
}

/**
 * When pressed is undefined, React leaves the attribute out, so a plain button isn't announced as
 * a toggle.
 */
export const PushButton = ({ pressed, className, ...rest }: PushButtonProps) => (
  <Button {...rest} aria-pressed={pressed} className={classNames(styles.push, className)} />
);

interface ChoiceRowProps<Value extends string> {
  readonly label: string;
  readonly value: Value;
  readonly choices: readonly { readonly value: Value; readonly label: string }[];
  readonly onChange: (value: Value) => void;
}

export const ChoiceRow = <Value extends string>(props: ChoiceRowProps<Value>) => (
  <fieldset aria-label={props.label} className={styles.row}>
    {props.choices.map(({ value, label }) => (
      <PushButton key={value} pressed={value === props.value} onClick={() => props.onChange(value)}>
        {label}
      </PushButton>
    ))}
  </fieldset>
);
