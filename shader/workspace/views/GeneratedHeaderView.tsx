/*
 * Shows the text of a generated header as a numbered list, one item for each line, under its file
 * name.
 */
import { FileIcon } from '../../../ui/modal/dialogIcons';
import styles from './ShaderApiSheet.module.css';

interface GeneratedHeaderViewProps {
  readonly name: string;
  readonly text: string;
}

/**
 * One closing line break is cut first, so "a\nb\n" gives two rows and not three. Only lines that
 * begin with // after trimming are styled as comments.
 */
export function GeneratedHeaderView({ name, text }: GeneratedHeaderViewProps) {
  return (
    <>
      <p className={styles.fileName}>
        <FileIcon />
        {name}
      </p>
      <ol className={styles.lines}>
        {text
          .replace(/\n$/, '')
          .split('\n')
          .map((line, place) => (
            <li key={place} className={line.trim().startsWith('//') ? styles.comment : undefined}>
              {line || ' '}
            </li>
          ))}
      </ol>
      <p className={styles.text}>
        Studio writes this before it compiles and keeps it in step with the inputs and values. It is
        a Studio step, not SDK syntax — it is not stored in your .frag.
      </p>
    </>
  );
}
