import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { focusLayerList } from '../../layers/focusLayerList';
import { useMergedRef } from '../../ui/controls/mergedRef';
import { keepFocusNear } from '../../ui/keepFocusNear';
import { followsDrag } from '../../workbench/useShownProject';
import styles from './pieces.module.css';

/** The column that an editor stands in. Where the layer goes with its settings, the list gets the focus. */
export function InspectorBody({ children }: { readonly children: ReactNode }) {
  const column = useRef<HTMLDivElement>(null);
  useLayoutEffect(
    () => () => {
      if (!column.current?.contains(document.activeElement)) return;
      queueMicrotask(() => {
        if (document.activeElement === document.body) focusLayerList();
      });
    },
    [],
  );
  return (
    <div ref={useMergedRef(column, keepFocusNear)} {...followsDrag} className={styles.body}>
      {children}
    </div>
  );
}
