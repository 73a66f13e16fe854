import { useEffect } from 'react';
import { useMaskEditor } from '../mask/maskEditor';
import { isBuildFailed } from '../mask/maskEditorState';

type MaskEditor = ReturnType<typeof useMaskEditor.getState>;

const pauseMs = 400;

/** Builds the texture once the author pauses. What failed waits for the next change. */
export function useAutomaticRebuild(): void {
  useEffect(() => {
    let timer = 0;
    const plan = (editor: MaskEditor, before?: MaskEditor) => {
      const isNews =
        editor.dirty !== before?.dirty ||
        editor.rebuild !== before.rebuild ||
        editor.isReady !== before.isReady;
      if (!isNews) return;
      clearTimeout(timer);
      if (isDue(editor)) timer = window.setTimeout(() => void editor.runRebuild(), pauseMs);
    };
    plan(useMaskEditor.getState());
    const end = useMaskEditor.subscribe(plan);
    return () => {
      clearTimeout(timer);
      end();
    };
  }, []);
}

function isDue(editor: MaskEditor): boolean {
  const { isReady, rebuild, dirty, builtAt, doc, built } = editor;
  // Nothing was built and there is nothing to build: no reason to speak of a failure.
  const isEmpty = doc.layers.length === 0 && !built;
  const isPending = dirty !== builtAt && !isBuildFailed(editor);
  return isReady && rebuild.phase !== 'running' && isPending && !isEmpty;
}
