/*
 * Wraps an input that takes its id, label and description from `useFieldControl`. The caller's
 * props are spread after the type and the label links, and so can replace them.
 */
import type { ComponentProps } from 'react';
import { classNames } from './classNames';
import { useFieldControl } from './fieldContext';
import styles from './TextInput.module.css';

export interface TextInputProps extends ComponentProps<'input'> {
  /** For values and codes. */
  readonly mono?: boolean;
  /** Overrides what the field around it says. */
  readonly invalid?: boolean;
}

/** A single-line text box. */
export function TextInput({ mono = false, invalid, id, className, ...rest }: TextInputProps) {
  // An explicit `invalid={false}` wins over an invalid field; only a missing one falls back to it.
  const field = useFieldControl(id);
  return (
    <input
      type="text"
      aria-labelledby={field.labelId}
      aria-describedby={field.describedBy}
      {...rest}
      id={field.id}
      aria-invalid={(invalid ?? field.invalid) || undefined}
      className={classNames(styles.input, mono && styles.mono, className)}
    />
  );
}
