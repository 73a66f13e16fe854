import { GripVertical } from 'lucide-react';
import {
  type AriaRole,
  type ComponentProps,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
  useId,
  useRef,
} from 'react';
import { useFocusHandover } from '../focusHandover';
import { icon } from '../icons/icon';
import { classNames } from './classNames';
import styles from './ListRow.module.css';
import { useMergedRef } from './mergedRef';

export type DropFeedback = 'ok' | 'no' | 'source';

export interface ListRowProps extends Omit<ComponentProps<'div'>, 'onSelect'> {
  readonly label: ReactNode;
  readonly secondary?: ReactNode;
  readonly role?: AriaRole;
  readonly selected?: boolean;
  readonly disabled?: boolean;
  /** Tab reaches the row; otherwise only clicks and scripts do. */
  readonly tabbable?: boolean;
  /** Tree level, reported for tree items. */
  readonly level?: number;
  readonly posinset?: number;
  readonly setsize?: number;
  /** Steps of indentation. */
  readonly depth?: number;
  /** Colour of the bar at the start. */
  readonly chip?: string;
  readonly icon?: ReactNode;
  readonly trailing?: ReactNode;
  readonly onSelect?: () => void;
  /** Makes the row movable. */
  readonly onMove?: (direction: -1 | 1) => void;
  readonly drop?: DropFeedback | null;
}

export const GripDotsIcon = icon(GripVertical, 14);

const moveKeys: Readonly<Record<string, -1 | 1>> = { ArrowUp: -1, ArrowDown: 1 };

/** One row of a list or tree. */
export function ListRow({
  label,
  secondary,
  role = 'option',
  selected = false,
  disabled = false,
  tabbable = false,
  level,
  posinset,
  setsize,
  depth = 0,
  chip,
  icon: rowIcon,
  trailing,
  onSelect,
  onMove,
  drop,
  onClick,
  onKeyDown,
  className,
  style,
  children,
  'aria-describedby': describedBy,
  'aria-disabled': ariaDisabled = disabled || undefined,
  ref,
  ...rest
}: ListRowProps) {
  const moveHintId = useId();
  const row = useRef<HTMLDivElement>(null);
  useFocusHandover(row);

  const click = (event: MouseEvent<HTMLDivElement>) => {
    // A disabled icon button in the row has suppressed its own default, not the row's action.
    const suppressedBelow = event.defaultPrevented;
    onClick?.(event);
    if (!disabled && event.defaultPrevented === suppressedBelow) onSelect?.();
  };

  const handleKey = (event: KeyboardEvent<HTMLDivElement>) => {
    // A button or a text box in the row keeps its own keys.
    const own = event.target === event.currentTarget && !disabled;
    const direction = event.altKey ? moveKeys[event.key] : undefined;
    if (own && onMove && direction) {
      event.preventDefault();
      onMove(direction);
    } else if (own && (event.key === 'Enter' || event.key === ' ')) {
      event.preventDefault();
      onSelect?.();
    } else {
      onKeyDown?.(event);
    }
  };

  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: an option or a tree item
    // biome-ignore lint/a11y/useAriaPropsSupportedByRole: an option or a tree item
    <div
      draggable={Boolean(onMove) && !disabled}
      {...rest}
      ref={useMergedRef(row, ref)}
      role={role}
      tabIndex={tabbable ? 0 : -1}
      aria-selected={selected}
      aria-disabled={ariaDisabled}
      aria-level={role === 'treeitem' ? level : undefined}
      aria-posinset={posinset}
      aria-setsize={setsize}
      aria-describedby={classNames(describedBy, onMove && moveHintId) || undefined}
      data-selected={selected || undefined}
      data-drop={drop ?? undefined}
      className={classNames(styles.row, !disabled && onSelect && styles.pressable, className)}
      style={{ ...style, '--depth': depth } as ListRowProps['style']}
      onClick={click}
      onKeyDown={handleKey}
    >
      {chip && <span aria-hidden className={styles.chip} style={{ background: chip }} />}
      {rowIcon}
      {children}
      <span className={styles.lines}>
        <span className={styles.label}>{label}</span>
        {secondary && <span className={styles.secondary}>{secondary}</span>}
      </span>
      {trailing}
      {onMove && (
        <>
          <GripDotsIcon className={styles.grip} />
          <span id={moveHintId} className={styles.hint}>
            Alt with the up or down arrow moves this.
          </span>
        </>
      )}
    </div>
  );
}
