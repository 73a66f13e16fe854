import type { ReactNode } from 'react';
import { keepFocusNear } from '../../ui/keepFocusNear';
import { followsDrag } from '../../workbench/useShownProject';
import styles from './pieces.module.css';

/** The column that an editor stands in. */
export function InspectorBody({ children }: { readonly children: ReactNode }) {
  return (
    <div ref={keepFocusNear} {...followsDrag} className={styles.body}>
      {children}
    </div>
  );
}
