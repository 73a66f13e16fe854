import { Button } from '../controls/Button';
import styles from './BackButton.module.css';
import { BackChevronIcon } from './dialogIcons';

interface BackButtonProps {
  readonly onClick: () => void;
  /** Names the step that it leads to. */
  readonly children: string;
}

/** Stands above a dialog's title where the dialog has steps. */
export function BackButton({ onClick, children }: BackButtonProps) {
  return (
    <Button variant="quiet" icon={<BackChevronIcon />} className={styles.back} onClick={onClick}>
      {children}
    </Button>
  );
}
