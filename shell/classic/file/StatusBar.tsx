/*
 * Shows the version in the footer and, while a project is open, how many assets it has.
 */
import { pluralize } from '../../../base/pluralize';
import { useProjectStore } from '../../../document/store/projectStore';
import styles from './StatusBar.module.css';

export function StatusBar() {
  // Undefined when no project is open. A project without assets gives 0, which is still shown.
  const count = useProjectStore(({ project }) => project?.assets.length);
  return (
    <footer className={styles.bar}>
      Kelvra Studio v0.1.0{count !== undefined && ` • ${pluralize(count, 'asset')}`}
    </footer>
  );
}
