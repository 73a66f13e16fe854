import { useSyncExternalStore } from 'react';
import type { ProjectRecord } from '../document/projectRecord';
import { useProjectStore } from '../document/store/projectStore';

/** Marks the elements in which a drag needs the panels to follow at once. */
export const followsDrag = { 'data-follows-drag': '' };

const refreshMs = 100;

const listeners = new Set<() => void>();
/** The pointer is held down where the panels may rest. */
let isPressed = false;
let isDragging = false;
/** What the panels go on showing until the next refresh. */
let held: { readonly project: ProjectRecord | null } | undefined;
let timer: ReturnType<typeof setTimeout> | undefined;

function refresh(): void {
  clearTimeout(timer);
  held = undefined;
  for (const listener of listeners) listener();
}

useProjectStore.subscribe(({ project }, before) => {
  if (project === before.project || held) return;
  if (!isDragging) return refresh();
  held = { project: before.project };
  timer = setTimeout(refresh, refreshMs);
});

window.addEventListener(
  'pointerdown',
  ({ target }) => {
    isPressed = !(target instanceof Element && target.closest('[data-follows-drag]'));
  },
  true,
);
// What the press itself changes shows at once, or a button under it could be drawn anew before its click.
window.addEventListener(
  'pointermove',
  () => {
    isDragging = isPressed;
  },
  true,
);
for (const end of ['pointerup', 'pointercancel', 'blur']) {
  window.addEventListener(
    end,
    () => {
      isPressed = false;
      isDragging = false;
      if (held) refresh();
    },
    true,
  );
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => {
    listeners.delete(listener);
  };
}

const shownProject = () => (held ? held.project : useProjectStore.getState().project);

/**
 * The open project for panels beside the stage. While something is dragged on the stage they refresh a
 * few times a second, which leaves the frame to what the author is looking at.
 */
export const useShownProject = (): ProjectRecord | null =>
  useSyncExternalStore(subscribe, shownProject);

/** One value of that project; nothing is drawn again while it stays the same. */
export function useOfShownProject<Value>(read: (project: ProjectRecord | null) => Value): Value {
  return useSyncExternalStore(subscribe, () => read(shownProject()));
}
