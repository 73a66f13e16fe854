import { layerKindColors } from '../../../document/stack/layerKindColors';
import styles from './ProjectRowContents.module.css';
import type { RecentProjectRow } from './recentProjectRows';

/** What the project holds, after a dot in the colour of its first kind. */
export function ProjectRowContents({ row }: { readonly row: RecentProjectRow }) {
  const { kinds, label } = row.facts.contents;
  const colour = kinds[0] ? layerKindColors[kinds[0]] : 'var(--faint)';
  return (
    <span className={styles.contents}>
      <span aria-hidden className={styles.dot} style={{ background: colour }} />
      {label}
    </span>
  );
}
