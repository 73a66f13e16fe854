/*
 * Reports a number on each change of the text as long as it lies within the bounds. Other text is
 * only kept as a draft, and leaving the box clamps the number in it and reports that. Arrow keys
 * step from the shown text and report at once.
 */
import type { ComponentProps, FocusEvent, KeyboardEvent } from 'react';
import { reportsLate } from '../typedText';
import { numberAfterKey, readLeadingNumber } from './numberEntry';
import { TextInput } from './TextInput';
import { useTypedDraft } from './typedDraft';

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
  const draft = useTypedDraft(value);
  const text = draft.text ?? String(value);
  // A missing bound becomes infinite and so has no effect.
  const clamp = (number: number) => Math.min(Math.max(number, min ?? -Infinity), max ?? Infinity);

  const type = (typed: string) => {
    const number = readLeadingNumber(typed);
    // With min 10, typing 25 passes through 2, which would clamp to 10 and is therefore held back;
    // the full 25 is then reported.
    if (number === undefined || number !== clamp(number)) return draft.type(typed);
    draft.tell(typed);
    onChange(number);
  };

  const commit = (event: FocusEvent) => {
    draft.report(event);
    // Only a new draft is reported, so merely passing through the box changes nothing. With max
    // 100, a draft of 150 reports 100.
    const number = draft.isNew ? readLeadingNumber(text) : undefined;
    if (number !== undefined) onChange(clamp(number));
  };

  const handleKey = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key === 'Enter') event.currentTarget.blur();
    const next = numberAfterKey(text, event, { step, min, max });
    if (next === undefined) return;
    event.preventDefault();
    draft.tell(String(next));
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
      onBlur={commit}
      onKeyDown={handleKey}
    />
  );
}
