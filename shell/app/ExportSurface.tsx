/*
 * Joins the export dialog to the open project and the path it was saved under. Saving and
 * exporting are handed to the dialog as functions, so it runs them when it needs them.
 */
import { useSessionStore } from '../../document/session/openProject';
import { useProjectStore } from '../../document/store/projectStore';
import { ExportDialog } from '../dialogs/export/ExportDialog';
import { exportProject } from '../dialogs/export/exportProject';
import { ensureSavedProjectPath } from './saveCommands';

/** Follows the project on its own, so that an edit doesn't redraw the whole program. */
export function ExportSurface({ onClose }: { readonly onClose: () => void }) {
  const project = useProjectStore((store) => store.project);
  const currentPath = useSessionStore((session) => session.currentPath);
  // Without a project nothing is drawn, so the dialog can rely on having one.
  if (!project) return null;
  return (
    <ExportDialog
      open
      project={project}
      projectPath={currentPath}
      onEnsureSaved={ensureSavedProjectPath}
      onClose={onClose}
      onExport={exportProject}
    />
  );
}
