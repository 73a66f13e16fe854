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
    const report = ({ target }: Event) => {
      if (isTextHeld() && isBesideTypedField(target)) handOverTypedText();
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
