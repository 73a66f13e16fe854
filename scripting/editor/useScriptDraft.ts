import { useEffect, useEffectEvent, useState } from 'react';
import { flushSync } from 'react-dom';
import type { ProjectAsset } from '../../document/projectRecord';
import { currentOpening } from '../../document/session/openProject';
import { registerSessionPart } from '../../document/session/sessionParts';
import { useProjectStore } from '../../document/store/projectStore';
import { assetText } from '../../document/views/parameters/textFiles';
import { useScriptEditorRequest } from './scriptEditorRequest';

/** What the author typed and hasn't saved. Ids of assets repeat between projects. */
interface Typed {
  readonly opening: string | null;
  readonly id: string;
  readonly text: string;
  /** The stored text that it started from. */
  readonly from: string;
}

export interface ScriptDraft {
  /** The one that shows; undefined while the project has none. */
  readonly script: ProjectAsset | undefined;
  /** Names the script among all that were ever open. */
  readonly key: string;
  readonly text: string;
  readonly isDirty: boolean;
  /** The stored text has changed since the author began to type. */
  readonly isOvertaken: boolean;
  readonly isJustSaved: boolean;
  choose(id: string): void;
  change(text: string): void;
  save(): void;
  revert(): void;
}

const savedMarkMs = 1500;

/** Which script is open, and the text that its author is typing. */
export function useScriptDraft(scripts: readonly ProjectAsset[]): ScriptDraft {
  const [chosenId, setChosenId] = useState(
    () => useScriptEditorRequest.getState().requestedAssetId,
  );
  const [typed, setTyped] = useState<Typed | null>(null);
  const [saved, setSaved] = useState<{ readonly id: string; readonly text: string } | null>(null);
  const script = scripts.find(({ id }) => id === chosenId) ?? scripts[0];
  const id = script?.id ?? '';
  const opening = currentOpening();
  const stored = script ? assetText(script) : '';
  const draft = typed?.id === id && typed.opening === opening ? typed : null;
  const isDirty = draft !== null && draft.text !== stored;

  const mayLeave = () =>
    !isDirty ||
    window.confirm(`Leave ${script?.name}?\n\nIts text has unsaved changes. They will be lost.`);
  const choose = (next: string) => {
    if (next === id || !scripts.some((one) => one.id === next) || !mayLeave()) return;
    setTyped(null);
    setChosenId(next);
  };
  const change = (text: string) => {
    setChosenId(id);
    setTyped(text === stored ? null : { opening, id, text, from: draft?.from ?? stored });
  };
  const save = () => {
    if (!isDirty) return;
    useProjectStore.getState().setAssetText(id, draft.text);
    setTyped(null);
    setSaved({ id, text: draft.text });
  };

  useRequestedScript(choose);
  useUnsavedText(isDirty, save);
  useEffect(() => {
    if (!saved) return;
    const timer = setTimeout(() => setSaved(null), savedMarkMs);
    return () => clearTimeout(timer);
  }, [saved]);

  return {
    script,
    key: `${opening} ${id}`,
    text: draft?.text ?? stored,
    isDirty,
    isOvertaken: isDirty && draft.from !== stored,
    isJustSaved: saved?.id === id && saved.text === stored,
    choose,
    change,
    save,
    revert: () => setTyped(null),
  };
}

/** Other panels ask for a script while this one is open. */
function useRequestedScript(choose: (id: string) => void): void {
  const answer = useEffectEvent(choose);
  useEffect(
    () =>
      useScriptEditorRequest.subscribe(({ openRequest, requestedAssetId }, before) => {
        if (openRequest !== before.openRequest && requestedAssetId) answer(requestedAssetId);
      }),
    [],
  );
}

/** Has the program ask before it drops what the author typed. */
function useUnsavedText(isDirty: boolean, save: () => void): void {
  const isUnsaved = useEffectEvent(() => isDirty);
  const storeDraft = useEffectEvent(save);
  useEffect(
    () =>
      registerSessionPart({
        revision: () => null,
        addTo: (contents) => contents,
        isUnsaved: () => isUnsaved(),
        // Drawn at once, so that whoever asks next finds it saved.
        storeDraft: () => flushSync(() => storeDraft()),
      }),
    [],
  );
}
