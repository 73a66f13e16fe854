import { type ChangeEvent, useRef } from 'react';
import { Button, type ButtonProps } from './Button';

interface FileButtonProps extends Omit<ButtonProps, 'onClick'> {
  /** Extensions and types for the file choice. */
  readonly accept: string;
  readonly onChoose: (file: File) => void;
}

/** Takes a file from disk. */
export function FileButton({ accept, onChoose, ...rest }: FileButtonProps) {
  const inputRef = useRef<HTMLInputElement>(null);
  const take = ({ target }: ChangeEvent<HTMLInputElement>) => {
    const file = target.files?.[0];
    // Emptied, so that the same file can be chosen again.
    target.value = '';
    if (file) onChoose(file);
  };
  return (
    <>
      <input ref={inputRef} type="file" hidden accept={accept} onChange={take} />
      <Button {...rest} onClick={() => inputRef.current?.click()} />
    </>
  );
}
