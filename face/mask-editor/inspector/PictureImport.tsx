import { FileButton } from '../../../ui/controls/FileButton';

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
  const take = async (file: File) => {
    onError(undefined);
    const isTaken = await file.arrayBuffer().then(
      // Brush files hold a PNG, whatever their own type is called.
      (bytes) => load(file.name, new Uint8Array(bytes), file.type || 'image/png'),
      () => false,
    );
    if (!isTaken) onError('That file could not be decoded as an image.');
  };
  return (
    <FileButton accept={accept} onChoose={take}>
      {label}
    </FileButton>
  );
}
