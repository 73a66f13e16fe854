import { type KeyboardEvent, type RefObject, useLayoutEffect } from 'react';
import { isTextField } from '../../../ui/textField';
import { useShellUi } from '../../../workbench/shellUi';

const close = () => useShellUi.getState().setPanelOverlayOpen(false);

/**
 * The keyboard's way into the right panel while it floats over the editor, and out again. It makes way
 * when the focus goes to something that it covers.
 */
export function useFloatingPanel(panel: RefObject<HTMLElement | null>, isFloating: boolean) {
  useLayoutEffect(() => {
    const region = panel.current;
    if (!isFloating || !region) return;
    const origin = document.activeElement as HTMLElement | null;
    region.querySelector<HTMLElement>('[role="tab"][aria-selected="true"]')?.focus();

    const makeWay = ({ target }: FocusEvent) => {
      const focused = target as HTMLElement;
      const isBeneath = region.parentElement?.contains(focused) && !region.contains(focused);
      if (isBeneath && isInside(focused, region)) close();
    };
    document.addEventListener('focusin', makeWay);
    return () => {
      document.removeEventListener('focusin', makeWay);
      // What had the focus in the panel is gone by now.
      if (document.activeElement === document.body) origin?.focus();
    };
  }, [panel, isFloating]);

  return (event: KeyboardEvent) => {
    // In a text field, Escape takes back what was typed.
    const isForPanel = !event.defaultPrevented && !isTextField(event.target as Element);
    if (isFloating && event.key === 'Escape' && isForPanel) close();
  };
}

function isInside(element: HTMLElement, region: HTMLElement): boolean {
  const [inner, outer] = [element.getBoundingClientRect(), region.getBoundingClientRect()];
  return (
    inner.left >= outer.left &&
    inner.right <= outer.right &&
    inner.top >= outer.top &&
    inner.bottom <= outer.bottom
  );
}
