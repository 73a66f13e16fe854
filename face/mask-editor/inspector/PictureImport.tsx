import { type ChangeEvent, useRef } from 'react';
import { Button } from '../../../ui/controls/Button';

interface PictureImportProps {
  readonly label: string;
  /** Extensions and types for the file choice. */
  readonly accept: string;
  /** False when the bytes are no picture. */
  readonly load: (name: string, bytes: Uint8Array, mime: string) => Promise<boolean>;
  readonly onError: (message: string | undefined) => void;
}

/** A button that takes a picture from disk. */
export function PictureImport({ label, accept, load, onError }: PictureImportProps) {
  const inputRef = useRef<HTMLInputElement>(null);
  const take = async (event: ChangeEvent<HTMLInputElement>) => {
    const file = event.target.files?.[0];
    // Emptied, so that the same file can be chosen again.
    event.target.value = '';
    if (!file) return;
    onError(undefined);
    const isTaken = await file.arrayBuffer().then(
      // Brush files hold a PNG, whatever their own type is called.
      (bytes) => load(file.name, new Uint8Array(bytes), file.type || 'image/png'),
      () => false,
    );
    if (!isTaken) onError('That file could not be decoded as an image.');
  };
  return (
    <>
      <input ref={inputRef} type="file" hidden accept={accept} onChange={take} />
      <Button onClick={() => inputRef.current?.click()}>{label}</Button>
    </>
  );
}
