import { useCallback, useEffect, useState } from 'react';
import { hostBridge } from '../../bridge/hostBridge';

/** Whether the floating window stays above the others. Both windows have a button for it. */
export function usePinnedWindow() {
  const [isPinned, setPinned] = useState(false);

  // The other window's button may have changed it since this one was last looked at.
  const refresh = useCallback(async () => {
    try {
      const state = await hostBridge()?.previewGetState();
      if (state) setPinned(state.alwaysOnTop);
      return state?.alwaysOnTop;
    } catch {
      return undefined;
    }
  }, []);

  useEffect(() => {
    void refresh();
    window.addEventListener('focus', refresh);
    return () => window.removeEventListener('focus', refresh);
  }, [refresh]);

  const togglePin = async () => {
    const wasPinned = (await refresh()) ?? isPinned;
    const state = await hostBridge()?.previewSetAlwaysOnTop(!wasPinned);
    if (state) setPinned(state.alwaysOnTop);
  };
  return { isPinned, togglePin };
}
