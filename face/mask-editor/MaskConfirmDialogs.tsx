/*
 * Shows at most one question, picked by the kind of the pending entry in the mask editor's store,
 * and vanishes when that entry is cleared. Clearing and deleting go straight back to the store
 * with the layer's id. Answers that end the session go through the two props, because the parent
 * runs the leaving.
 */
import { useMaskEditor } from '../mask/maskEditor';
import { AlertDialog } from './AlertDialog';

interface MaskConfirmDialogsProps {
  readonly onKeep: () => void;
  readonly onDiscard: () => void;
}

/** The questions that the editor asks before it does what takes a lot away at once. */
export function MaskConfirmDialogs({ onKeep, onDiscard }: MaskConfirmDialogsProps) {
  const pending = useMaskEditor((editor) => editor.pending);
  // Counts the layers besides the one in question: with three in the mask, the clear question
  // speaks of the other 2.
  const others = useMaskEditor(({ doc }) => doc.layers.length - 1);
  // Stands after the hooks, which have to run in the same order on each render.
  if (!pending) return null;
  const { dismissConfirm, confirmClear, confirmDelete, confirmStill, runRebuild } =
    useMaskEditor.getState();
  // Builds a click handler that takes the question away before it leaves. The other way round, the
  // dismissal could wipe out a question that leaving raises itself.
  const answer = (leave: () => void) => () => {
    dismissConfirm();
    leave();
  };

  if (pending.kind === 'still') {
    // The rendered entry still tells whether the question came up on the way out. If so, leaving
    // goes on; if not, the texture is rebuilt and the editor stays.
    const replaceClip = () => {
      confirmStill();
      if (pending.isLeaving) onKeep();
      else void runRebuild();
    };
    return (
      <AlertDialog
        title="Make the animated mask a still one?"
        body="This mask plays a clip. With your changes it becomes one still picture, which shows the clip’s first frame. The clip stays among the filter’s files."
        actions={[
          { label: 'Make it still', variant: 'destructive', onClick: replaceClip },
          { label: 'Keep the clip, drop my changes', onClick: answer(onDiscard) },
          { label: 'Not yet', variant: 'quiet', onClick: dismissConfirm },
        ]}
        onDismiss={dismissConfirm}
      />
    );
  }
  if (pending.kind === 'leave') {
    return (
      <AlertDialog
        title="Keep what you painted?"
        body="You painted after opening the editor. Keeping it writes those pixels into the mask document; discarding walks every step back to how the mask was when you opened it."
        actions={[
          { label: 'Keep them', variant: 'primary', onClick: answer(onKeep) },
          { label: 'Discard the paint', onClick: answer(onDiscard) },
          { label: 'Back to painting', variant: 'quiet', onClick: dismissConfirm },
        ]}
        onDismiss={dismissConfirm}
      />
    );
  }

  // Only clearing and deleting get this far, and both carry a layer.
  const { layerId, layerName } = pending;
  if (pending.kind === 'clear') {
    const rest =
      others === 1
        ? 'The other layer in this mask stays.'
        : `The other ${others} layers in this mask all stay.`;
    return (
      <AlertDialog
        title="Clear this paint layer?"
        body={`Only ${layerName} is cleared. ${rest} Clearing is undoable, but it wipes the whole layer at once, so this is the confirmation.`}
        actions={[
          { label: 'Clear them', variant: 'destructive', onClick: () => confirmClear(layerId) },
          { label: 'Keep them', onClick: dismissConfirm },
        ]}
        onDismiss={dismissConfirm}
      />
    );
  }
  // The remaining kind is the deletion.
  return (
    <AlertDialog
      title={`Delete ${layerName}?`}
      body="It leaves the mask and stops being composited. Every other layer stays, and the runtime texture rebuilds without it. Deleting is undoable, but it takes the whole layer at once, so this is the confirmation."
      actions={[
        { label: 'Delete it', variant: 'destructive', onClick: () => confirmDelete(layerId) },
        { label: 'Keep it', onClick: dismissConfirm },
      ]}
      onDismiss={dismissConfirm}
    />
  );
}
