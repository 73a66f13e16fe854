/*
 * Shows a number as editable text and keeps what is typed as a draft until the focus leaves the
 * box. Leaving reads the number from the text, normalises it and reports it. Arrow keys don't wait
 * for that: the stepped number goes into the draft and to the caller at once. Both paths follow
 * the same step, min and max.
 */
import {
  type ComponentProps,
  type FocusEvent,
  type KeyboardEvent,
  type MouseEvent,
  useRef,
} from 'react';
import { reportsLate } from '../typedText';
import { classNames } from './classNames';
import { useFieldControl } from './fieldContext';
import { useMergedRef } from './mergedRef';
import styles from './NumberField.module.css';
import { normaliseNumber, numberAfterKey, readLeadingNumber } from './numberEntry';
import { useTypedDraft } from './typedDraft';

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
  /**
   * Wins over the state of the surrounding field when given, so an explicit false hides the
   * field's error mark here.
   */
  readonly invalid?: boolean;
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
  const draft = useTypedDraft(value);
  const text = draft.text ?? String(value);
  const rules = { step, min, max };

  // Runs on every blur, so the shown number is reported even if nobody typed. Text that yields no
  // number reports nothing.
  const commit = (event: FocusEvent) => {
    const typed = readLeadingNumber(text);
    draft.report(event);
    if (typed !== undefined) onChange(normaliseNumber(typed, rules));
  };

  const handleKey = (event: KeyboardEvent<HTMLInputElement>) => {
    // Leaving the box is what commits, so Enter needs no commit of its own.
    if (event.key === 'Enter') event.currentTarget.blur();
    // Steps from the text in the box, so a number that is typed but not yet committed is the
    // starting point.
    const next = numberAfterKey(text, event, rules);
    if (next === undefined) return;
    event.preventDefault();
    draft.tell(String(next));
    onChange(next);
  };

  // A press on the prefix, the suffix or the frame would take the focus from the box and so
  // commit. A press in the box keeps its default, which places the caret.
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
        {...reportsLate}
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
        value={text}
        onChange={(event) => draft.type(event.target.value)}
        onBlur={commit}
        onKeyDown={handleKey}
      />
      {suffix && <span className={styles.affix}>{suffix}</span>}
    </span>
  );
}
