import type { FocusEvent, KeyboardEvent } from 'react';
import { TextInput, type TextInputProps } from '../../ui/controls/TextInput';
import { useTypedDraft } from '../../ui/controls/typedDraft';
import { reportsLate } from '../../ui/typedText';

interface InspectorTextProps extends Omit<TextInputProps, 'value' | 'onChange' | 'defaultValue'> {
  readonly value: string;
  /** Called when the author leaves the box, or presses Enter, with another text than it had. */
  readonly onCommit: (text: string) => void;
}

/** A text that is written once the author is done with it; Escape takes the typing back. */
export function InspectorText({ value, onCommit, ...rest }: InspectorTextProps) {
  const draft = useTypedDraft(value);
  const text = draft.text ?? value;

  const commit = (event: FocusEvent) => {
    draft.report(event);
    if (draft.isNew && text !== value) onCommit(text);
  };
  const handleKey = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key === 'Enter') event.currentTarget.blur();
    if (event.key !== 'Escape' || text === value) return;
    event.stopPropagation();
    draft.clear();
  };

  return (
    <TextInput
      {...rest}
      {...reportsLate}
      value={text}
      onChange={({ target }) => draft.type(target.value)}
      onBlur={commit}
      onKeyDown={handleKey}
    />
  );
}
