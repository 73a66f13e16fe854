import { type KeyboardEvent, useState } from 'react';
import { TextInput, type TextInputProps } from '../../ui/controls/TextInput';

interface InspectorTextProps extends Omit<TextInputProps, 'value' | 'onChange' | 'defaultValue'> {
  readonly value: string;
  /** Called when the author leaves the box, or presses Enter, with another text than it had. */
  readonly onCommit: (text: string) => void;
}

/** A text that is written once the author is done with it; Escape takes the typing back. */
export function InspectorText({ value, onCommit, ...rest }: InspectorTextProps) {
  const [draft, setDraft] = useState({ of: value, text: value });
  // Typing belongs to the value it started from: an undo meanwhile makes it void.
  const text = draft.of === value ? draft.text : value;

  const commit = () => {
    setDraft({ of: value, text: value });
    if (text !== value) onCommit(text);
  };
  const handleKey = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key === 'Enter') event.currentTarget.blur();
    if (event.key !== 'Escape' || text === value) return;
    event.stopPropagation();
    setDraft({ of: value, text: value });
  };

  return (
    <TextInput
      {...rest}
      value={text}
      onChange={({ target }) => setDraft({ of: value, text: target.value })}
      onBlur={commit}
      onKeyDown={handleKey}
    />
  );
}
