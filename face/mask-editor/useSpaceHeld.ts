import { useEffect, useMemo } from 'react';

interface SpaceKey {
  isHeld(): boolean;
  /** The key did something, so its release must not also press the focused button. */
  markUsed(): void;
}

export function useSpaceHeld(): SpaceKey {
  const state = useMemo(() => ({ isHeld: false, isUsed: false }), []);
  useEffect(() => {
    const follow = (event: KeyboardEvent) => {
      if (event.code !== 'Space') return;
      if (event.type === 'keyup' && state.isUsed) event.preventDefault();
      state.isHeld = event.type === 'keydown';
      state.isUsed &&= state.isHeld;
    };
    // Once the window has lost the focus, it never hears of the key's release.
    const forget = () => {
      state.isHeld = false;
    };
    window.addEventListener('blur', forget);
    window.addEventListener('keydown', follow, true);
    window.addEventListener('keyup', follow, true);
    return () => {
      window.removeEventListener('blur', forget);
      window.removeEventListener('keydown', follow, true);
      window.removeEventListener('keyup', follow, true);
    };
  }, [state]);
  return useMemo(
    () => ({
      isHeld: () => state.isHeld,
      markUsed: () => {
        state.isUsed = true;
      },
    }),
    [state],
  );
}
