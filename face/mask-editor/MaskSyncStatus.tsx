/*
 * Boils the editor state down to one word, then looks up the tone and text of a status pill for
 * it. Where the face still shows something older than the mask, a button starts the rebuild by
 * hand.
 */
import { Button } from '../../ui/controls/Button';
import { StatusPill, type StatusTone } from '../../ui/controls/StatusPill';
import { useMaskEditor } from '../mask/maskEditor';
import { isBuildFailed, isMaskChanged, type MaskEditorState } from '../mask/maskEditorState';
import { clipAtStake } from '../mask/maskRebuild';

/** Whether the face shows the mask as it is here, and the way there where only the author can say. */
export function MaskSyncStatus() {
  // The selector returns a plain string, so edits that leave the status as it was don't render
  // this again.
  const state = useMaskEditor(stateOf);
  const [tone, text] = states[state];
  return (
    <>
      <StatusPill role="status" tone={tone}>
        {text}
      </StatusPill>
      {(state === 'earlier' || state === 'clip') && (
        <Button onClick={() => void useMaskEditor.getState().runRebuild({ isAsked: true })}>
          Rebuild it
        </Button>
      )}
    </>
  );
}

/**
 * The keys are also the return type of stateOf, so a new status needs its entry here before
 * stateOf can return it.
 */
const states = {
  running: ['accent', 'Syncing mask…'],
  failed: ['error', 'Couldn’t rebuild the mask texture'],
  clip: ['warning', 'The face still plays the clip'],
  earlier: ['warning', 'The face still shows the earlier picture'],
  built: ['good', 'Mask synced'],
  none: ['neutral', 'Not built yet'],
} as const satisfies Readonly<Record<string, readonly [StatusTone, string]>>;

/**
 * The first match wins, so the order matters: a rebuild under way hides an earlier failure, and a
 * failure hides the notes about an outdated face. With an outdated mask and a clip at stake,
 * "clip" is reached before "earlier".
 */
function stateOf(editor: MaskEditorState): keyof typeof states {
  if (editor.rebuild.phase === 'running') return 'running';
  if (isBuildFailed(editor)) return 'failed';
  if (isMaskChanged(editor) && clipAtStake(editor)) return 'clip';
  if (editor.isOutdated) return 'earlier';
  return editor.built ? 'built' : 'none';
}
