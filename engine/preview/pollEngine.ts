import type { GameEvent } from '../../bridge/engine/kelvraNative';
import type { NativePreviewDriver } from '../driver/nativePreviewDriver';
import { useEnginePreview } from '../useEnginePreview';

const pollMs = 250;
const keptGameEvents = 50;

/** Null while the filter runs no game. */
type GameEvents = readonly GameEvent[] | null;
type ShowGame = (events: GameEvents) => void;

/** Reads the running engine's figures and its game's events until the signal aborts. */
export async function pollEngine(
  driver: NativePreviewDriver,
  signal: AbortSignal,
  showGame: ShowGame,
): Promise<void> {
  let events: GameEvents = null;
  while (!signal.aborted) {
    const stats = await driver.stats().catch(() => undefined);
    if (signal.aborted) return;
    if (stats) useEnginePreview.getState().setStats(stats);

    const next: GameEvents = await readGame(driver, events).catch(() => events);
    if (signal.aborted) return;
    if (next !== events) showGame(next);
    events = next;
    await new Promise((resolve) => setTimeout(resolve, pollMs));
  }
}

async function readGame(driver: NativePreviewDriver, before: GameEvents) {
  if (!(await driver.gameReady())) return null;
  const news = await driver.gameDrainEvents();
  if (before && news.length === 0) return before;
  return [...(before ?? []), ...news].slice(-keptGameEvents);
}
