import { useEffect, useState } from 'react';
import { isAnyEditorUnsaved } from '../document/session/sessionParts';
import { useProjectStore } from '../document/store/projectStore';
import { isTextHeld } from '../ui/typedText';

/** Whether the author has typed something that the project lacks. */
function isTextMissing(): boolean {
  return isAnyEditorUnsaved() || (isTextHeld() && useProjectStore.getState().project !== null);
}

export const isWorkUnsaved = () => useProjectStore.getState().isDirty || isTextMissing();

/** After these, an editor or a field may hold text that the project lacks, or have let go of it. */
const typingEvents = ['input', 'keydown', 'paste', 'drop', 'click', 'focusout'] as const;

/** Calls back whenever the answer of `isWorkUnsaved` may be another one, until the returned function is called. */
export function watchUnsavedWork(onChange: () => void): () => void {
  const check = () => {
    onChange();
    // The code editor reads what was typed after the event, and a dialog goes with its field.
    setTimeout(onChange);
  };
  const stopDirty = useProjectStore.subscribe(({ isDirty }, before) => {
    if (isDirty !== before.isDirty) onChange();
  });
  for (const type of typingEvents) window.addEventListener(type, check);
  return () => {
    stopDirty();
    for (const type of typingEvents) window.removeEventListener(type, check);
  };
}

/** The same as `isWorkUnsaved`, for a view. */
export function useUnsavedWork(): boolean {
  const isDirty = useProjectStore((store) => store.isDirty);
  const [isMissing, setMissing] = useState(false);
  useEffect(() => {
    const look = () => setMissing(isTextMissing());
    look();
    return watchUnsavedWork(look);
  }, []);
  return isDirty || isMissing;
}
