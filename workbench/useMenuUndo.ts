import { useEffect } from 'react';
import { hostBridge } from '../bridge/hostBridge';
import { isTextField } from '../ui/textField';
import { stepInFront } from './stepInFront';

/** The menu has the undo keys wherever the page leaves them alone, as in text fields. */
export function useMenuUndo(): void {
  useEffect(() => {
    const host = hostBridge();
    const endUndo = host?.onMenuUndo(() => stepBackOrForth('undo'));
    const endRedo = host?.onMenuRedo(() => stepBackOrForth('redo'));
    return () => {
      endUndo?.();
      endRedo?.();
    };
  }, []);
}

const inputTypes = { undo: 'historyUndo', redo: 'historyRedo' } as const;

/** The focused text field's own history comes before any other. */
function stepBackOrForth(step: 'undo' | 'redo'): void {
  const field = document.activeElement;
  if (!field || !isTextField(field)) {
    stepInFront(step);
    return;
  }
  // Code editors keep a history of their own and take the event; plain fields leave it alone.
  const request = new InputEvent('beforeinput', {
    inputType: inputTypes[step],
    bubbles: true,
    cancelable: true,
  });
  if (field.dispatchEvent(request)) document.execCommand(step);
}
