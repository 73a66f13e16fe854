/*
 * Shows the chosen option on a button and, while open, a listbox in a `PopupLayer`. The caller
 * owns the value; `usePopupList` holds the open state, the placement and the active option. A
 * click or an opening key on the button goes through `show`, and a pick comes back through
 * `choose`, which reports the value and closes the list. While it is open, the list takes the keys
 * and names its active option by id.
 */
import { ChevronDown } from 'lucide-react';
import {
  type ComponentProps,
  Fragment,
  type KeyboardEvent,
  type ReactNode,
  useId,
  useRef,
} from 'react';
import { icon } from '../icons/icon';
import { anchoredPopupStyle } from './anchoredPopup';
import { classNames } from './classNames';
import { useFieldControl } from './fieldContext';
import { useMergedRef } from './mergedRef';
import { PopupLayer } from './PopupLayer';
import { nextEnabledIndex, usePopupList } from './popupList';
import styles from './Select.module.css';

export interface SelectOption {
  readonly value: string;
  readonly label: string;
  readonly icon?: ReactNode;
  /** Short text at the end of the row. */
  readonly note?: string;
  /** A caption over the first of the options that share it. */
  readonly group?: string;
  readonly disabled?: boolean;
}

export interface SelectProps
  extends Omit<ComponentProps<'button'>, 'value' | 'onChange' | 'children' | 'type'> {
  /**
   * Undefined, or a value that no option has, shows the placeholder.
   */
  readonly value: string | undefined;
  readonly onChange: (value: string) => void;
  /**
   * Order matters: a caption is drawn wherever `group` differs from the option before, so groups
   * A, A, B, A show A twice. Values must be distinct, as they are the React keys.
   */
  readonly options: readonly SelectOption[];
  readonly placeholder?: string;
}

const IndicatorIcon = icon(ChevronDown, 14);
const openingKeys = new Set(['ArrowDown', 'ArrowUp', 'Enter', ' ']);

/** A choice of one value from a list that opens under the button. */
export function Select({
  value,
  onChange,
  options,
  placeholder = 'Choose',
  disabled = false,
  id,
  className,
  ref,
  ...rest
}: SelectProps) {
  const field = useFieldControl(id);
  const listId = useId();
  const trigger = useRef<HTMLButtonElement>(null);
  const selectedIndex = options.findIndex((option) => option.value === value);
  // Without a match the index is -1, which reads as undefined here and stands for "nothing chosen"
  // below.
  const selected = options[selectedIndex];

  // A disabled option or an index outside the list does nothing and leaves the list open. `list`
  // is declared further down, so this must not run before `usePopupList` has returned.
  const choose = (index: number) => {
    const option = options[index];
    if (!option || option.disabled) return;
    onChange(option.value);
    list.close();
  };

  // Five options ask for 5 * 34 + 12 = 182; from nine on (318) the cap of 300 holds.
  const list = usePopupList({
    entries: options,
    anchor: trigger,
    neededHeight: Math.min(options.length * 34 + 12, 300),
    focusOpener: () => trigger.current?.focus(),
    choose,
  });

  const show = (byKeyboard: boolean) => {
    // The button is only marked with `aria-disabled` and still receives clicks and keys, so they
    // are refused here.
    if (disabled) return;
    list.show(selected ? selectedIndex : nextEnabledIndex(options, 0, 1), byKeyboard);
  };

  const handleTriggerKey = (event: KeyboardEvent) => {
    if (list.open || !openingKeys.has(event.key)) return;
    // Keeps the arrow keys from scrolling the page, and Enter from also clicking the button, whose
    // handler would close the list again.
    event.preventDefault();
    show(true);
  };

  // The value is part of what is read out, also when the caller names the control.
  const nameId = field.labelId ?? (rest['aria-label'] && field.id);
  // The button is named by two ids, so a field "Size" with "Large" chosen reads "Size Large". With
  // only an `aria-label`, the first id is the button's own.
  const valueId = `${listId}-value`;
  // Ties a row to `aria-activedescendant`, so the active option is announced while the focus stays
  // on the list.
  const optionId = (index: number) => `${listId}-${index}`;

  return (
    <>
      <button
        aria-labelledby={nameId && `${nameId} ${valueId}`}
        aria-describedby={field.describedBy}
        {...rest}
        ref={useMergedRef(trigger, ref)}
        type="button"
        id={field.id}
        aria-haspopup="listbox"
        aria-expanded={list.open}
        aria-controls={list.open ? listId : undefined}
        aria-disabled={disabled || undefined}
        className={classNames(styles.trigger, className)}
        onClick={() => (list.open ? list.close() : show(false))}
        onKeyDown={handleTriggerKey}
      >
        {selected?.icon}
        <span id={valueId} className={classNames(styles.label, !selected && styles.placeholder)}>
          {selected?.label ?? placeholder}
        </span>
        <IndicatorIcon className={styles.indicator} />
      </button>
      {list.placement && (
        <PopupLayer
          ref={list.listRef}
          id={listId}
          role="listbox"
          tabIndex={0}
          aria-labelledby={rest['aria-labelledby'] ?? field.labelId}
          aria-label={rest['aria-label']}
          aria-activedescendant={options.length > 0 ? optionId(list.activeIndex) : undefined}
          className={styles.list}
          style={anchoredPopupStyle(list.placement)}
          onKeyDown={list.handleKey}
        >
          {options.map((option, index) => (
            <Fragment key={option.value}>
              {option.group && option.group !== options[index - 1]?.group && (
                <div aria-hidden className={styles.group}>
                  {option.group}
                </div>
              )}
              {/* biome-ignore lint/a11y/useKeyWithClickEvents: the list has the focus and takes the keys */}
              {/* biome-ignore lint/a11y/useFocusableInteractive: the list names the active option */}
              <div
                id={optionId(index)}
                role="option"
                aria-selected={index === selectedIndex}
                aria-disabled={option.disabled || undefined}
                className={classNames(
                  styles.option,
                  index === list.activeIndex && !option.disabled && styles.active,
                  index === list.activeIndex &&
                    !option.disabled &&
                    list.keyboardMode &&
                    styles.activeByKeys,
                )}
                onPointerMove={() => list.pointAt(index)}
                onClick={() => choose(index)}
              >
                {option.icon}
                <span className={styles.label}>{option.label}</span>
                {option.note && <span className={styles.note}>{option.note}</span>}
              </div>
            </Fragment>
          ))}
        </PopupLayer>
      )}
    </>
  );
}
