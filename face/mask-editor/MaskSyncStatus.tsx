import { StatusPill, type StatusTone } from '../../ui/controls/StatusPill';
import { useMaskEditor } from '../mask/maskEditor';

export function MaskSyncStatus() {
  const phase = useMaskEditor(({ rebuild }) => rebuild.phase);
  const isBuilt = useMaskEditor(({ built }) => built !== null);
  const [tone, text] = describe(phase, isBuilt);
  return (
    <StatusPill role="status" tone={tone}>
      {text}
    </StatusPill>
  );
}

function describe(
  phase: 'idle' | 'running' | 'failed',
  isBuilt: boolean,
): readonly [StatusTone, string] {
  if (phase === 'running') return ['accent', 'Syncing mask…'];
  if (phase === 'failed') return ['error', 'Couldn’t rebuild the mask texture'];
  return isBuilt ? ['good', 'Mask synced'] : ['neutral', 'Not built yet'];
}
