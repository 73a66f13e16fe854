/*
 * Holds the notices on show and decides how long each stays. `push` either counts a repeat on an
 * equal notice or adds a new one, dropping one if there are too many. Timers live outside the
 * state, keyed by notice id, so they cause no render. Whatever takes a notice away must also
 * cancel its timer, which is why the dismissing methods all go through `remove`.
 */
import { create } from 'zustand';
import type { Toast, ToastSeverity } from './toastRecord';

export const maxToasts = 5;

/** How long a notice stays, in milliseconds; null until it is dismissed. */
export const toastDismissDelays: Readonly<Record<ToastSeverity, number | null>> = {
  success: 4000,
  info: 6000,
  error: null,
};

type Notice = Pick<Toast, 'severity' | 'title' | 'detail'>;

export interface ToastStore {
  /** Oldest first. */
  readonly items: readonly Toast[];
  /** Shows a notice, or counts it on an equal one that is still showing. */
  push(notice: Notice): number;
  dismiss(id: number): void;
  dismissSeverity(severity: ToastSeverity): void;
  clear(): void;
}

/**
 * Counts on for as long as the page lives, so an old id can't dismiss a later notice.
 */
let nextId = 1;
const timers = new Map<number, ReturnType<typeof setTimeout>>();

function cancelTimer(id: number): void {
  clearTimeout(timers.get(id));
  timers.delete(id);
}

/** Errors outlive other notices; among errors the oldest goes first. */
function toastToDrop(items: readonly Toast[]): Toast | undefined {
  // The list includes the newcomer: an info raised over five errors is the one to go.
  return items.find((item) => item.severity !== 'error') ?? items[0];
}

export const useToastStore = create<ToastStore>()((set, get) => {
  const remove = (gone: (item: Toast) => boolean) => {
    const { items } = get();
    const kept = items.filter((item) => !gone(item));
    // No change, no `set`: subscribers aren't woken for an id that has already gone.
    if (kept.length === items.length) return;
    for (const item of items) if (gone(item)) cancelTimer(item.id);
    set({ items: kept });
  };

  const startTimer = ({ id, severity }: Toast) => {
    // A repeat starts the full delay again, so the earlier timer must not fire.
    cancelTimer(id);
    const delay = toastDismissDelays[severity];
    if (delay === null) return;
    const expire = () => {
      timers.delete(id);
      remove((item) => item.id === id);
    };
    timers.set(id, setTimeout(expire, delay));
  };

  return {
    items: [],

    push: ({ severity, title, detail }) => {
      const { items } = get();
      // The detail counts too: "Saved" with a file name and "Saved" alone are two notices.
      const equal = items.find(
        (item) => item.severity === severity && item.title === title && item.detail === detail,
      );
      if (equal) {
        // A new object with the same id and place, so that subscribers see a change but the order
        // holds.
        const repeated = { ...equal, count: equal.count + 1, createdAt: Date.now() };
        set({ items: items.map((item) => (item === equal ? repeated : item)) });
        startTimer(repeated);
        return equal.id;
      }

      const added: Toast = {
        id: nextId++,
        severity,
        title,
        ...(detail !== undefined && { detail }),
        count: 1,
        createdAt: Date.now(),
      };
      const shown = [...items, added];
      // One push adds one item, so dropping one is enough to keep to the limit.
      const dropped = shown.length > maxToasts ? toastToDrop(shown) : undefined;
      if (dropped) cancelTimer(dropped.id);
      set({ items: shown.filter((item) => item !== dropped) });
      // A newcomer that was dropped at once gets no timer, as nothing on show would belong to it.
      if (dropped !== added) startTimer(added);
      return added.id;
    },

    dismiss: (id) => remove((item) => item.id === id),
    dismissSeverity: (severity) => remove((item) => item.severity === severity),
    clear: () => remove(() => true),
  };
});
