import { type KeyboardEvent, useRef } from 'react';
import { NumberField, type NumberFieldProps } from './NumberField';
import { roundToDecimals } from './snapToStep';

/**
 * A number field for what the filter stores: it reports only what the author typed or stepped to. By
 * itself the field also reports, rounded, whatever it shows when the focus leaves it. A number that a
 * drag left behind shows with four decimals, which fit the box.
 */
export function ExactNumberField({ value, onChange, ...rest }: NumberFieldProps) {
  const isTouched = useRef(false);
  const shown = roundToDecimals(value, 4);
  const report = (next: number) => {
    if (isTouched.current && next !== value) onChange(next);
    isTouched.current = false;
  };
  return (
    <NumberField
      {...rest}
      value={shown}
      onChange={report}
      onFocusCapture={() => {
        isTouched.current = false;
      }}
      onInput={({ currentTarget }) => {
        isTouched.current = currentTarget.value !== String(shown);
      }}
      onKeyDownCapture={({ key }: KeyboardEvent) => {
        if (key === 'ArrowUp' || key === 'ArrowDown') isTouched.current = true;
      }}
    />
  );
}
