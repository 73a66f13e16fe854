/*
 * Lays out the editor window around the canvas and claims undo for strokes while it is mounted.
 * The working copy lives in the useReshape2dEditor store, not in props, and both the claimed undo
 * and the button call the store's undoStroke. Done hands the store's asset to onClose, which
 * decides what becomes of it.
 */
import { useEffect } from 'react';
import { claimUndo } from '../../../document/session/undoOwner';
import { Button } from '../../../ui/controls/Button';
import { EditorWindow } from '../../../ui/modal/EditorWindow';
import type { Reshape2dAsset } from '../reshape2dAsset';
import { canUndoRemoval, canUndoStroke, useReshape2dEditor } from '../reshapeEditor';
import { BrushColumn } from './BrushColumn';
import { FeatureColumn } from './FeatureColumn';
import styles from './Reshape2dEditor.module.css';
import { ReshapeCanvas } from './ReshapeCanvas';

interface Reshape2dEditorProps {
  /** The author is done; gets the working copy. */
  readonly onClose: (asset: Reshape2dAsset) => void;
}

/** The full-window editor of the filter's brushed face warp. */
export default function Reshape2dEditor({ onClose }: Reshape2dEditorProps) {
  // Claimed once on mount, and what claimUndo returns serves React as the cleanup. The callbacks
  // read the store when they are called, so this one claim doesn't go stale.
  useEffect(
    () =>
      claimUndo({
        undo: () => useReshape2dEditor.getState().undoStroke(),
        redo: () => undefined,
        canUndo: () => canUndoStroke(useReshape2dEditor.getState()),
        canRedo: () => false,
      }),
    [],
  );
  return (
    <EditorWindow
      title="2D Face Reshape"
      label="2D Face Reshape editor"
      note="Draw on the template, slide each feature 0–100. Built on our landmarks · symmetric."
      actions={
        <>
          <UndoStrokeButton />
          <Button onClick={() => onClose(useReshape2dEditor.getState().asset)}>Done</Button>
        </>
      }
    >
      <BrushColumn />
      <div className={styles.stage}>
        <div className={styles.face}>
          <ReshapeCanvas />
        </div>
      </div>
      <FeatureColumn />
    </EditorWindow>
  );
}

/**
 * Takes two booleans from the store, so a stroke that changes neither doesn't render the button
 * again.
 */
function UndoStrokeButton() {
  const canUndo = useReshape2dEditor(canUndoStroke);
  const isRemoval = useReshape2dEditor(canUndoRemoval);
  return (
    <Button
      reasonOnHover
      variant="quiet"
      disabled={!canUndo}
      disabledReason="No strokes to undo."
      onClick={() => useReshape2dEditor.getState().undoStroke()}
    >
      {isRemoval ? 'Undo removal' : 'Undo stroke'}
    </Button>
  );
}
