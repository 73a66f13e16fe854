import { type FormEvent, useRef } from 'react';
import { Button } from '../../../ui/controls/Button';
import { IconButton } from '../../../ui/controls/IconButton';
import { TextInput } from '../../../ui/controls/TextInput';
import { Tooltip } from '../../../ui/controls/Tooltip';
import { HomeAiSparkIcon, HomeAttachIcon, HomeSendIcon } from '../homeIcons';
import styles from './AiPrompt.module.css';

interface AiPromptProps {
  readonly onAsk: (text: string) => void;
}

/** Where an author can describe a filter instead of building it. */
export function AiPrompt({ onAsk }: AiPromptProps) {
  const field = useRef<HTMLInputElement>(null);

  const ask = (event: FormEvent) => {
    event.preventDefault();
    const text = field.current?.value.trim();
    if (text) onAsk(text);
  };

  return (
    <form className={styles.prompt} onSubmit={ask}>
      <HomeAiSparkIcon size={20} className={styles.spark} />
      <TextInput
        ref={field}
        aria-label="Describe a filter for Kelvra AI"
        placeholder="Describe a filter and Kelvra AI will build it — snow, a galaxy behind you, your own glasses…"
        className={styles.field}
      />
      <Tooltip text="There is nowhere to attach a file yet. Kelvra AI is not connected.">
        <Button
          variant="quiet"
          disabled
          icon={<HomeAttachIcon size={15} />}
          className={styles.attach}
        >
          Attach
        </Button>
      </Tooltip>
      <IconButton type="submit" label="Ask Kelvra AI">
        <HomeSendIcon />
      </IconButton>
    </form>
  );
}
