import { type ComponentProps, type KeyboardEvent, type MouseEvent, useRef, useState } from 'react';
import { classNames } from './classNames';
import { useFieldControl } from './fieldContext';
import { useMergedRef } from './mergedRef';
import styles from './NumberField.module.css';
import { normaliseNumber, readLeadingNumber } from './numberEntry';

export interface NumberFieldProps
  extends Omit<ComponentProps<'input'>, 'value' | 'onChange' | 'min' | 'max' | 'step' | 'prefix'> {
  readonly value: number;
  readonly onChange: (value: number) => void;
  readonly step?: number;
  readonly min?: number;
  readonly max?: number;
  /** Short texts inside the frame, such as a unit. */
  readonly prefix?: string;
  readonly suffix?: string;
  readonly invalid?: boolean;
}

function stepMultiplier(event: KeyboardEvent): number {
  if (event.shiftKey) return 10;
  return event.altKey ? 0.1 : 1;
}

/** A typed number: committed on leaving the box, stepped with the arrow keys. */
export function NumberField({
  value,
  onChange,
  step = 0.1,
  min,
  max,
  prefix,
  suffix,
  invalid,
  disabled,
  id,
  className,
  style,
  ref,
  ...rest
}: NumberFieldProps) {
  const field = useFieldControl(id);
  const box = useRef<HTMLInputElement>(null);
  // Only while the box has the focus; otherwise it shows what the caller holds.
  const [draft, setDraft] = useState<string | null>(null);
  const rules = { step, min, max };

  const commit = () => {
    const typed = readLeadingNumber(draft ?? String(value));
    setDraft(null);
    if (typed !== undefined) onChange(normaliseNumber(typed, rules));
  };

  const stepBy = (event: KeyboardEvent, direction: 1 | -1) => {
    event.preventDefault();
    const base = readLeadingNumber(draft ?? String(value)) ?? 0;
    const next = normaliseNumber(base + step * stepMultiplier(event) * direction, rules);
    setDraft(String(next));
    onChange(next);
  };

  const handleKey = (event: KeyboardEvent<HTMLInputElement>) => {
    if (event.key === 'ArrowUp') stepBy(event, 1);
    else if (event.key === 'ArrowDown') stepBy(event, -1);
    else if (event.key === 'Enter') event.currentTarget.blur();
  };

  const focusBox = (event: MouseEvent) => {
    if (event.target === box.current) return;
    event.preventDefault();
    box.current?.focus();
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only makes the whole frame take the press
    <span
      className={classNames(styles.frame, disabled && styles.disabled, className)}
      style={style}
      data-invalid={(invalid ?? field.invalid) || undefined}
      onMouseDown={focusBox}
    >
      {prefix && <span className={styles.affix}>{prefix}</span>}
      <input
        aria-labelledby={field.labelId}
        aria-describedby={field.describedBy}
        {...rest}
        ref={useMergedRef(box, ref)}
        type="text"
        inputMode="decimal"
        autoComplete="off"
        role="spinbutton"
        id={field.id}
        disabled={disabled}
        aria-valuenow={value}
        aria-valuemin={min}
        aria-valuemax={max}
        aria-invalid={(invalid ?? field.invalid) || undefined}
        className={styles.box}
        value={draft ?? String(value)}
        onChange={(event) => setDraft(event.target.value)}
        onFocus={() => setDraft(String(value))}
        onBlur={commit}
        onKeyDown={handleKey}
      />
      {suffix && <span className={styles.affix}>{suffix}</span>}
    </span>
  );
}
