import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { assetText } from '../../document/parameters/textFiles';
import type { ProjectAsset } from '../../document/projectRecord';
import { currentOpening } from '../../document/session/openProject';
import { registerSessionPart, type UnsavedText } from '../../document/session/sessionParts';

/** What the author typed and hasn't saved. Ids of assets repeat between projects. */
interface Typed {
  readonly opening: string | null;
  readonly id: string;
  readonly text: string;
  /** The stored text that it started from. */
  readonly from: string;
}

export interface TextDraft {
  /** The one that shows; undefined while there is none. */
  readonly file: ProjectAsset | undefined;
  /** Names the file among all that were ever open. */
  readonly key: string;
  readonly text: string;
  readonly isDirty: boolean;
  /** The stored text has changed since the author began to type. */
  readonly isOvertaken: boolean;
  choose(id: string): void;
  change(text: string): void;
  /** Stores what was typed. False when that is refused. */
  save(): boolean;
  revert(): void;
}

/**
 * Which of the files is open, and the text that its author is typing. Stored texts show through until
 * then; typed ones are never dropped unasked.
 */
export function useTextDraft(
  files: readonly ProjectAsset[],
  firstId: string | null,
  /** Puts the text into the project. False refuses it. */
  store: (id: string, text: string) => boolean,
): TextDraft {
  const [chosenId, setChosenId] = useState(firstId);
  const [typed, drawTyped] = useState<Typed | null>(null);
  /** Ahead of what is drawn: the save key may follow a letter before the page has drawn it. */
  const latest = useRef<Typed | null>(null);
  const setTyped = (next: Typed | null) => {
    latest.current = next;
    drawTyped(next);
  };
  const file = files.find(({ id }) => id === chosenId) ?? files[0];
  const id = file?.id ?? '';
  const opening = currentOpening();
  const stored = file ? assetText(file) : '';
  const ofThisFile = (one: Typed | null) =>
    one?.id === id && one.opening === opening ? one : null;
  const draft = ofThisFile(typed);
  const isDirty = draft !== null && draft.text !== stored;
  const unsavedText = () => {
    // Another project may be open before this is drawn anew.
    if (currentOpening() !== opening) return undefined;
    const text = ofThisFile(latest.current)?.text;
    return text === stored ? undefined : text;
  };

  const mayLeave = () =>
    unsavedText() === undefined ||
    window.confirm(`Leave ${file?.name}?\n\nIts text has unsaved changes. They will be lost.`);
  const choose = (next: string) => {
    if (next === id || !files.some((one) => one.id === next) || !mayLeave()) return;
    setTyped(null);
    setChosenId(next);
  };
  const change = (text: string) => {
    setChosenId(id);
    setTyped(text === stored ? null : { opening, id, text, from: draft?.from ?? stored });
  };
  const save = () => {
    const unsaved = unsavedText();
    if (unsaved === undefined) return true;
    if (!store(id, unsaved)) return false;
    setTyped(null);
    return true;
  };
  useUnsavedText(() => {
    const unsaved = unsavedText();
    return unsaved === undefined ? undefined : { assetId: id, text: unsaved };
  }, save);

  return {
    file,
    key: `${opening} ${id}`,
    text: draft?.text ?? stored,
    isDirty,
    isOvertaken: isDirty && draft.from !== stored,
    choose,
    change,
    save,
    revert: () => setTyped(null),
  };
}

/** Has the program keep a copy of what the author typed, and ask before it drops it. */
function useUnsavedText(find: () => UnsavedText | undefined, save: () => void): void {
  const unsavedText = useEffectEvent(find);
  const storeDraft = useEffectEvent(save);
  useEffect(
    () =>
      registerSessionPart({
        revision: () => null,
        addTo: (contents) => contents,
        unsavedText: () => unsavedText(),
        // Drawn at once, so that whoever asks next finds it saved.
        storeDraft: () => flushSync(() => storeDraft()),
      }),
    [],
  );
}
