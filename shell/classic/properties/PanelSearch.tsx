/*
 * Draws a search box whose text belongs to the caller, and answers two keys pressed anywhere in
 * the window. A listener added on mount hands key events to an effect event, which finds the input
 * through the ref shared with the search field. Typing, Escape and the clear button report through
 * the same `onChange`, the last two with an empty string.
 */
import { X } from 'lucide-react';
import { useEffect, useEffectEvent, useRef } from 'react';
import { classNames } from '../../../ui/controls/classNames';
import { IconButton } from '../../../ui/controls/IconButton';
import { SearchField } from '../../../ui/controls/SearchField';
import { icon } from '../../../ui/icons/icon';
import { modalStack } from '../../../ui/modal/modalStack';
import styles from './PanelSearch.module.css';

/**
 * Made once here, since a component type created during rendering would be mounted anew each time.
 */
const ClearIcon = icon(X, 13);

interface PanelSearchProps {
  readonly value: string;
  readonly onChange: (value: string) => void;
  readonly placeholder?: string;
  readonly className?: string;
}

/** The search box at the head of a panel, which Cmd or Ctrl with F leads to. */
export function PanelSearch(props: PanelSearchProps) {
  const { value, onChange, placeholder = 'Search controls...', className } = props;
  const field = useRef<HTMLInputElement>(null);

  const handleKey = useEffectEvent((event: KeyboardEvent) => {
    const input = field.current;
    // A code editor has its own search, and a closed panel can't be searched.
    if (!input || event.defaultPrevented || !input.checkVisibility()) return;
    // While a modal is open, the shortcut is neither handled nor kept from the browser here.
    if (event.key === 'f' && (event.metaKey || event.ctrlKey) && modalStack.length === 0) {
      event.preventDefault();
      input.focus();
    }
    // Escape clears the text only while this input has the focus, so elsewhere the key keeps its
    // other uses.
    if (event.key === 'Escape' && document.activeElement === input) {
      onChange('');
      input.blur();
    }
  });
  // The listener can stay for the life of the component, because an effect event sees the
  // `onChange` of the latest render.
  useEffect(() => {
    const listen = (event: KeyboardEvent) => handleKey(event);
    window.addEventListener('keydown', listen);
    return () => window.removeEventListener('keydown', listen);
  }, []);

  return (
    <div className={classNames(styles.search, className)}>
      <SearchField
        searchRef={field}
        label="Search panels"
        placeholder={placeholder}
        value={value}
        onChange={onChange}
        keyHint={value === '' ? '⌘F' : undefined}
      />
      {value !== '' && (
        <IconButton
          label="Clear search"
          className={styles.clear}
          onClick={() => {
            onChange('');
            // The button goes away once the text is empty, so the focus is moved to the input and
            // not lost with it.
            field.current?.focus();
          }}
        >
          <ClearIcon />
        </IconButton>
      )}
    </div>
  );
}
