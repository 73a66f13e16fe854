/*
 * Shows a feature's name as a button and swaps it for a text box while it is being renamed. Enter
 * and Escape report nothing themselves: they blur the box, and the blur handler alone decides
 * whether onRename gets a new name. A ref carries the wish for focus across the swap, since the
 * box and the button are never mounted together.
 */
import { type KeyboardEvent, useRef, useState } from 'react';
import { Tooltip } from '../../../ui/controls/Tooltip';
import { isLeft, reportsLate } from '../../../ui/typedText';
import styles from './FeatureCard.module.css';

interface FeatureNameProps {
  readonly name: string;
  readonly isActive: boolean;
  readonly onRename: (name: string) => void;
}

/** The name, which a double click or F2 turns into a text box. */
export function FeatureName({ name, isActive, onRename }: FeatureNameProps) {
  const [isRenaming, setRenaming] = useState(false);
  const keepsFocus = useRef(false);

  if (!isRenaming) {
    return (
      <Tooltip text="Double-click to rename">
        <button
          // After a renaming, the focus returns from the text box to the name.
          ref={(button) => {
            if (button && keepsFocus.current) button.focus();
            keepsFocus.current = false;
          }}
          type="button"
          aria-pressed={isActive}
          className={styles.name}
          onDoubleClick={() => setRenaming(true)}
          onKeyDown={({ key }) => key === 'F2' && setRenaming(true)}
        >
          {name}
        </button>
      </Tooltip>
    );
  }

  const leave = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key !== 'Enter' && event.key !== 'Escape') return;
    // The old name goes back in first, so that the blur finds nothing changed and reports nothing.
    if (event.key === 'Escape') event.currentTarget.value = name;
    keepsFocus.current = true;
    event.currentTarget.blur();
  };
  return (
    <input
      {...reportsLate}
      ref={(box) => box?.focus()}
      type="text"
      aria-label="Feature name"
      defaultValue={name}
      spellCheck={false}
      className={styles.nameBox}
      onFocus={({ target }) => target.select()}
      onKeyDown={leave}
      onBlur={(event) => {
        const typed = event.target.value.trim();
        // Blank text is dropped: three spaces trim to an empty string, and the old name stays.
        if (typed && typed !== name) onRename(typed);
        if (isLeft(event)) setRenaming(false);
      }}
    />
  );
}
