import type { GameEvent } from '../../bridge/engine/kelvraNative';
import type { NativePreviewDriver } from '../driver/nativePreviewDriver';
import { useEnginePreview } from '../useEnginePreview';

const pollMs = 250;
const keptGameEvents = 50;

/** Null while the filter runs no game. */
type GameEvents = readonly GameEvent[] | null;

interface ShownGame {
  readonly events: () => GameEvents;
  readonly show: (events: GameEvents) => void;
}

/** Reads the running engine's figures and what becomes of its game until the signal aborts. */
export async function pollEngine(
  driver: NativePreviewDriver,
  signal: AbortSignal,
  game: ShownGame,
): Promise<void> {
  while (!signal.aborted) {
    const stats = await driver.stats().catch(() => undefined);
    if (signal.aborted) return;
    if (stats) useEnginePreview.getState().setStats(stats);

    await readMissingParts(driver, signal).catch(() => undefined);
    const news = await readGame(driver).catch(() => undefined);
    if (signal.aborted) return;
    // They may have been cleared meanwhile.
    const before = game.events();
    const events = news === undefined ? before : addNews(before, news);
    if (events !== before) game.show(events);
    await new Promise((resolve) => setTimeout(resolve, pollMs));
  }
}

/** Known once a filter is loaded; a script can also fail later. */
export async function readMissingParts(
  driver: NativePreviewDriver,
  signal: AbortSignal,
): Promise<void> {
  const notDrawn = driver.isPreviewEngine ? await driver.notDrawn() : null;
  const broken = await driver.broken();
  if (signal.aborted) return;
  const others = notDrawn?.filter((name) => !broken.includes(name)) ?? null;
  useEnginePreview.getState().setNotDrawn(others, broken);
}

async function readGame(driver: NativePreviewDriver): Promise<GameEvents> {
  return (await driver.gameReady()) ? driver.gameDrainEvents() : null;
}

function addNews(before: GameEvents, news: GameEvents): GameEvents {
  if (!news) return null;
  if (before && news.length === 0) return before;
  return [...(before ?? []), ...news].slice(-keptGameEvents);
}
