import { getNativeBridge } from '../bridge/engine/getNativeBridge';

let holders = 0;

/**
 * Keeps the engine's loop from rendering until the returned function is called. The engine knows one
 * pause only, so it goes on when the last holder has let go.
 */
export async function pauseEngine(): Promise<() => Promise<void>> {
  holders += 1;
  if (holders === 1) await setPaused(true);
  let isHeld = true;
  return async () => {
    if (!isHeld) return;
    isHeld = false;
    holders -= 1;
    if (holders === 0) await setPaused(false);
  };
}

/** A pause only spares the engine work: one that fails must not stop the caller. */
async function setPaused(isPaused: boolean): Promise<void> {
  try {
    await getNativeBridge()?.setPaused?.(isPaused);
  } catch (error) {
    console.warn('[native-preview] setPaused:', error);
  }
}
