/*
 * Draws a search box: an icon, a `TextInput` of type "search" and, when `keyHint` is given, the
 * names of its keys. The caller holds the query: an edit leaves through `onChange` and shows once
 * it comes back as `value`.
 */
import { Search } from 'lucide-react';
import type { Ref } from 'react';
import { icon } from '../icons/icon';
import { keyNames } from '../keyNames';
import styles from './SearchField.module.css';
import { TextInput } from './TextInput';

const SearchIcon = icon(Search, 15, { strokeWidth: 1.9 });

interface SearchFieldProps {
  readonly searchRef?: Ref<HTMLInputElement>;
  readonly label: string;
  readonly placeholder?: string;
  readonly value: string;
  readonly onChange: (query: string) => void;
  /** The keys that lead here. */
  readonly keyHint?: string;
}

export function SearchField(props: SearchFieldProps) {
  // An omitted placeholder repeats the label; an empty string counts as given and leaves the box
  // blank.
  const { searchRef, label, placeholder = label, value, onChange, keyHint } = props;
  return (
    <div className={styles.box}>
      <SearchIcon className={styles.icon} />
      <TextInput
        ref={searchRef}
        type="search"
        aria-label={label}
        placeholder={placeholder}
        value={value}
        onChange={(event) => onChange(event.target.value)}
        className={styles.input}
      />
      {keyHint && (
        <kbd aria-hidden className={styles.keys}>
          {keyNames(keyHint)}
        </kbd>
      )}
    </div>
  );
}
