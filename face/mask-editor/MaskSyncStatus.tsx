import { StatusPill, type StatusTone } from '../../ui/controls/StatusPill';
import { useMaskEditor } from '../mask/maskEditor';
import { isBuildFailed, type MaskEditorState } from '../mask/maskEditorState';

export function MaskSyncStatus() {
  const state = useMaskEditor(stateOf);
  const [tone, text] = states[state];
  return (
    <StatusPill role="status" tone={tone}>
      {text}
    </StatusPill>
  );
}

const states = {
  running: ['accent', 'Syncing mask…'],
  failed: ['error', 'Couldn’t rebuild the mask texture'],
  built: ['good', 'Mask synced'],
  none: ['neutral', 'Not built yet'],
} as const satisfies Readonly<Record<string, readonly [StatusTone, string]>>;

function stateOf(editor: MaskEditorState): keyof typeof states {
  if (editor.rebuild.phase === 'running') return 'running';
  if (isBuildFailed(editor)) return 'failed';
  return editor.built ? 'built' : 'none';
}
