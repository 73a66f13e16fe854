import type { ComponentProps } from 'react';
import { classNames } from './classNames';
import { type ChoiceItem, useRovingChoice } from './rovingChoice';
import styles from './segments.module.css';

export type SegmentedControlItem = ChoiceItem;

export interface SegmentedControlProps extends Omit<ComponentProps<'div'>, 'onChange'> {
  readonly value: string;
  readonly onChange: (value: string) => void;
  readonly items: readonly SegmentedControlItem[];
}

/** A row of segments of which one is chosen. */
export function SegmentedControl({
  value,
  onChange,
  items,
  className,
  ...rest
}: SegmentedControlProps) {
  const handleKey = useRovingChoice(items, value, onChange);
  return (
    <div
      {...rest}
      role="radiogroup"
      className={classNames(styles.track, className)}
      onKeyDown={handleKey}
    >
      {items.map((item) => (
        // biome-ignore lint/a11y/useSemanticElements: a native radio can't be styled as a segment
        <button
          key={item.value}
          type="button"
          role="radio"
          data-value={item.value}
          aria-checked={item.value === value}
          aria-disabled={item.disabled || undefined}
          tabIndex={item.value === value ? 0 : -1}
          className={classNames(styles.segment, item.value === value && styles.selected)}
          onClick={() => !item.disabled && onChange(item.value)}
        >
          {item.label}
        </button>
      ))}
    </div>
  );
}
