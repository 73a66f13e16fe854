import { useEffect } from 'react';
import { endUndoStep } from '../document/store/projectStore';
import { handOverTypedText, isBesideTypedField, isTextHeld } from '../ui/typedText';

/** Files that come from another window are dropped without a press. */
const beginnings = ['pointerdown', 'drop'] as const;

/**
 * Has a press on anything find what was typed before it: a field that reports it on being left may be
 * gone by then with the selection, or a drag may already have begun with the old value.
 */
export function useTypedFirst(): void {
  useEffect(() => {
    const report = (event: Event) => {
      if (isTextHeld() && isBesideTypedField(event.target)) handOverBefore(event);
      // What was typed or done before the press is another thing to undo, however soon it comes.
      endUndoStep();
    };
    // Capturing, so that nothing on the page has heard of it before.
    for (const type of beginnings) window.addEventListener(type, report, true);
    return () => {
      for (const type of beginnings) window.removeEventListener(type, report, true);
    };
  }, []);
}

/** What was typed may move the page: a button that slips away under the pointer still gets its click. */
function handOverBefore(event: Event): void {
  const pressed = event.target as Element;
  const { x, y } = pressed.getBoundingClientRect();
  handOverTypedText();
  if (!(event instanceof PointerEvent) || !pressed.isConnected) return;
  const now = pressed.getBoundingClientRect();
  if (now.x !== x || now.y !== y) pressed.setPointerCapture(event.pointerId);
}
