/*
 * Draws a conversation in two parts: the entries that are finished, and the last one, which may
 * still grow. The finished ones go through a memo that compares them entry by entry, so text that
 * streams in renders just the last message again. When another entry arrives, the former last one
 * moves into the settled part and is mounted there anew, without the ref and with `running` off.
 */
import { memo, type Ref } from 'react';
import type { AiTranscriptEntry } from '../transcript';
import styles from './AiMessages.module.css';
import { AiStepList, ThinkingIndicator } from './AiStepList';
import { imageDataUrl } from './referenceImages';

interface AiMessagesProps {
  readonly entries: readonly AiTranscriptEntry[];
  /** The last entry is still being written. */
  readonly running: boolean;
  /** What the last entry says. */
  readonly lastTextRef: Ref<HTMLParagraphElement>;
}

export function AiMessages({ entries, running, lastTextRef }: AiMessagesProps) {
  // Undefined for an empty conversation, which then shows an empty settled block and nothing else.
  const last = entries.at(-1);
  return (
    <>
      <Settled entries={entries.slice(0, -1)} />
      {last && <AiMessage key={last.id} entry={last} running={running} textRef={lastTextRef} />}
    </>
  );
}

/** Neither drawn nor laid out anew while the last entry grows, however long the conversation is. */
const Settled = memo(
  ({ entries }: Pick<AiMessagesProps, 'entries'>) => (
    <div className={styles.settled}>
      {entries.map((entry) => (
        <AiMessage key={entry.id} entry={entry} running={false} />
      ))}
    </div>
  ),
  ({ entries: before }, { entries }) =>
    before.length === entries.length && before.every((entry, index) => entry === entries[index]),
);

interface AiMessageProps {
  readonly entry: AiTranscriptEntry;
  readonly running: boolean;
  /**
   * Attached to the text paragraph, which does not exist while the text is empty.
   */
  readonly textRef?: Ref<HTMLParagraphElement>;
}

/**
 * Props are compared by identity, so an entry that grows must be replaced by a new object; a
 * change made in place would not be drawn.
 */
const AiMessage = memo(({ entry, running, textRef }: AiMessageProps) => {
  const { role, text } = entry;
  const steps = role === 'assistant' ? entry.steps : [];
  // Pictures are optional on a prompt, and the fallback covers both a prompt without them and a
  // reply.
  const images = (role === 'user' && entry.images) || [];
  return (
    <article className={styles.message} data-role={role}>
      <h3>{role === 'user' ? 'You' : 'Kelvra AI'}</h3>
      {images.length > 0 && (
        <div className={styles.images}>
          {images.map((image, index) => (
            <img key={index} src={imageDataUrl(image)} alt="reference" />
          ))}
        </div>
      )}
      {text && (
        <p ref={textRef} className={styles.text}>
          {text}
        </p>
      )}
      {running && role === 'assistant' && !text && steps.length === 0 && <ThinkingIndicator />}
      {steps.length > 0 && <AiStepList steps={steps} running={running} />}
    </article>
  );
});
