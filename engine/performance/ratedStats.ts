import type { EngineLoopStats } from '../../bridge/engine/kelvraNative';
import { useEnginePreview } from '../useEnginePreview';

export interface RatedStats {
  /** Null while nothing was measured that tells of a phone. */
  readonly stats: EngineLoopStats | null;
  /** The preview runs, but on the engine that comes with Studio: its pace is this computer's own. */
  readonly isComputersOwn: boolean;
}

export function useRatedStats(): RatedStats {
  const stats = useEnginePreview((preview) => preview.stats);
  const isComputersOwn = useEnginePreview((preview) => preview.notDrawn !== null);
  return { stats: isComputersOwn ? null : stats, isComputersOwn };
}
