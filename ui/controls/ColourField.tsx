import { useRef, useState } from 'react';
import { reveal } from '../reveal';
import styles from './ColourField.module.css';
import { ColourPicker } from './ColourPicker';
import { classNames } from './classNames';
import { FieldContext, useFieldControl } from './fieldContext';
import { useOutsidePress } from './useOutsidePress';

interface ColourFieldProps {
  /** "#rrggbb". */
  readonly value: string;
  /** Every live change, and the colour from before when the author cancels. */
  readonly onChange: (colour: string) => void;
  /** The author settled on a colour. */
  readonly onCommit?: (colour: string) => void;
  /** Colours used before, most recent first. */
  readonly recents?: readonly string[];
  readonly label: string;
  readonly disabled?: boolean;
  readonly note?: string;
}

/** A swatch with its code that opens a colour picker. */
export function ColourField(props: ColourFieldProps) {
  const { value, onChange, onCommit, recents = [], label, disabled = false, note } = props;
  const [open, setOpen] = useState(false);
  const colourBefore = useRef(value);
  const rootRef = useRef<HTMLDivElement>(null);
  const swatchRef = useRef<HTMLButtonElement>(null);
  const field = useFieldControl();

  const toggle = () => {
    if (disabled) return;
    colourBefore.current = value;
    setOpen(!open);
    // The code beside the swatch opens the picker too, but is not there for the keyboard.
    swatchRef.current?.focus();
  };
  const close = () => {
    setOpen(false);
    swatchRef.current?.focus();
  };
  const cancel = () => {
    // A mere look is no edit.
    if (value !== colourBefore.current) onChange(colourBefore.current);
    close();
  };
  useOutsidePress(rootRef, open, () => {
    cancel();
    // The press itself moves the focus next: to what was pressed, or nowhere.
    setTimeout(() => {
      if (document.activeElement === document.body) swatchRef.current?.focus();
    });
  });

  return (
    <div ref={rootRef} className={styles.root}>
      <div className={classNames(styles.opener, disabled && styles.disabled)}>
        <button
          ref={swatchRef}
          type="button"
          id={field.id}
          aria-label={`${label}, ${value}`}
          aria-describedby={field.describedBy}
          aria-haspopup="dialog"
          aria-expanded={open}
          aria-disabled={disabled || undefined}
          className={styles.swatch}
          style={{ backgroundColor: value }}
          onClick={toggle}
        />
        <button
          type="button"
          tabIndex={-1}
          aria-hidden="true"
          className={styles.chip}
          onClick={toggle}
        >
          {value}
        </button>
      </div>
      {note && <p className={styles.note}>{note}</p>}
      {open && (
        // The picker's own controls must not take the name and identity of the field around this one.
        <FieldContext value={null}>
          <div ref={reveal} className={styles.picker}>
            <ColourPicker
              value={value}
              onChange={onChange}
              onCommit={() => {
                onCommit?.(value);
                close();
              }}
              onCancel={cancel}
              recents={recents}
            />
          </div>
        </FieldContext>
      )}
    </div>
  );
}
