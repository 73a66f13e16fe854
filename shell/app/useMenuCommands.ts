/*
 * Connects menu events from the host to the page while the calling component is mounted.
 * Preferences and updates go to callbacks of the caller, while a preview refresh loads the live
 * preview part when it is asked for.
 */
import { useEffect, useEffectEvent } from 'react';
import type { Unsubscribe } from '../../bridge/channels';
import { hostBridge } from '../../bridge/hostBridge';
import { loadAppPart } from '../../workbench/appParts';
import { useMenuUndo } from '../../workbench/useMenuUndo';
import { getUpdatesBridge } from '../updates/getUpdatesBridge';

interface MenuDialogs {
  readonly openPreferences: () => void;
  readonly openUpdates: () => void;
}

/** Answers the program's own menu items. A key that the page has handled never reaches the menu. */
export function useMenuCommands(dialogs: MenuDialogs): void {
  // Effect events call the newest callbacks, so the subscriptions can be made once although the
  // caller may pass new functions on each render.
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
      // An entry is undefined where its bridge is absent.
      for (const end of subscriptions) end?.();
    };
  }, []);
}

async function refreshPreviews(): Promise<void> {
  const { runToAllDestinations } = await loadAppPart('LivePreview');
  await runToAllDestinations();
}
