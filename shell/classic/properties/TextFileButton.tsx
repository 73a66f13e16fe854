import { FileButton } from '../../../ui/controls/FileButton';

interface TextFileButtonProps {
  /** Says which text, where several buttons read the same. */
  readonly label: string;
  readonly accept: string;
  readonly onText: (text: string) => void;
}

export const TextFileButton = ({ label, accept, onText }: TextFileButtonProps) => (
  <FileButton
    aria-label={label}
    accept={accept}
    onChoose={async (file) => onText(await file.text())}
  >
    Import file
  </FileButton>
);
