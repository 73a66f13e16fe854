/*
 * Renders the prompt field with its attached images and a button that either sends or stops. The
 * draft belongs to the parent: typing, pasting, dropping and removing are reported through
 * callbacks, and the new values come back as props. The only state held here is whether files are
 * being dragged over the composer.
 */
import {
  type ClipboardEvent,
  type DragEvent,
  type KeyboardEvent,
  type RefObject,
  useState,
} from 'react';
import type { AiImage } from '../../../bridge/aiRecords';
import { Button } from '../../../ui/controls/Button';
import { classNames } from '../../../ui/controls/classNames';
import { dragHasFiles } from '../../../ui/dragHasFiles';
import styles from './AiComposer.module.css';
import { AiPromptPlaceholder } from './AiPromptPlaceholder';
import { imageDataUrl, isImageFile } from './referenceImages';

interface AiComposerProps {
  /**
   * Created by the parent, which also moves the focus here after a new chat or a chosen
   * suggestion.
   */
  readonly textRef: RefObject<HTMLTextAreaElement | null>;
  readonly prompt: string;
  readonly onPromptChange: (prompt: string) => void;
  readonly images: readonly AiImage[];
  /**
   * Gets the image object itself, not its position in the list.
   */
  readonly onRemoveImage: (image: AiImage) => void;
  readonly addFiles: (files: File[]) => void;
  readonly onSubmit: () => void;
  /**
   * Disables only the button. Enter calls onSubmit regardless, so the parent must check for
   * itself.
   */
  readonly canSend: boolean;
  readonly disabledReason?: string;
  readonly running: boolean;
  readonly onStop: () => void;
}

/** Where the author says what the filter should be, with pictures to show it. */
export function AiComposer(props: AiComposerProps) {
  const { textRef, prompt, onPromptChange, images, onRemoveImage, addFiles, running } = props;
  const [isDraggedOver, setDraggedOver] = useState(false);
  /** For buttons that go away with their click: the focus would be lost with them. */
  const thenWrite = (action: () => void) => () => {
    // The action runs first, then the focus moves, whether or not the action changed anything.
    action();
    textRef.current?.focus();
  };

  const press = (event: KeyboardEvent) => {
    // While text is composed, Enter accepts what the input method proposes.
    if (event.key !== 'Enter' || event.shiftKey || event.nativeEvent.isComposing) return;
    // Keeps the line break out of the text, even when the parent declines to send. Shift+Enter
    // returned above and still breaks the line.
    event.preventDefault();
    props.onSubmit();
  };
  const paste = (event: ClipboardEvent) => {
    const files = [...event.clipboardData.files].filter(isImageFile);
    // Without an image, the paste is left to the browser, so text goes into the field as usual.
    if (files.length === 0) return;
    event.preventDefault();
    addFiles(files);
  };
  // Prevented, the events are ours: the window takes files for the filter.
  const hover = (event: DragEvent) => {
    // Dragged text or links keep the browser's own handling.
    if (!dragHasFiles(event)) return;
    // An element accepts a drop only if dragover is prevented, so this handler serves both
    // dragenter and dragover.
    event.preventDefault();
    event.dataTransfer.dropEffect = 'copy';
    setDraggedOver(true);
  };
  const leave = (event: DragEvent) => {
    // Moving onto a child also fires dragleave here; the highlight goes only when the pointer
    // enters something outside. Leaving the window gives null, which counts as outside.
    if (!event.currentTarget.contains(event.relatedTarget as Node | null)) setDraggedOver(false);
  };
  const drop = (event: DragEvent) => {
    if (!dragHasFiles(event)) return;
    event.preventDefault();
    // A drop isn't followed by dragleave, so the highlight has to be ended here.
    setDraggedOver(false);
    // Unlike a paste, a drop is passed on without filtering for images. The files are copied into
    // an array now, since the transfer's data can be read only during the event.
    addFiles([...event.dataTransfer.files]);
  };

  // Stop and send have different keys, so React swaps one button for the other instead of reusing
  // it. The clicked one may vanish while focused, hence thenWrite on both.
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: the keyboard can paste pictures
    <div
      className={classNames(styles.composer, isDraggedOver && styles.draggedOver)}
      onDragEnter={hover}
      onDragOver={hover}
      onDragLeave={leave}
      onDrop={drop}
    >
      {images.length > 0 && (
        <ul className={styles.images}>
          {images.map((image, index) => (
            <li key={index}>
              <img src={imageDataUrl(image)} alt="pasted reference" />
              <button
                type="button"
                aria-label="Remove image"
                className={styles.remove}
                onClick={thenWrite(() => onRemoveImage(image))}
              >
                ×
              </button>
            </li>
          ))}
        </ul>
      )}
      <div className={styles.text}>
        <textarea
          ref={textRef}
          rows={1}
          value={prompt}
          aria-label="Describe the filter you want, or paste a reference image"
          onChange={({ target }) => onPromptChange(target.value)}
          onKeyDown={press}
          onPaste={paste}
        />
        {prompt === '' && <AiPromptPlaceholder />}
      </div>
      <div className={styles.actions}>
        {running ? (
          <Button key="stop" variant="quiet" onClick={thenWrite(props.onStop)}>
            Stop
          </Button>
        ) : (
          <Button
            key="send"
            variant="primary"
            disabled={!props.canSend}
            disabledReason={props.disabledReason}
            onClick={thenWrite(props.onSubmit)}
          >
            Make it
          </Button>
        )}
      </div>
    </div>
  );
}
