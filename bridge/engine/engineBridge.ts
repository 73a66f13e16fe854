/*
 * Assembles the one object through which the page reaches the engine. A single session, holding
 * the library and how far it has been brought, is shared by the lifecycle, loop, live control and
 * game calls, so a chain built through one group is seen by the others. The benchmark log is
 * shared with the loop in the same way.
 */
import type { HostLink } from '../hostLink';
import { BenchmarkLog } from './benchmarkLog';
import type { EngineRuntime } from './engineRuntime';
import { EngineSession } from './engineSession';
import { gameCalls } from './gameCalls';
import type { KelvraNative } from './kelvraNative';
import { lifecycleCalls } from './lifecycleCalls';
import { liveControls } from './liveControls';
import { LoopControl } from './loopCalls';
import { startMemoryLog } from './memoryLog';
import { WindowPlacement } from './presentWindow';
import { startSurroundings } from './previewLoop';

/** The one place that touches the engine; the page gets plain copies of what it answers. */
export function createEngineBridge(
  runtime: EngineRuntime,
  host: Pick<HostLink, 'invoke'>,
): KelvraNative {
  const session = new EngineSession(runtime);
  const log = new BenchmarkLog(runtime);
  // Only the exact text "1" turns this on.
  const logsStatistics = runtime.setting('KELVRA_NATIVE_STATS') === '1';
  if (logsStatistics) startMemoryLog(runtime);
  const placement = new WindowPlacement(runtime, host);
  const control = new LoopControl({
    ...startSurroundings,
    runtime,
    session,
    placement,
    log,
    logsStatistics,
  });
  return {
    ...lifecycleCalls(session, () => control.forgetError()),
    ...control.calls(),
    ...liveControls(session),
    ...gameCalls(session),
    async benchmarkEvent(event, fields) {
      // Written before the answer is put together, so "enabled" and "path" tell how the log stands
      // after this event.
      log.write(event || 'renderer.event', fields ?? {});
      return { ok: true, enabled: log.isOpen, path: log.path };
    },
  };
}
