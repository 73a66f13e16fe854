import { type ReactNode, useId } from 'react';
import { useShellUi } from '../../workbench/shellUi';
import styles from './pieces.module.css';

interface InspectorSectionProps {
  readonly title: string;
  /** The manifest keys that the section edits, such as "volume · masterVolume". */
  readonly keys?: string;
  readonly children: ReactNode;
}

/** Technical names show only to those who asked for everything. */
export function useShowsManifestKeys(): boolean {
  return useShellUi(({ mode }) => mode === 'everything');
}

export function InspectorSection({ title, keys, children }: InspectorSectionProps) {
  const titleId = useId();
  const showsKeys = useShowsManifestKeys();
  return (
    <section aria-labelledby={titleId} className={styles.section}>
      <div className={styles.caption}>
        <h3 id={titleId} className={styles.sectionTitle}>
          {title}
        </h3>
        {keys && showsKeys && (
          <span className={styles.keys} title={keys}>
            {keys}
          </span>
        )}
      </div>
      {children}
    </section>
  );
}
