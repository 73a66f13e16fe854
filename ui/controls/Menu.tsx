/*
 * Adds a popup list of actions to a single trigger element. The items are prepared twice: as
 * chunks for drawing and as a flat list of actions for choosing, and a row's actionIndex links the
 * two. The popup list hook supplies the open state, the active index and the placement. A click or
 * an arrow key on the trigger shows the menu, and choosing an action closes it before the value is
 * reported.
 */
import {
  type ComponentProps,
  cloneElement,
  type KeyboardEvent,
  type MouseEvent,
  type ReactElement,
  useId,
  useMemo,
  useRef,
} from 'react';
import { useFocusHandover } from '../focusHandover';
import { keyNames } from '../keyNames';
import { anchoredPopupStyle, type PopupPlacement } from './anchoredPopup';
import { classNames } from './classNames';
import styles from './Menu.module.css';
import { isMenuActionItem, type MenuItem, type MenuRow, menuChunks } from './menuItem';
import { PopupLayer } from './PopupLayer';
import { nextEnabledIndex, usePopupList } from './popupList';

/**
 * What the opener has to accept and hand on to its button, since the menu sets these props on a
 * clone of it.
 */
type TriggerProps = Pick<
  ComponentProps<'button'>,
  'onClick' | 'onKeyDown' | 'aria-haspopup' | 'aria-expanded' | 'aria-controls' | 'aria-describedby'
>;

export interface MenuProps {
  readonly items: readonly MenuItem[];
  readonly onSelect: (value: string) => void;
  /** The menu's accessible name. */
  readonly label: string;
  /** The one control that opens the menu. */
  readonly children: ReactElement<TriggerProps>;
  /** Which edge of the menu lines up with the opener's. */
  readonly align?: 'start' | 'end';
  /** In px. */
  readonly width?: number;
  /** Described on the opener, so that a `Tooltip` can stand around the menu. */
  readonly 'aria-describedby'?: string;
}

const windowMargin = 6;

/**
 * Lines the menu up with one edge of the opener, then keeps it inside the window. For a 224 px
 * menu in a 1000 px window, an opener at 900 with align start wants 900 but gets 770.
 */
function alignMenu(at: PopupPlacement, width: number, align: 'start' | 'end'): PopupPlacement {
  const wanted = align === 'end' ? at.left + at.width - width : at.left;
  const furthest = window.innerWidth - width - windowMargin;
  // The margin is applied last, so in a window narrower than the menu the left edge stays in view
  // and the right one is cut off.
  return { ...at, left: Math.max(Math.min(wanted, furthest), windowMargin) };
}

/** A list of actions on the control that opens it. */
export function Menu({
  items,
  onSelect,
  label,
  children: trigger,
  align = 'end',
  width = 224,
  'aria-describedby': describedBy,
}: MenuProps) {
  const menuId = useId();
  const wrapper = useRef<HTMLSpanElement>(null);
  // The action may remove the very row that the menu belongs to.
  useFocusHandover(wrapper);
  const chunks = useMemo(() => menuChunks(items), [items]);
  // The order matters: actionIndex, the active index and choose all count positions in this list,
  // which leaves out separators and footers.
  const actions = useMemo(
    () => items.filter(isMenuActionItem).map((item) => ({ ...item, label: item.label ?? '' })),
    [items],
  );
  const footerId = items.some((item) => item.kind === 'footer') ? `${menuId}-footer` : undefined;

  // Uses list, which is declared further down, so it may run only from events and not while the
  // hook below is being called.
  const choose = (index: number) => {
    const item = actions[index];
    if (!item || item.disabled) return;
    // Closed first: the action may open a dialog, which gives the focus back to where it was.
    list.close();
    onSelect(item.value ?? '');
  };

  // The height is an estimate of 34 px an item plus 12, capped at 320: five items ask for 182,
  // while ten would need 352 and ask for 320.
  const list = usePopupList({
    entries: actions,
    anchor: wrapper,
    neededHeight: Math.min(items.length * 34 + 12, 320),
    // Finds the opener by the aria-haspopup set on the clone below. A trigger that drops this prop
    // would not get the focus back.
    focusOpener: () =>
      wrapper.current?.querySelector<HTMLElement>('[aria-haspopup="menu"]')?.focus(),
    choose,
  });

  const showFirst = () => list.show(nextEnabledIndex(actions, 0, 1), true);
  const showLast = () => list.show(nextEnabledIndex(actions, actions.length - 1, -1), true);

  // The trigger's own handler runs first and can keep the menu from reacting by preventing the
  // default.
  const handleClick = (event: MouseEvent<HTMLButtonElement>) => {
    trigger.props.onClick?.(event);
    if (event.defaultPrevented) return;
    if (list.open) list.close();
    else showFirst();
  };

  const handleTriggerKey = (event: KeyboardEvent<HTMLButtonElement>) => {
    trigger.props.onKeyDown?.(event);
    // Enter and Space need no entry, because a native button turns them into a click.
    const show = { ArrowDown: showFirst, ArrowUp: showLast }[event.key];
    // A button that is only marked aria-disabled still takes the focus and its keys, unlike a
    // disabled one, so the mark is checked here.
    const off = event.currentTarget.getAttribute('aria-disabled') === 'true';
    if (!show || off || event.defaultPrevented) return;
    event.preventDefault();
    show();
  };

  // The focus stays on the menu itself, and aria-activedescendant points to the active row by this
  // id.
  const rowId = (actionIndex: number) => `${menuId}-${actionIndex}`;

  // The place serves as key because the rows of each chunk are mapped separately and it only has
  // to differ among them.
  const drawRow = ({ item, actionIndex }: MenuRow, place: number) => {
    if (item.kind === 'separator') return <hr key={place} className={styles.separator} />;
    // What is neither a separator nor an action is plain text, and its id lets the menu use it as
    // a description.
    if (actionIndex === undefined) {
      return (
        <p key={place} id={footerId} className={styles.footer}>
          {item.label}
        </p>
      );
    }
    // A disabled item is not highlighted even when the active index stands on it.
    const active = actionIndex === list.activeIndex && !item.disabled;
    return (
      // biome-ignore lint/a11y/useKeyWithClickEvents: the menu has the focus and takes the keys
      // biome-ignore lint/a11y/useFocusableInteractive: the menu names the active item
      <div
        key={place}
        id={rowId(actionIndex)}
        role="menuitem"
        aria-disabled={item.disabled || undefined}
        className={classNames(styles.item, styles[item.tone ?? 'default'], active && styles.active)}
        onPointerMove={() => list.pointAt(actionIndex)}
        onClick={() => choose(actionIndex)}
      >
        {item.icon}
        <span className={styles.label}>{item.label}</span>
        {item.shortcut ? (
          <kbd className={styles.shortcut}>{keyNames(item.shortcut)}</kbd>
        ) : (
          item.note && <span className={styles.note}>{item.note}</span>
        )}
      </div>
    );
  };

  return (
    <span ref={wrapper} className={styles.wrapper}>
      {cloneElement(trigger, {
        'aria-haspopup': 'menu',
        'aria-expanded': list.open,
        'aria-controls': list.open ? menuId : undefined,
        ...(describedBy && { 'aria-describedby': describedBy }),
        onClick: handleClick,
        onKeyDown: handleTriggerKey,
      })}
      {list.placement && (
        <PopupLayer
          ref={list.listRef}
          id={menuId}
          role="menu"
          tabIndex={0}
          aria-label={label}
          aria-describedby={footerId}
          aria-activedescendant={actions.length > 0 ? rowId(list.activeIndex) : undefined}
          className={styles.menu}
          style={anchoredPopupStyle(alignMenu(list.placement, width, align), width)}
          onKeyDown={list.handleKey}
        >
          {chunks.map(({ heading, rows }, place) =>
            heading === undefined ? (
              rows.map(drawRow)
            ) : (
              // biome-ignore lint/a11y/useSemanticElements: a fieldset has no place in a menu
              <div key={`section-${place}`} role="group" aria-labelledby={`${menuId}-h${place}`}>
                <div id={`${menuId}-h${place}`} className={styles.heading}>
                  {heading}
                </div>
                {rows.map(drawRow)}
              </div>
            ),
          )}
        </PopupLayer>
      )}
    </span>
  );
}
