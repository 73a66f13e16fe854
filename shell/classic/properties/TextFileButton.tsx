import { useRef } from 'react';
import { Button } from '../../../ui/controls/Button';

interface TextFileButtonProps {
  /** Says which text, where several buttons read the same. */
  readonly label: string;
  readonly accept: string;
  readonly onText: (text: string) => void;
}

export function TextFileButton({ label, accept, onText }: TextFileButtonProps) {
  const picker = useRef<HTMLInputElement>(null);
  const read = async (input: HTMLInputElement) => {
    const text = await input.files?.[0]?.text();
    // Otherwise the same file could not be picked again.
    input.value = '';
    if (text !== undefined) onText(text);
  };
  return (
    <>
      <Button aria-label={label} onClick={() => picker.current?.click()}>
        Import file
      </Button>
      <input
        ref={picker}
        type="file"
        hidden
        accept={accept}
        onChange={(event) => read(event.currentTarget)}
      />
    </>
  );
}
