import { type KeyboardEvent, useRef } from 'react';
import { NumberField, type NumberFieldProps } from '../../ui/controls/NumberField';

/**
 * The kit's number field, which here reports only what the author typed or stepped to. By itself it
 * also reports, rounded, whatever it shows when the focus leaves it.
 */
export function InspectorNumber({ value, onChange, ...rest }: NumberFieldProps) {
  const isTouched = useRef(false);
  const report = (next: number) => {
    if (isTouched.current && next !== value) onChange(next);
    isTouched.current = false;
  };
  return (
    <NumberField
      {...rest}
      value={value}
      onChange={report}
      onFocusCapture={() => {
        isTouched.current = false;
      }}
      onInput={({ currentTarget }) => {
        isTouched.current = currentTarget.value !== String(value);
      }}
      onKeyDownCapture={({ key }: KeyboardEvent) => {
        if (key === 'ArrowUp' || key === 'ArrowDown') isTouched.current = true;
      }}
    />
  );
}
