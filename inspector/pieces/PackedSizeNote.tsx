import { NoteText } from './NoteText';
import styles from './pieces.module.css';
import { ValueText } from './ValueText';

/** What a layer's files add to the package. */
export function PackedSizeNote({ size, note }: { readonly size: string; readonly note: string }) {
  return (
    <div className={styles.box}>
      <ValueText mono>{size}</ValueText>
      <NoteText>{note}</NoteText>
    </div>
  );
}
