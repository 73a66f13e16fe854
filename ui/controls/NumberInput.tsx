import { type ComponentProps, type FocusEvent, type KeyboardEvent, useState } from 'react';
import { isLeft, reportsLate } from '../typedText';
import { numberAfterKey, readLeadingNumber } from './numberEntry';
import { TextInput } from './TextInput';

interface NumberInputProps
  extends Omit<ComponentProps<'input'>, 'value' | 'onChange' | 'step' | 'min' | 'max'> {
  readonly value: number;
  readonly onChange: (value: number) => void;
  readonly step?: number;
  readonly min?: number;
  readonly max?: number;
}

/** The classic editor's bare number box, which reports while the author types. */
export function NumberInput(props: NumberInputProps) {
  const { value, onChange, step = 0.1, min, max, ...rest } = props;
  // What was typed, while the box has the focus.
  const [draft, setDraft] = useState<string | null>(null);
  const text = draft ?? String(value);
  const clamp = (number: number) => Math.min(Math.max(number, min ?? -Infinity), max ?? Infinity);

  const type = (typed: string) => {
    setDraft(typed);
    const number = readLeadingNumber(typed);
    if (number !== undefined && number === clamp(number)) onChange(number);
  };

  const commit = (event: FocusEvent) => {
    if (isLeft(event)) setDraft(null);
    const number = readLeadingNumber(text);
    if (number !== undefined && text !== String(value)) onChange(clamp(number));
  };

  const handleKey = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key === 'Enter') event.currentTarget.blur();
    const next = numberAfterKey(text, event, { step, min, max });
    if (next === undefined) return;
    event.preventDefault();
    setDraft(String(next));
    onChange(next);
  };

  return (
    <TextInput
      mono
      inputMode="decimal"
      {...rest}
      {...reportsLate}
      value={text}
      onChange={(event) => type(event.target.value)}
      onFocus={() => setDraft(text)}
      onBlur={commit}
      onKeyDown={handleKey}
    />
  );
}
