/*
 * Draws a titled set of radio buttons and leaves the chosen value with the caller.
 */
import { useId } from 'react';
import styles from './RadioList.module.css';

interface RadioListProps<Value extends string> {
  readonly name: string;
  readonly value: Value;
  /**
   * Each `value` doubles as the React key, so no two choices in a list may share one.
   */
  readonly choices: readonly { readonly value: Value; readonly label: string }[];
  readonly onChange: (value: Value) => void;
}

/** Choices too long to stand in a row. */
export function RadioList<Value extends string>(props: RadioListProps<Value>) {
  const { name, value, choices, onChange } = props;
  // Browsers group radio buttons by their `name` attribute. An id of its own keeps a list from
  // clearing the choice in another list that has the same heading.
  const group = useId();
  return (
    <fieldset className={styles.list}>
      <legend className={styles.name}>{name}</legend>
      {choices.map((choice) => (
        <label key={choice.value} className={styles.choice}>
          <input
            type="radio"
            name={group}
            checked={choice.value === value}
            onChange={() => onChange(choice.value)}
          />
          {choice.label}
        </label>
      ))}
    </fieldset>
  );
}
