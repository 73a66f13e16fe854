import styles from './MissingView.module.css';

/** Stands in for a window's view that nobody has written yet. */
export function MissingView() {
  return <main className={styles.view}>This view is not in this build.</main>;
}
