/*
 * Draws the notices of the toast store, one card each in the store's order, so the oldest comes
 * first. The components own no list and no timers: a card's button asks the store to dismiss its
 * id, the common button clears everything, and the change comes back as a new render. Hooks on the
 * stack and on each card look after the focus, as a notice can vanish while its button has it.
 */
import { X } from 'lucide-react';
import { type CSSProperties, useRef } from 'react';
import { useClearOfFocus } from '../clearOfFocus';
import { useFocusHandover, useFocusReturn } from '../focusHandover';
import { icon } from '../icons/icon';
import styles from './ToastStack.module.css';
import type { Toast } from './toastRecord';
import { toastSeverityStyles } from './toastSeverityStyles';
import { useToastStore } from './toastStore';

const DismissIcon = icon(X, 13);

interface ToastStackProps {
  /** In place of the usual corner, while no dialog is open. */
  readonly place?: { readonly top: string; readonly right: string };
}

/** The page's notices, in the corner under the top bar. */
export function ToastStack({ place }: ToastStackProps) {
  const { items, clear } = useToastStore();
  const stack = useRef<HTMLDivElement>(null);
  const focusEvents = useFocusReturn(items.length > 0);
  useClearOfFocus(stack);
  // Has to follow the hooks, since React needs the same ones called in every render, also when the
  // list is empty.
  if (items.length === 0) return null;
  // Without a `place` both properties stay unset and the stylesheet decides. The cast is there
  // because `CSSProperties` has no custom properties.
  const style = { '--notices-top': place?.top, '--notices-right': place?.right } as CSSProperties;
  // Modals find the stack by `data-notices` to include it in their Tab cycle. An item that is
  // counted again keeps its id, so its card is updated, not mounted anew.
  return (
    <div ref={stack} data-notices className={styles.stack} style={style} {...focusEvents}>
      {items.map((item) => (
        <ToastCard key={item.id} toast={item} />
      ))}
      {items.length > 1 && (
        <button type="button" className={styles.dismissAll} onClick={clear}>
          Dismiss all
        </button>
      )}
    </div>
  );
}

/**
 * Screen readers announce an `alert` at once and a `status` when they are idle, so only errors
 * interrupt. The button's accessible name is the same on every card; its tooltip adds the
 * severity, as in "Dismiss error".
 */
function ToastCard({ toast }: { readonly toast: Toast }) {
  const { id, severity, title, detail, count } = toast;
  const dismiss = useToastStore((store) => store.dismiss);
  const card = useRef<HTMLDivElement>(null);
  useFocusHandover(card);
  const { Icon, iconColour, frameColour, label } = toastSeverityStyles[severity];
  return (
    <div
      ref={card}
      role={severity === 'error' ? 'alert' : 'status'}
      className={styles.card}
      style={{ borderColor: frameColour }}
    >
      <span className={styles.icon} style={{ color: iconColour }}>
        <Icon />
      </span>
      <div className={styles.text}>
        <p className={styles.title}>
          {title}
          {count > 1 && (
            <span className={styles.count} title={`Reported ${count} times`}>
              ×{count}
            </span>
          )}
        </p>
        {detail && <p className={styles.detail}>{detail}</p>}
      </div>
      <button
        type="button"
        aria-label="Dismiss"
        title={`Dismiss ${label.toLowerCase()}`}
        className={styles.dismiss}
        onClick={() => dismiss(id)}
      >
        <DismissIcon />
      </button>
    </div>
  );
}
