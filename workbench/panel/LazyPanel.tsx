import { EmptyState } from '../../ui/controls/EmptyState';
import { Skeleton } from '../../ui/controls/Skeleton';
import { hasLazyPanel, loadPanelModule, panelOf } from '../lazyPanels';
import { PanelErrorBoundary } from './PanelErrorBoundary';
import styles from './PanelNotice.module.css';
import { useOnDemand } from './useOnDemand';

interface LazyPanelProps {
  /** File name under "src/panels", without extension. */
  readonly name: string;
  readonly title: string;
  /** The few panels of the stage that need something of the shell get it here. */
  readonly panelProps?: object;
  /** The panel is a low bar: notices take one line. */
  readonly isBar?: boolean;
}

/** A panel that loads when it is first shown and fails for itself only. */
export function LazyPanel({ name, title, panelProps, isBar = false }: LazyPanelProps) {
  if (!hasLazyPanel(name)) return <PanelPlaceholder name={name} title={title} isBar={isBar} />;
  return (
    <PanelErrorBoundary key={name} name={title} isBar={isBar}>
      <LoadedPanel name={name} title={title} panelProps={panelProps} isBar={isBar} />
    </PanelErrorBoundary>
  );
}

function LoadedPanel({ name, title, panelProps, isBar }: LazyPanelProps) {
  const { part, error } = useOnDemand(name, () => loadPanelModule(name));
  if (error) throw error;
  if (!part) return <PanelPlaceholder name={name} title={title} isBar={isBar} />;
  const Panel = panelOf(name, part);
  return <Panel {...panelProps} />;
}

/** Stands in a panel's place while it loads, and for as long as nobody has written it. */
export function PanelPlaceholder({ name, title, isBar }: Omit<LazyPanelProps, 'panelProps'>) {
  if (hasLazyPanel(name)) {
    return (
      <div className={styles.loading}>
        <Skeleton label={`Loading ${title}`} widths={isBar ? [100] : undefined} />
      </div>
    );
  }
  const notice = `${title} is not here yet`;
  if (isBar) return <p className={styles.line}>{notice}</p>;
  return (
    <div className={styles.notice}>
      <EmptyState
        title={notice}
        hint={`This tab renders src/panels/${name} the moment that file exists. Nothing else needs to change.`}
      />
    </div>
  );
}
