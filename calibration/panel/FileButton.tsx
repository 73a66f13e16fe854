/*
 * Lets a visible button stand in for a hidden file input. A click on the button opens the input's
 * file choice, and the chosen file goes to onChoose.
 */
import { type ChangeEvent, useRef } from 'react';
import { Button } from '../../ui/controls/Button';
import styles from './FittingPanel.module.css';

interface FileButtonProps {
  readonly label: string;
  /** Extensions and types for the file choice. */
  readonly accept: string;
  readonly disabled?: boolean;
  readonly onChoose: (file: File) => void;
}

export function FileButton({ label, accept, disabled, onChoose }: FileButtonProps) {
  const inputRef = useRef<HTMLInputElement>(null);
  const take = ({ target }: ChangeEvent<HTMLInputElement>) => {
    // Has to be read before the input is emptied, which empties its file list as well.
    const file = target.files?.[0];
    // Emptied, so that the same file can be chosen again.
    target.value = '';
    // Without a chosen file nothing is reported.
    if (file) onChoose(file);
  };
  return (
    <>
      <input ref={inputRef} type="file" hidden accept={accept} onChange={take} />
      <Button disabled={disabled} className={styles.file} onClick={() => inputRef.current?.click()}>
        {label}
      </Button>
    </>
  );
}
