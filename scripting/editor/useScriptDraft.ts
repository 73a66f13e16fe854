/*
 * Holds the draft of the open script and adds a short-lived mark that it was just saved. The
 * general draft logic sits in useTextDraft, which gets a store function that writes to the project
 * and records what was written. Requests from other panels go through the same choose function
 * that the tabs use, so both follow the same path when they switch scripts.
 */
import { useEffect, useEffectEvent, useState } from 'react';
import type { ProjectAsset } from '../../document/projectRecord';
import { useProjectStore } from '../../document/store/projectStore';
import { type TextDraft, useTextDraft } from '../../workbench/code-editor/useTextDraft';
import { useScriptEditorRequest } from './scriptEditorRequest';

export interface ScriptDraft extends TextDraft {
  readonly isJustSaved: boolean;
}

/**
 * How long the mark stays, in milliseconds.
 */
const savedMarkMs = 1500;

/** The script that is open; other panels may ask for another. */
export function useScriptDraft(scripts: readonly ProjectAsset[]): ScriptDraft {
  // Remembers what was saved, not merely that something was, so the mark can be checked against
  // the text on screen.
  const [saved, setSaved] = useState<{ readonly id: string; readonly text: string } | null>(null);
  const store = (id: string, text: string) => {
    useProjectStore.getState().setAssetText(id, text);
    setSaved({ id, text });
    return true;
  };
  // Reads the request without subscribing to it; requests that come later arrive through
  // useRequestedScript.
  const draft = useTextDraft(scripts, useScriptEditorRequest.getState().requestedAssetId, store);
  useRequestedScript(draft.choose);
  useEffect(() => {
    if (!saved) return;
    // Each save sets a new object, so saving again within 1.5 seconds stops the old timer and
    // starts a full one. The cleanup also stops it on unmount.
    const timer = setTimeout(() => setSaved(null), savedMarkMs);
    return () => clearTimeout(timer);
  }, [saved]);
  const { file, text, isDirty } = draft;
  // The mark goes at the first keystroke or on a switch to another script, even if the timer is
  // still running.
  return { ...draft, isJustSaved: saved?.id === file?.id && saved?.text === text && !isDirty };
}

/** Other panels ask for a script while this one is open. */
function useRequestedScript(choose: (id: string) => void): void {
  // The subscription is made once, on mount; the effect event lets it still call the choose of the
  // latest render.
  const answer = useEffectEvent(choose);
  useEffect(
    () =>
      useScriptEditorRequest.subscribe(({ openRequest, requestedAssetId }, before) => {
        // Compares the counter, so asking for the same script twice counts as two requests. A null
        // id means whichever script is open, and nothing has to change.
        if (openRequest !== before.openRequest && requestedAssetId) answer(requestedAssetId);
      }),
    [],
  );
}
