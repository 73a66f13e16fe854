/*
 * Shows a performance level as a small tag whose text takes the colour of the tone that levelTone
 * assigns to it.
 */
import { StatusPill, statusToneColours } from '../../ui/controls/StatusPill';
import { levelLabel, levelTone } from './levelDisplay';
import type { PerformanceLevel } from './thresholds';

export function LevelTag({ level }: { readonly level: PerformanceLevel }) {
  return (
    <StatusPill shape="tag" style={{ color: statusToneColours[levelTone[level]] }}>
      {levelLabel[level]}
    </StatusPill>
  );
}
