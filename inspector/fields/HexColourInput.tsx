import styles from './HexColourInput.module.css';
import { InspectorText } from './InspectorText';

interface HexColourInputProps {
  /** "#rrggbb". */
  readonly value: string;
  /** Another colour, in the same form. */
  readonly onCommit: (colour: string) => void;
}

/** A swatch beside the colour's code, which is written once the author leaves it; nonsense is ignored. */
export function HexColourInput({ value, onCommit }: HexColourInputProps) {
  const commit = (text: string) => {
    const digits = /^#?([\da-f]{6})$/i.exec(text.trim())?.[1];
    const colour = digits && `#${digits.toLowerCase()}`;
    if (colour && colour !== value.toLowerCase()) onCommit(colour);
  };
  return (
    <>
      <span aria-hidden className={styles.swatch} style={{ backgroundColor: value }} />
      <InspectorText mono spellCheck={false} value={value} onCommit={commit} />
    </>
  );
}
