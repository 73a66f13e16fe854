import { type FocusEvent, type KeyboardEvent, useState } from 'react';
import { TextInput, type TextInputProps } from '../../ui/controls/TextInput';
import { isLeft, reportsLate } from '../../ui/typedText';

interface InspectorTextProps extends Omit<TextInputProps, 'value' | 'onChange' | 'defaultValue'> {
  readonly value: string;
  /** Called when the author leaves the box, or presses Enter, with another text than it had. */
  readonly onCommit: (text: string) => void;
}

interface Draft {
  readonly of: string | undefined;
  readonly text: string;
  /** The text that the caller has heard last. */
  readonly told: string;
}

/** A text that is written once the author is done with it; Escape takes the typing back. */
export function InspectorText({ value, onCommit, ...rest }: InspectorTextProps) {
  const untouched: Draft = { of: value, text: value, told: value };
  const [stored, setDraft] = useState(untouched);
  // What was told while the author types on goes with whatever value has become of it.
  if (stored.of === undefined) setDraft({ ...stored, of: value });
  // Typing belongs to the value it started from: an undo meanwhile makes it void.
  const { text, told } = (stored.of ?? value) === value ? stored : untouched;

  const commit = (event: FocusEvent) => {
    setDraft(isLeft(event) ? untouched : { of: undefined, text, told: text });
    if (text !== told) onCommit(text);
  };
  const handleKey = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key === 'Enter') event.currentTarget.blur();
    if (event.key !== 'Escape' || text === value) return;
    event.stopPropagation();
    setDraft(untouched);
  };

  return (
    <TextInput
      {...rest}
      {...reportsLate}
      value={text}
      onChange={({ target }) => setDraft({ of: value, text: target.value, told })}
      onBlur={commit}
      onKeyDown={handleKey}
    />
  );
}
