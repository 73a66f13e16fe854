/*
 * Runs one editing session of the face mask: mounting begins it, unmounting forgets it, and
 * leaving either finishes or discards it. While mounted it claims undo and redo for the mask and
 * can hold the engine preview. The rail, the contents, the stage and the inspector meet in the
 * mask editor's store. The shell itself keeps only the open picture request and whether it is
 * leaving.
 */
import { useEffect, useState } from 'react';
import { claimUndo } from '../../document/session/undoOwner';
import { useEnginePreview } from '../../engine/useEnginePreview';
import { Button } from '../../ui/controls/Button';
import { IconButton } from '../../ui/controls/IconButton';
import { Spinner } from '../../ui/controls/Spinner';
import { BackChevronIcon } from '../../ui/modal/dialogIcons';
import { EditorWindow } from '../../ui/modal/EditorWindow';
import { useUnsavedWork } from '../../workbench/unsavedWork';
import {
  beginMaskEditing,
  discardMaskEditing,
  finishMaskEditing,
  forgetMaskEditing,
} from '../mask/maskEditing';
import { useMaskEditor } from '../mask/maskEditor';
import { MaskToolInspector } from './inspector/MaskToolInspector';
import { type ArtworkRequest, MaskAssetChooser } from './MaskAssetChooser';
import { MaskConfirmDialogs } from './MaskConfirmDialogs';
import { MaskContentsColumn } from './MaskContentsColumn';
import styles from './MaskEditorShell.module.css';
import { MaskStage } from './MaskStage';
import { MaskSyncStatus } from './MaskSyncStatus';
import { MaskTextureSizeMenu } from './MaskTextureSizeMenu';
import { MaskToolRail } from './MaskToolRail';
import { MaskRedoIcon, MaskUndoIcon } from './maskIcons';
import { useAutomaticRebuild } from './useAutomaticRebuild';
import { useMaskKeys } from './useMaskKeys';

/** The full-window editor of the project's face mask. */
export default function MaskEditorShell() {
  // Set by the contents, the stage and the inspector; null means that the chooser is closed.
  const [request, setRequest] = useState<ArtworkRequest | null>(null);
  // Keeps the columns on screen but inert while the session ends, even if the editor stops being
  // ready before the window goes.
  const [isLeaving, setLeaving] = useState(false);
  const isUnsaved = useUnsavedWork();
  const isReady = useMaskEditor((editor) => editor.isReady);

  useEffect(() => {
    // Not awaited: the opening notice stands until the store says that the editor is ready.
    void beginMaskEditing();
    const { undo, redo } = useMaskEditor.getState();
    const releaseUndo = claimUndo({
      undo,
      redo,
      // Asks the store at the moment of the call. A value taken at mount would keep its first
      // answer for the whole session.
      canUndo: () => useMaskEditor.getState().canUndo,
      canRedo: () => useMaskEditor.getState().canRedo,
    });
    // Gives undo back before the session is forgotten, so that no undo command reaches a session
    // that is gone.
    return () => {
      releaseUndo();
      forgetMaskEditing();
    };
  }, []);
  const alsoPaintInPreview = useMaskEditor((editor) => editor.alsoPaintInPreview);
  useEffect(() => {
    const { setHeld } = useEnginePreview.getState();
    // Holds the preview unless the author also wants to paint in it. The cleanup lets go, or the
    // preview would stay held after the editor has closed.
    setHeld(!alsoPaintInPreview);
    return () => setHeld(false);
  }, [alsoPaintInPreview]);
  useAutomaticRebuild();
  useMaskKeys();

  // Shared by keeping and discarding, which differ only in the function that is passed.
  const leave = async (finish: () => Promise<void>) => {
    setLeaving(true);
    await finish();
    // A question may have kept the editor open.
    setLeaving(false);
  };
  // Fresh paint raises a question, and its answer comes back through the confirm dialogs. Without
  // any, the session is finished at once, not discarded.
  const askToLeave = () => {
    const { paintedSinceOpen, askLeave } = useMaskEditor.getState();
    if (paintedSinceOpen) askLeave();
    else void leave(finishMaskEditing);
  };

  return (
    <EditorWindow
      title="Face mask · mask editor"
      note={
        <>
          {isUnsaved && <span>changes not saved yet</span>}
          <MaskSyncStatus />
          <MaskTextureSizeMenu />
        </>
      }
      actions={
        <>
          <UndoButtons />
          <Button
            variant="primary"
            icon={<BackChevronIcon />}
            working={isLeaving}
            onClick={askToLeave}
          >
            Back to the filter
          </Button>
        </>
      }
    >
      {isReady || isLeaving ? (
        <div className={styles.columns} inert={isLeaving}>
          <MaskToolRail />
          <MaskContentsColumn onChooseArtwork={setRequest} onLeave={askToLeave} />
          <MaskStage onChooseArtwork={setRequest} />
          <MaskToolInspector onPickStampFromAssets={() => setRequest({ kind: 'stamp' })} />
        </div>
      ) : (
        <p role="status" className={styles.opening}>
          <Spinner /> Opening the mask…
        </p>
      )}
      {request && <MaskAssetChooser request={request} onClose={() => setRequest(null)} />}
      <MaskConfirmDialogs
        onKeep={() => leave(finishMaskEditing)}
        onDiscard={() => leave(discardMaskEditing)}
      />
    </EditorWindow>
  );
}

/**
 * Subscribes on its own, so that a new undo label renders these two buttons and not the whole
 * shell.
 */
function UndoButtons() {
  const { undo, redo } = useMaskEditor.getState();
  const canUndo = useMaskEditor((editor) => editor.canUndo);
  const canRedo = useMaskEditor((editor) => editor.canRedo);
  const undoLabel = useMaskEditor((editor) => editor.undoLabel);
  const redoLabel = useMaskEditor((editor) => editor.redoLabel);
  // Without a label the title would end in a space, which the trim removes: "Undo " becomes
  // "Undo".
  return (
    <>
      <IconButton
        label="Undo"
        title={canUndo ? `Undo ${undoLabel ?? ''}`.trim() : 'Nothing to undo'}
        disabled={!canUndo}
        onClick={undo}
      >
        <MaskUndoIcon />
      </IconButton>
      <IconButton
        label="Redo"
        title={canRedo ? `Redo ${redoLabel ?? ''}`.trim() : 'Nothing to redo'}
        disabled={!canRedo}
        onClick={redo}
      >
        <MaskRedoIcon />
      </IconButton>
    </>
  );
}
