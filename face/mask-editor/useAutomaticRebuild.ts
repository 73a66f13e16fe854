import { useEffect } from 'react';
import { useMaskEditor } from '../mask/maskEditor';

const pauseMs = 400;

/** Builds the texture once the author pauses. What failed waits for the next change. */
export function useAutomaticRebuild(): void {
  const isReady = useMaskEditor((editor) => editor.isReady);
  const dirty = useMaskEditor((editor) => editor.dirty);
  const builtAt = useMaskEditor((editor) => editor.builtAt);
  const failedAt = useMaskEditor((editor) => editor.failedAt);
  const isRunning = useMaskEditor(({ rebuild }) => rebuild.phase === 'running');
  // Nothing was built and there is nothing to build: no reason to speak of a failure.
  const isEmpty = useMaskEditor(({ doc, built }) => doc.layers.length === 0 && !built);
  const isDue = isReady && !isRunning && !isEmpty && dirty !== builtAt && dirty !== failedAt;

  // biome-ignore lint/correctness/useExhaustiveDependencies: every change starts the wait again
  useEffect(() => {
    if (!isDue) return;
    const timer = setTimeout(() => {
      const { rebuild, runRebuild } = useMaskEditor.getState();
      if (rebuild.phase !== 'running') void runRebuild();
    }, pauseMs);
    return () => clearTimeout(timer);
  }, [isDue, dirty]);
}
