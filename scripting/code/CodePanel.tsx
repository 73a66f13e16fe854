/*
 * Lays out the code side of the open project as a column of sections: values, shaders, scripts,
 * reactions and game tools. One result of useProjectCode is handed down to the sections that need
 * it, while the reactions section uses hooks of its own. The tree is keyed by the opening of the
 * project, so state kept in a section lasts no longer than that opening.
 */
import { openingOf } from '../../document/session/openProject';
import { useProjectStore } from '../../document/store/projectStore';
import { EmptyState } from '../../ui/controls/EmptyState';
import { keepFocusNear } from '../../ui/keepFocusNear';
import styles from './CodePanel.module.css';
import { GameToolsSection } from './GameToolsSection';
import { ReactionsSection } from './ReactionsSection';
import { ScriptsSection } from './ScriptsSection';
import { ShadersSection } from './ShadersSection';
import { useProjectCode } from './useProjectCode';
import { ValuesSection } from './ValuesSection';

/** What an app can set, and the files with code. */
export function CodePanel() {
  // Names repeat between filters: one that is half typed must not reach the next.
  const opening = useProjectStore(({ project }) => openingOf(project));
  return <OpenCode key={opening} />;
}

function OpenCode() {
  const code = useProjectCode();
  // Past this check the sections can count on a value, so none of them handles a missing project.
  if (!code) {
    return (
      <EmptyState
        title="No project open"
        hint="Open or create a filter and the values your app can set appear here."
      />
    );
  }
  return (
    <div ref={keepFocusNear} className={styles.panel}>
      <ValuesSection code={code} />
      <ShadersSection code={code} />
      <ScriptsSection code={code} />
      <ReactionsSection />
      <GameToolsSection manifest={code.manifest} />
    </div>
  );
}
