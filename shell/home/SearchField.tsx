/*
 * Draws a search box whose text lives with the caller: each edit hands the new string to onChange,
 * and the box shows it once it comes back as value.
 */
import type { Ref } from 'react';
import { TextInput } from '../../ui/controls/TextInput';
import { HomeSearchIcon } from './homeIcons';
import styles from './SearchField.module.css';

interface SearchFieldProps {
  readonly searchRef: Ref<HTMLInputElement>;
  readonly label: string;
  readonly placeholder?: string;
  readonly value: string;
  readonly onChange: (query: string) => void;
  /** The keys that lead here. */
  readonly keyHint?: string;
}

export function SearchField(props: SearchFieldProps) {
  // The label doubles as the placeholder when none is passed; an empty string counts as passed and
  // leaves the field without a hint.
  const { searchRef, label, placeholder = label, value, onChange, keyHint } = props;
  return (
    <div className={styles.box}>
      <HomeSearchIcon size={15} className={styles.icon} />
      <TextInput
        ref={searchRef}
        aria-label={label}
        placeholder={placeholder}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        className={styles.input}
      />
      {keyHint && (
        <kbd aria-hidden className={styles.keys}>
          {keyHint}
        </kbd>
      )}
    </div>
  );
}
