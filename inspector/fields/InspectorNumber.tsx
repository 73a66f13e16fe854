import { type KeyboardEvent, useRef } from 'react';
import { NumberField, type NumberFieldProps } from '../../ui/controls/NumberField';
import { roundToDecimals } from '../../ui/controls/snapToStep';

/**
 * The kit's number field, which here reports only what the author typed or stepped to. By itself it
 * also reports, rounded, whatever it shows when the focus leaves it. A number that a drag left behind
 * shows with four decimals, which fit the box.
 */
export function InspectorNumber({ value, onChange, ...rest }: NumberFieldProps) {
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
