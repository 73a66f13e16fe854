/*
 * Lays out the chat: the conversation in a scrolled area, the composer below it, and a status line
 * for the run's news. Messages and run state come from the chat hook, the unsent prompt and images
 * from the composer draft, so the component itself holds only refs. Submitting empties the draft
 * and hands its content to the hook; the entries that come back make the layout effect scroll.
 */
import { useLayoutEffect, useRef } from 'react';
import { BrandMark } from '../../../ui/controls/BrandMark';
import { Button } from '../../../ui/controls/Button';
import { useAiChat } from '../useAiChat';
import styles from './AiChatPanel.module.css';
import { AiComposer } from './AiComposer';
import { AiMessages } from './AiMessages';
import { addImages, clearDraft, removeImage, setPrompt, useComposerDraft } from './composerDraft';
import { downscaleReferenceImages } from './referenceImages';
import { unavailableReason } from './unavailableReason';

const aiSuggestedPrompts = [
  'Smooth the skin a little and whiten the teeth',
  'Add a beauty layer with soft skin and a touch of contour',
  'Make the background blurry',
] as const;

/**
 * Least distance in pixels between the top of the scrolled area and the end of the last text,
 * below which the view moves back up.
 */
const shownTextPx = 60;

/** Where the author talks to the assistant about the open filter. */
export function AiChatPanel() {
  const { messages, running, news, available, status, ...chat } = useAiChat();
  const { prompt, images } = useComposerDraft();
  const scrolled = useRef<HTMLDivElement>(null);
  const lastText = useRef<HTMLParagraphElement>(null);
  const composer = useRef<HTMLTextAreaElement>(null);
  const isEmpty = messages.length === 0;

  // biome-ignore lint/correctness/useExhaustiveDependencies: follows what is written
  useLayoutEffect(() => {
    const area = scrolled.current;
    if (!area || isEmpty) return;
    // Done in a layout effect, before the browser paints, so new content doesn't flash at the old
    // position. While the model runs, the view stays at the bottom, where new steps appear.
    area.scrollTop = area.scrollHeight;
    if (!running && lastText.current) keepEndInView(lastText.current, area);
  }, [messages, running]);

  // Compared with true, so sending also waits while availability is still undefined; a reason for
  // the disabled button is given only once it is false.
  const canSend = available === true && !running && (prompt.trim() !== '' || images.length > 0);
  const submit = () => {
    // Checked again because Enter in the composer calls this without looking at canSend.
    if (!canSend) return;
    clearDraft();
    // The draft is already cleared, but prompt and images are this render's values and still hold
    // what was written.
    chat.send(prompt.trim(), images);
  };
  const startNewChat = () => {
    chat.reset();
    clearDraft();
    // The clicked button goes away with the conversation, so the focus needs a new place.
    composer.current?.focus();
  };
  const suggest = (example: string) => {
    // Only fills in the text, replacing what was there; the author still has to send it.
    setPrompt(example);
    composer.current?.focus();
  };

  return (
    <div className={styles.panel}>
      <div ref={scrolled} className={styles.scrolled}>
        {isEmpty && <Welcome />}
        <AiMessages entries={messages} running={running} lastTextRef={lastText} />
      </div>
      <div className={styles.footer}>
        <AiComposer
          textRef={composer}
          prompt={prompt}
          onPromptChange={setPrompt}
          images={images}
          onRemoveImage={removeImage}
          addFiles={async (files) => addImages(await downscaleReferenceImages(files))}
          onSubmit={submit}
          canSend={canSend}
          disabledReason={available === false ? unavailableReason(status) : undefined}
          running={running}
          onStop={chat.cancel}
        />
        {isEmpty && <Suggestions onChoose={suggest} />}
        {!isEmpty && !running && (
          <Button variant="quiet" onClick={startNewChat}>
            New chat
          </Button>
        )}
      </div>
      <p role="status" className={styles.news}>
        {news}
      </p>
    </div>
  );
}

/** Below it stand the steps, which may be many; how a run went is said in the text. */
function keepEndInView(text: HTMLElement, area: HTMLElement): void {
  const { top, height } = area.getBoundingClientRect();
  const end = text.getBoundingClientRect().bottom - top;
  // Puts the end of the text at mid-height. With a height of 400 and an end at -100, scrollTop
  // changes by -300 and the end lands at 200. An end at 60 or lower down stays where it is.
  if (end < shownTextPx) area.scrollTop += end - height / 2;
}

function Welcome() {
  return (
    <div className={styles.welcome}>
      <span className={styles.mark}>
        <BrandMark size={56} />
      </span>
      <h2>Describe the filter you want</h2>
      <p>
        Plain words are fine — and you can paste a reference image. It can set beauty, blur the
        background, build a face mask, add a game, and more.
      </p>
    </div>
  );
}

function Suggestions({ onChoose }: { readonly onChoose: (example: string) => void }) {
  return (
    <section className={styles.examples}>
      <h3>For example</h3>
      {aiSuggestedPrompts.map((example) => (
        <Button key={example} variant="quiet" onClick={() => onChoose(example)}>
          {example}
        </Button>
      ))}
    </section>
  );
}
