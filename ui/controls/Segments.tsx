import type { ComponentProps } from 'react';
import { classNames } from './classNames';
import { type ChoiceItem, useRovingChoice } from './rovingChoice';
import styles from './segments.module.css';

export interface SegmentsProps extends Omit<ComponentProps<'div'>, 'onChange'> {
  readonly value: string;
  readonly onChange: (value: string) => void;
  readonly items: readonly ChoiceItem[];
}

interface SegmentRowProps extends SegmentsProps {
  /** Role and state of an item's button. */
  readonly describe: (item: ChoiceItem, chosen: boolean) => ComponentProps<'button'>;
}

/** The row of buttons that segmented controls and tabs are; one of them is chosen. */
export function Segments(props: SegmentRowProps) {
  const { value, onChange, items, describe, className, ...rest } = props;
  const handleKey = useRovingChoice(items, value, onChange);
  // The chosen one may have gone; the keyboard must still find its way in.
  const tabStop = items.some((item) => item.value === value) ? value : items[0]?.value;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: callers give the role
    <div {...rest} className={classNames(styles.track, className)} onKeyDown={handleKey}>
      {items.map((item) => {
        const chosen = item.value === value;
        return (
          <button
            {...describe(item, chosen)}
            key={item.value}
            type="button"
            data-value={item.value}
            aria-disabled={item.disabled || undefined}
            tabIndex={item.value === tabStop ? 0 : -1}
            className={classNames(styles.segment, chosen && styles.selected)}
            onClick={() => !item.disabled && onChange(item.value)}
          >
            {item.label}
          </button>
        );
      })}
    </div>
  );
}
