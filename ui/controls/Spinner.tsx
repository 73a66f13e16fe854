import { usePrefersReducedMotion } from './mediaQuery';
import styles from './Spinner.module.css';

/** Something is under way. Say so in words as well: assistive technology doesn't see this. */
export function Spinner() {
  const still = usePrefersReducedMotion();
  return <span aria-hidden className={still ? styles.bar : styles.ring} />;
}
