/*
 * Cycles through the example prompts on a timer, or holds the first one still when the user
 * prefers reduced motion.
 */
import { useEffect, useState } from 'react';
import { usePrefersReducedMotion } from '../../../ui/controls/mediaQuery';
import styles from './AiComposer.module.css';
import { aiExamplePrompts } from './aiExamplePrompts';

const exampleMs = 3400;

/** Examples in turn, over the empty prompt. */
export function AiPromptPlaceholder() {
  const isStill = usePrefersReducedMotion();
  const [shown, setShown] = useState(0);
  useEffect(() => {
    // No timer runs then, and the index is ignored below, so a switch in mid-cycle falls back to
    // the first example.
    if (isStill) return;
    const timer = setInterval(
      () => setShown((last) => (last + 1) % aiExamplePrompts.length),
      exampleMs,
    );
    return () => clearInterval(timer);
  }, [isStill]);
  return (
    <span aria-hidden className={styles.placeholder}>
      <span key={shown} className={styles.example}>
        {aiExamplePrompts[isStill ? 0 : shown]}
      </span>
    </span>
  );
}
