import { type ComponentProps, type KeyboardEvent, useState } from 'react';
import { readLeadingNumber } from './numberEntry';
import { decimalsOf, roundToDecimals } from './snapToStep';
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
  const { value, onChange, step = 0.1, min = -Infinity, max = Infinity, ...rest } = props;
  // What was typed, while the box has the focus.
  const [draft, setDraft] = useState<string | null>(null);
  const text = draft ?? String(value);
  const clamp = (number: number) => Math.min(Math.max(number, min), max);

  const type = (typed: string) => {
    setDraft(typed);
    const number = readLeadingNumber(typed);
    if (number !== undefined && number === clamp(number)) onChange(number);
  };

  const commit = () => {
    setDraft(null);
    const number = readLeadingNumber(text);
    if (number !== undefined) onChange(clamp(number));
  };

  const handleKey = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key === 'Enter') event.currentTarget.blur();
    if (event.key !== 'ArrowUp' && event.key !== 'ArrowDown') return;
    event.preventDefault();
    const multiplier = event.shiftKey ? 10 : event.altKey ? 0.1 : 1;
    const change = step * multiplier * (event.key === 'ArrowUp' ? 1 : -1);
    const decimals = Math.max(decimalsOf(step), 2);
    const next = clamp(roundToDecimals((readLeadingNumber(text) ?? 0) + change, decimals));
    setDraft(String(next));
    onChange(next);
  };

  return (
    <TextInput
      mono
      inputMode="decimal"
      {...rest}
      value={text}
      onChange={(event) => type(event.target.value)}
      onFocus={() => setDraft(String(value))}
      onBlur={commit}
      onKeyDown={handleKey}
    />
  );
}
