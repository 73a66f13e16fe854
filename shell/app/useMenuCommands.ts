import { useEffect, useEffectEvent } from 'react';
import { hostBridge } from '../../base/hostBridge';
import type { Unsubscribe } from '../../bridge/channels';
import { isTextField } from '../../ui/textField';
import { loadAppPart } from '../../workbench/appParts';
import { stepInFront } from '../shortcuts/stepInFront';
import { getUpdatesBridge } from '../updates/getUpdatesBridge';

interface MenuDialogs {
  readonly openPreferences: () => void;
  readonly openUpdates: () => void;
}

/** Answers the program's own menu items. A key that the page has handled never reaches the menu. */
export function useMenuCommands(dialogs: MenuDialogs): void {
  const openPreferences = useEffectEvent(dialogs.openPreferences);
  const openUpdates = useEffectEvent(dialogs.openUpdates);
  useMenuUndo();
  useEffect(() => {
    const host = hostBridge();
    const subscriptions: readonly (Unsubscribe | undefined)[] = [
      host?.onMenuRefreshPreview(refreshPreviews),
      host?.onMenuPreferences(() => openPreferences()),
      getUpdatesBridge()?.onMenuCheck(() => openUpdates()),
    ];
    return () => {
      for (const end of subscriptions) end?.();
    };
  }, []);
}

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
export function stepBackOrForth(step: 'undo' | 'redo'): void {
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

async function refreshPreviews(): Promise<void> {
  const { runToAllDestinations } = await loadAppPart('LivePreview');
  await runToAllDestinations();
}
