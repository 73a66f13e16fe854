/*
 * Shows an error with an icon and an optional action under the text. The alert role lets screen
 * readers announce it when it appears, without moving the focus.
 */
import type { ReactNode } from 'react';
import { classNames } from '../controls/classNames';
import styles from './Callout.module.css';
import { AlertIcon } from './dialogIcons';

interface ErrorCalloutProps {
  readonly text: ReactNode;
  readonly action?: ReactNode;
}

export function ErrorCallout({ text, action }: ErrorCalloutProps) {
  return (
    <div role="alert" className={classNames(styles.callout, styles.error)}>
      <AlertIcon className={styles.icon} />
      <div className={styles.content}>
        <p>{text}</p>
        {action}
      </div>
    </div>
  );
}
