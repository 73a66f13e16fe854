import type { ComponentProps } from 'react';
import { classNames } from './classNames';
import { type ChoiceItem, useRovingChoice } from './rovingChoice';
import styles from './segments.module.css';

export interface TabsProps extends Omit<ComponentProps<'div'>, 'onChange'> {
  readonly value: string;
  readonly onChange: (value: string) => void;
  readonly items: readonly ChoiceItem[];
  /** From an item's value to the id of the panel it shows; the caller draws the panels. */
  readonly panelIds?: Readonly<Record<string, string>>;
}

/** A row of tabs; moving to a tab selects it. */
export function Tabs({ value, onChange, items, panelIds, className, ...rest }: TabsProps) {
  const handleKey = useRovingChoice(items, value, onChange);
  return (
    <div
      {...rest}
      role="tablist"
      className={classNames(styles.track, className)}
      onKeyDown={handleKey}
    >
      {items.map((item) => (
        <button
          key={item.value}
          type="button"
          role="tab"
          data-value={item.value}
          aria-selected={item.value === value}
          aria-disabled={item.disabled || undefined}
          aria-controls={panelIds?.[item.value]}
          tabIndex={item.value === value ? 0 : -1}
          className={classNames(
            styles.segment,
            styles.tab,
            item.value === value && styles.selected,
          )}
          onClick={() => !item.disabled && onChange(item.value)}
        >
          {item.label}
        </button>
      ))}
    </div>
  );
}
